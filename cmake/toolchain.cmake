# clang 19, mold and ccache. g++ 12 frees temporaries in co_await expressions twice, so it is refused.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 17)
  message(FATAL_ERROR "Copper Ladle is built with clang 17 or newer (Debian 12: clang-19), not ${CMAKE_CXX_COMPILER}")
endif()
if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release CACHE STRING "" FORCE)
endif()

option(LADLE_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(LADLE_FUZZ "Let a fuzzer see what its inputs reach; for scripts/fuzz" OFF)

# Deprecations stay silent: g++ 12's own std::stable_sort uses something deprecated.
add_compile_options(-Wall -Wextra -Wpedantic -Werror -Wno-invalid-offsetof -Wno-gnu-zero-variadic-macro-arguments
                    -Wimplicit-fallthrough -Wnon-virtual-dtor -fno-math-errno -Wno-deprecated-declarations -fdiagnostics-color=always)
add_link_options(-fuse-ld=mold)
if(LADLE_SANITIZE)
  # Line tables are enough for readable reports and halve the object files. Asserts stay in, the standard library's too.
  add_compile_options(-O1 -UNDEBUG -D_GLIBCXX_ASSERTIONS -gline-tables-only -fno-omit-frame-pointer
                      -fsanitize=address,undefined -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
endif()
if(LADLE_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link)
endif()

# Compilers and linkers of all checkouts take turns. What ccache has already does not wait.
set(slot ${CMAKE_SOURCE_DIR}/scripts/slot)
set(CMAKE_CXX_LINKER_LAUNCHER ${slot})
set(CMAKE_CXX_COMPILER_LAUNCHER ${slot})
find_program(CCACHE ccache)
if(CCACHE)
  # Paths relative to the source root and no working folder in the hash: all checkouts share one cache.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
                                  CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PREFIX=${slot} ${CCACHE})
endif()
