# One object library per folder of src/, joined into the library `engine`. A new file or folder is found by itself.
add_library(engine_flags INTERFACE)
target_include_directories(engine_flags INTERFACE ${CMAKE_SOURCE_DIR}/src)
target_compile_options(engine_flags INTERFACE -Wall -Wextra -ffp-contract=off $<$<BOOL:${WARNINGS_ARE_ERRORS}>:-Werror>)
target_link_libraries(engine_flags INTERFACE ${ENGINE_LIBRARIES})

# The engine's own Python: "restart.py" is built in as the text `restart_py` of the header "restart.py.h" beside it.
file(GLOB_RECURSE scripts CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/*.py)
foreach(script IN LISTS scripts)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${script})
  file(READ ${CMAKE_SOURCE_DIR}/src/${script} text)
  get_filename_component(name ${script} NAME_WE)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/embedded/${script}.h @ONLY
    CONTENT "#pragma once\nnamespace engine {\ninline constexpr char @name@_py[] = R\"python(@text@)python\";\n}\n")
endforeach()

add_library(engine STATIC)
target_link_libraries(engine PUBLIC engine_flags)

# The macros of <X11/Xlib.h>, such as "None", would reach the files after it.
foreach(name IN ITEMS clipboard deadWindowManager inputMethod)
  set_source_files_properties(src/platform/glfw/${name}.cpp PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
endforeach()

file(GLOB rooms CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR}/src/*)
foreach(room IN LISTS rooms)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${room}/*.cpp ${CMAKE_SOURCE_DIR}/src/${room}/*.c)
  list(REMOVE_ITEM sources ${CMAKE_SOURCE_DIR}/src/app/main.cpp)
  if(sources)
    add_library(room_${room} OBJECT ${sources})
    target_link_libraries(room_${room} PUBLIC engine_flags)
    target_sources(engine PRIVATE $<TARGET_OBJECTS:room_${room}>)
  endif()
endforeach()
target_include_directories(room_script PRIVATE ${CMAKE_BINARY_DIR}/embedded)
