# The compiler, its flags and the build types.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
  message(FATAL_ERROR "g++ ${CMAKE_CXX_COMPILER_VERSION} destroys temporaries of co_yield expressions twice. "
                      "Use clang 19: cmake --preset dev")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Dev)
endif()
set(CMAKE_CXX_FLAGS_DEV "-O1 -g1")
set(CMAKE_C_FLAGS_DEV "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1 -gdwarf-4 -DNDEBUG") # valgrind reads no newer form

option(GAME_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(GAME_PCH "Precompile the standard headers" ON)
option(GAME_WERROR "Warnings are errors" ON)

# The same results on every machine: no fused multiply-add, no fast maths.
add_compile_options(-ffp-contract=off -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
if(GAME_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()
find_program(GAME_LLD NAMES ld.lld-19 ld.lld)
if(GAME_LLD)
  add_link_options(-fuse-ld=${GAME_LLD})
endif()

set(GAME_WARNINGS -Wall -Wextra -Wshadow -Wnon-virtual-dtor -Woverloaded-virtual -Wimplicit-fallthrough)
if(GAME_WERROR)
  list(APPEND GAME_WARNINGS -Werror)
endif()

# Precompiled headers are the same for the same sources, whenever these were checked out: the cache finds what they were used for.
add_compile_options("$<$<COMPILE_LANG_AND_ID:CXX,Clang>:SHELL:-Xclang -fno-pch-timestamp>")

find_program(GAME_CCACHE ccache)
if(GAME_CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
                                  CCACHE_NOHASHDIR=1 CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} ${GAME_CCACHE})
endif()
