# What the tests need besides on Windows.

# Windows binds an import to one DLL. So the zelcore.dll beside the tests hands each call back to the program.
add_library(test_core SHARED windows/core.c)
set_target_properties(test_core PROPERTIES OUTPUT_NAME zelcore)
target_include_directories(test_core PRIVATE ${PROJECT_SOURCE_DIR}/include)
target_link_options(test_support INTERFACE ${CMAKE_CURRENT_LIST_DIR}/core.def)
add_custom_target(test_dlls COMMAND ${CMAKE_COMMAND} -E copy_if_different $<TARGET_FILE:zelsp> . DEPENDS zelsp test_core)
add_dependencies(test_support test_dlls)

target_link_libraries(dll_test PRIVATE version)
target_sources(internal_test PRIVATE windows/sines.c)
target_link_libraries(internal_test PRIVATE quadmath -Wl,--wrap=sincosl)

# Under qemu, Wine crashes or hangs once a process has a second thread. GoogleTest would start one.
if(CMAKE_SIZEOF_VOID_P EQUAL 4)
  target_compile_definitions(gtest PUBLIC GTEST_IS_THREADSAFE=0)
  target_compile_options(gtest PRIVATE -include ${CMAKE_CURRENT_LIST_DIR}/gtest_handle.h)
  set_tests_properties(threads_test_variant0 threads_test_variant1 PROPERTIES DISABLED ON)
endif()
