# What keeps the build short: a compiler cache, a fast linker, precompiled headers. The first two are used where they are
# installed.

find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
  # Paths count from the project's root, so that all clones share one cache. A precompiled header is large: the inode
  # cache saves reading it again for each file. Times of headers count: what is edited while it compiles is not kept.
  set(CMAKE_CXX_COMPILER_LAUNCHER env
    CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1 CCACHE_DEPEND=1
    CCACHE_SLOPPINESS=pch_defines,time_macros
    ${PROJECT_SOURCE_DIR}/cmake/cached-compile ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Archives name their objects instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

set(standard_headers
  <algorithm> <array> <chrono> <cmath> <cstring> <filesystem> <functional> <list> <map> <memory> <optional> <ranges>
  <set> <span> <string> <string_view> <unordered_map> <unordered_set> <utility> <variant> <vector>)

# Each set of headers is compiled once, for a target without code, and shared by all that have the same options.
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/Nothing.cpp CONTENT "")
function(precompiled_headers name)
  add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/Nothing.cpp)
  target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()

precompiled_headers(standard_headers ${standard_headers})
# For what stands on the class library. In angle brackets, so that no clone's own path gets into the cache.
precompiled_headers(window_headers ${standard_headers}
  <platform/app/core/Handlers.h> <platform/app/core/Wnd.h> <platform/app/drawing/PaintDc.h>
  <platform/base/objects/Archive.h> <platform/base/objects/Array.h> <platform/base/objects/List.h>
  <platform/base/objects/Map.h>)
target_include_directories(window_headers PRIVATE ${PROJECT_SOURCE_DIR})
if(ZEDADUVO_SANITIZE)
  # Optimising instrumented windows takes far longer than their tests do.
  target_compile_options(window_headers PRIVATE -O0)
endif()

# The target gets the headers, and the optimisation that they were compiled with.
function(use_headers target headers)
  target_precompile_headers(${target} REUSE_FROM ${headers})
  target_compile_options(${target} PRIVATE $<FILTER:$<TARGET_PROPERTY:${headers},COMPILE_OPTIONS>,INCLUDE,^-O>)
endfunction()
