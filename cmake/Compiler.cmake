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
  # Reports name the last three parts of a path, which are the same in all clones.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer
                      -fsanitize-undefined-strip-path-components=-3)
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

# All clones on a machine share what one of them has compiled. A precompiled header is each clone's own, as it holds its places:
# the cache goes by the headers in it, which the compiler lists (CCACHE_DEPEND), and by an empty file beside it (CCACHE_PCH_EXTSUM).
add_compile_options("$<$<COMPILE_LANG_AND_ID:CXX,Clang>:SHELL:-Xclang -fno-pch-timestamp>")
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
endif()

# The compiler is quicker with large pages (GLIBC_TUNABLES).
find_program(GAME_CCACHE ccache)
if(GAME_CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime CCACHE_NOHASHDIR=1
                                  CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1
                                  GLIBC_TUNABLES=glibc.malloc.hugetlb=1 ${GAME_CCACHE})
endif()
