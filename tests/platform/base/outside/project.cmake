# A program's project that lies somewhere else.
cmake_minimum_required(VERSION 3.25)
project(outside LANGUAGES CXX)

# The library's own targets would come from add_subdirectory.
add_executable(rescompiler IMPORTED)
set_target_properties(rescompiler PROPERTIES IMPORTED_LOCATION ${RESCOMPILER})
include("@PROJECT_SOURCE_DIR@/cmake/Resources.cmake")

add_library(one INTERFACE)
add_resources(one res/outside.rc)
add_library(folder INTERFACE)
add_folder_resources(folder)
