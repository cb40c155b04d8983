# component(NAME [PLAIN | HEADERS SET] [USES OTHER...] [PRIVATE_USES LIBRARY...])
#
# The current folder as a static library that links the folders of USES. Includes are written from the root:
# #include "engine/Database.h". A main.cpp in the folder is the start of a program, not a part of the library.
#
# HEADERS: the precompiled ones, see BuildSpeed.cmake; those of the standard library unless others are named.
# PLAIN: without precompiled headers. With a precompiled <string>, g++ 12 reports overflows that aren't there in code
# that joins many std::strings.
function(component name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "PLAIN" "HEADERS" "USES;PRIVATE_USES")
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${arg_USES} PRIVATE ${arg_PRIVATE_USES})
  if(arg_HEADERS)
    use_headers(${name} ${arg_HEADERS})
  elseif(NOT arg_PLAIN)
    target_precompile_headers(${name} REUSE_FROM standard_headers)
  endif()
endfunction()

# test_program(NAME [USES OTHER...] [LABELS LABEL...])
#
# All *.cpp of the current folder as one GoogleTest program; every test in it is known to CTest.
function(test_program name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "USES;LABELS")
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE ${arg_USES} test_main)
  # Tests spend their time in the product, and the optimiser spends most of the build's in them.
  target_compile_options(${name} PRIVATE -O0 $<$<CONFIG:Release>:-U_FORTIFY_SOURCE>)
  target_precompile_headers(${name} REUSE_FROM test_headers)
  # An empty value would swallow the name of the next property.
  if(arg_LABELS)
    set(labels LABELS "${arg_LABELS}")
  endif()
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 PROPERTIES TIMEOUT 300 ${labels})
endfunction()

# display_test(NAME SCRIPT ARGUMENT...)
#
# A Python script that drives programs from outside, on a virtual display and an accessibility bus of its own. It mostly
# waits for what a user would see, and so has half of the machine; the sanitizers' run leaves it out (label "display").
function(display_test name script)
  # The bindings for the accessibility bus come with the system's own Python.
  add_test(NAME ${name}
    COMMAND dbus-run-session -- /usr/bin/python3 ${CMAKE_CURRENT_SOURCE_DIR}/${script} ${ARGN})
  set_tests_properties(${name} PROPERTIES
    LABELS "slow;display" PROCESSORS 4 TIMEOUT 600 ENVIRONMENT PYTHONDONTWRITEBYTECODE=1)
endfunction()
