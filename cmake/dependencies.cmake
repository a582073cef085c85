# Everything the client takes from the system, as imported targets. tools/setup installs it.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(OpenGL REQUIRED COMPONENTS OpenGL)
find_package(ZLIB REQUIRED)

function(system_library name)
  pkg_check_modules(${name} REQUIRED IMPORTED_TARGET GLOBAL ${ARGN})
endfunction()

system_library(GLFW glfw3)
system_library(X11 x11)
system_library(PNG libpng)
system_library(JPEG libjpeg)
system_library(TIFF libtiff-4)
system_library(WEBP libwebp)
system_library(FREETYPE freetype2)
system_library(TINYXML2 tinyxml2)
system_library(PLIST libplist-2.0)
system_library(PANGO pangocairo pangoft2 fontconfig)
system_library(MINIZIP minizip)
system_library(XXHASH libxxhash)
system_library(QRENCODE libqrencode)

find_library(UCL_LIBRARY ucl REQUIRED)

# Python 2.7: tools/setup writes the folder it found to build/python27.root.
set(PYTHON27_ROOT "$ENV{PYTHON27_ROOT}" CACHE PATH "Folder that holds include/python2.7 and lib/libpython2.7.so")
if(NOT PYTHON27_ROOT)
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/tools/find-python27 OUTPUT_VARIABLE PYTHON27_FOUND
    OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
  set(PYTHON27_ROOT "${PYTHON27_FOUND}" CACHE PATH "" FORCE)
endif()
add_library(python27 INTERFACE)
target_include_directories(python27 SYSTEM INTERFACE ${PYTHON27_ROOT}/include/python2.7)
target_link_libraries(python27 INTERFACE ${PYTHON27_ROOT}/lib/libpython2.7.so)
target_link_options(python27 INTERFACE -Wl,-rpath,${PYTHON27_ROOT}/lib)
target_compile_definitions(python27 INTERFACE PYTHON27_HOME="${PYTHON27_ROOT}")
