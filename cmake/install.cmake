# What a player gets: `cmake --install build/release --prefix FOLDER`, described in docs/shipping.md. All of it finds the rest
# from where it lies itself.
add_executable(python tools/python.c)
target_link_libraries(python PRIVATE python27)
set_target_properties(python PROPERTIES OUTPUT_NAME python2.7 INSTALL_RPATH "$ORIGIN/../lib")
set_target_properties(client pak PROPERTIES INSTALL_RPATH "$ORIGIN/lib")
add_dependencies(client python)

install(TARGETS client pak DESTINATION .)
install(TARGETS python DESTINATION bin)
file(REAL_PATH ${PYTHON27_ROOT}/lib/libpython2.7.so python_library)
install(FILES ${python_library} DESTINATION lib)
install(DIRECTORY ${PYTHON27_ROOT}/lib/python2.7 DESTINATION lib
  REGEX "/(test|tests|idlelib|lib-tk|config|ensurepip|site-packages|dist-packages)$" EXCLUDE
  REGEX "/(_tkinter|_testcapi|_ctypes_test)\\.so$" EXCLUDE
  PATTERN "*.pyo" EXCLUDE)
