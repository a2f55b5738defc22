# ladle_compile_as(TARGET KIND) gives a target the flags and the precompiled header of its kind:
#   ground: engine and libraries, always optimised, since tests spend their time there;
#   game:   not optimised under the sanitizers, which halves the time it takes to compile;
#   tests:  like the game, with the test library's headers.
# The headers lie outside the checkout, under a hash of all that goes into them. CMake's own would lie inside, and no
# two checkouts would share an object in ccache any more.
option(LADLE_PRECOMPILE "Use precompiled headers; without them, a forgotten #include shows" ON)

set(LADLE_FLAGS_ground "")
set(LADLE_FLAGS_game "")
if(LADLE_SANITIZE AND NOT LADLE_FUZZ)
  set(LADLE_FLAGS_game -O0)
endif()
set(LADLE_FLAGS_tests ${LADLE_FLAGS_game} -DLADLE_TESTS)

function(ladle_precompile kind)
  set(header ${PROJECT_SOURCE_DIR}/cmake/precompiled.hpp)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
  string(TOUPPER ${CMAKE_BUILD_TYPE} type)
  separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}}")
  get_directory_property(options COMPILE_OPTIONS)
  set(compile ${CMAKE_CXX_COMPILER} ${flags} ${options} ${LADLE_FLAGS_${kind}} -std=c++${CMAKE_CXX_STANDARD})
  execute_process(COMMAND ${compile} -E -P -x c++ ${header} OUTPUT_VARIABLE text COMMAND_ERROR_IS_FATAL ANY)
  string(SHA1 hash "${CMAKE_CXX_COMPILER_VERSION} ${compile} ${text}")

  set(cache "$ENV{XDG_CACHE_HOME}")
  if(NOT cache)
    set(cache "$ENV{HOME}/.cache")
  endif()
  set(result ${cache}/copper-ladle/precompiled/${hash}/header.pch)
  set(make ${PROJECT_SOURCE_DIR}/scripts/precompile ${header} ${result} ${compile})
  get_property(made GLOBAL PROPERTY LADLE_PRECOMPILED)
  if(NOT result IN_LIST made)
    add_custom_command(OUTPUT ${result} COMMAND ${make} COMMENT "Precompiling headers" VERBATIM)
    add_custom_target(precompiled_${hash} DEPENDS ${result})
    set_property(GLOBAL APPEND PROPERTY LADLE_PRECOMPILED ${result})
  endif()
  set(LADLE_PRECOMPILED_${kind} ${result} PARENT_SCOPE)
  set(LADLE_PRECOMPILER_${kind} precompiled_${hash} PARENT_SCOPE)
endfunction()

if(LADLE_PRECOMPILE)
  foreach(kind ground game tests)
    ladle_precompile(${kind})
  endforeach()
endif()

function(ladle_compile_as target kind)
  target_compile_options(${target} PRIVATE ${LADLE_FLAGS_${kind}})
  if(LADLE_PRECOMPILE)
    target_compile_options(${target} PRIVATE "SHELL:-Xclang -include-pch -Xclang ${LADLE_PRECOMPILED_${kind}}")
    add_dependencies(${target} ${LADLE_PRECOMPILER_${kind}})
    get_target_property(sources ${target} SOURCES)
    list(FILTER sources INCLUDE REGEX "\\.cpp$")
    set_property(SOURCE ${sources} APPEND PROPERTY OBJECT_DEPENDS ${LADLE_PRECOMPILED_${kind}})
  endif()
endfunction()
