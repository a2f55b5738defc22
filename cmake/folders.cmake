# ladle_folder(engine_gpu USES kernel PACKAGES epoxy) declares the folder it stands in, here src/engine/gpu, and
# compiles every source in it. The name is the path with "_" for "/".
#   USES:      the folders whose headers it may include; what those use comes along. "game" stands for every folder
#              in src/game, so that a new one is part of the programs without being named anywhere.
#   PACKAGES:  libraries by their pkg-config names, LIBRARIES: by their link names. Both are for its own sources only.
#   PROGRAM:   the folder is a program of this name, and main.cpp its start. Programs land in <build>/bin.
# Tests lie in tests/engine/gpu/*.cpp and become one program, engine_gpu_tests. They may include what the folder may,
# and the headers of tests/support ("support/..."). The game's tests make one program for each subsystem,
# game_economy_tests of all below tests/game/economy. Like those of src/app/driver, they have the whole game, the driver
# and the sources of tests/support.
#
# Folders are object libraries, linked whole: a static library would drop classes that only data names.
find_package(PkgConfig REQUIRED)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/bin)
set_property(GLOBAL PROPERTY LADLE_FOLDERS "")

# Programs look for content beside themselves: what we wrote in "authored", what the build makes of it in "assets".
file(MAKE_DIRECTORY ${PROJECT_BINARY_DIR}/assets)
file(CREATE_LINK ${PROJECT_SOURCE_DIR}/assets ${PROJECT_BINARY_DIR}/authored SYMBOLIC)
add_custom_target(generated_assets ALL)

function(ladle_folder name)
  cmake_parse_arguments(FOLDER "" "PROGRAM" "USES;LIBRARIES;PACKAGES" ${ARGN})
  file(RELATIVE_PATH place ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX REPLACE "^src/" "" place ${place})
  string(REPLACE "/" "_" expected ${place})
  if(FOLDER_UNPARSED_ARGUMENTS OR NOT name STREQUAL expected)
    message(FATAL_ERROR "This folder is declared as ladle_folder(${expected} ...), not (${name} ${ARGN})")
  endif()

  set(libraries ${FOLDER_LIBRARIES})
  foreach(package IN LISTS FOLDER_PACKAGES)
    if(NOT TARGET PkgConfig::${package})
      pkg_check_modules(${package} REQUIRED IMPORTED_TARGET GLOBAL ${package})
    endif()
    list(APPEND libraries PkgConfig::${package})
  endforeach()

  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(FOLDER_PROGRAM)
    list(REMOVE_ITEM sources ${CMAKE_CURRENT_SOURCE_DIR}/main.cpp)
  endif()
  if(sources)
    add_library(${name} OBJECT ${sources})
    target_include_directories(${name} PRIVATE ${PROJECT_SOURCE_DIR}/src)
    target_link_libraries(${name} PRIVATE ${libraries})
    if(place MATCHES "^game/")
      ladle_compile_as(${name} game)
    elseif(NOT FOLDER_PACKAGES)  # their flags may not go with the precompiled header
      ladle_compile_as(${name} ground)
    endif()
  endif()

  set_property(GLOBAL APPEND PROPERTY LADLE_FOLDERS ${name})
  set_property(GLOBAL PROPERTY LADLE_PLACE_${name} ${place})
  set_property(GLOBAL PROPERTY LADLE_SOURCE_${name} ${CMAKE_CURRENT_SOURCE_DIR})
  set_property(GLOBAL PROPERTY LADLE_USES_${name} "${FOLDER_USES}")
  set_property(GLOBAL PROPERTY LADLE_LIBRARIES_${name} "${libraries}")
  set_property(GLOBAL PROPERTY LADLE_PROGRAM_${name} "${FOLDER_PROGRAM}")
endfunction()

# ladle_generate(synth sounds): the build runs `synth <source>/assets/sounds <build>/assets/sounds` whenever the program
# or a file in assets/sounds has changed. The second folder is empty then and belongs to the program alone.
function(ladle_generate program folder)
  set(from ${PROJECT_SOURCE_DIR}/assets/${folder})
  set(to ${PROJECT_BINARY_DIR}/assets/${folder})
  set(done ${PROJECT_BINARY_DIR}/${folder}.made)
  file(GLOB_RECURSE inputs CONFIGURE_DEPENDS ${from}/*)
  add_custom_command(
    OUTPUT ${done}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${to}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${to}
    COMMAND ${program} ${from} ${to}
    COMMAND ${CMAKE_COMMAND} -E touch ${done}
    DEPENDS ${program} ${from} ${inputs}
    COMMENT "Making assets/${folder}")
  add_custom_target(generated_${folder} DEPENDS ${done})
  add_dependencies(generated_assets generated_${folder})
  set_property(GLOBAL APPEND PROPERTY LADLE_GENERATORS ${program})
endfunction()

# Spells out "game" in what the folders use.
function(ladle_spell_out_game)
  get_property(folders GLOBAL PROPERTY LADLE_FOLDERS)
  set(game ${folders})
  list(FILTER game INCLUDE REGEX "^game_")
  foreach(folder IN LISTS folders)
    get_property(uses GLOBAL PROPERTY LADLE_USES_${folder})
    if("game" IN_LIST uses)
      list(APPEND uses ${game})
      list(REMOVE_ITEM uses game ${folder})
      set_property(GLOBAL PROPERTY LADLE_USES_${folder} "${uses}")
    endif()
  endforeach()
endfunction()

# All folders that `name` uses, itself included.
function(ladle_closure name result)
  get_property(folders GLOBAL PROPERTY LADLE_FOLDERS)
  set(open ${name})
  set(closed "")
  while(open)
    list(POP_FRONT open folder)
    if(NOT folder IN_LIST folders)
      message(FATAL_ERROR "${name} uses ${folder}, which is no folder of ours")
    endif()
    if(NOT folder IN_LIST closed)
      list(APPEND closed ${folder})
      get_property(uses GLOBAL PROPERTY LADLE_USES_${folder})
      list(APPEND open ${uses})
    endif()
  endwhile()
  set(${result} "${closed}" PARENT_SCOPE)
endfunction()

function(ladle_link program folder)
  ladle_closure(${folder} all)
  # The game comes last: of an inline function the linker keeps the first copy, which should be an optimised one.
  set(game ${all})
  list(FILTER game INCLUDE REGEX "^game_")
  list(FILTER all EXCLUDE REGEX "^game_")
  foreach(used IN LISTS all game)
    get_property(libraries GLOBAL PROPERTY LADLE_LIBRARIES_${used})
    target_link_libraries(${program} PRIVATE ${libraries})
    if(TARGET ${used})
      target_sources(${program} PRIVATE $<TARGET_OBJECTS:${used}>)
    endif()
  endforeach()
  target_include_directories(${program} PRIVATE ${PROJECT_SOURCE_DIR}/src)
endfunction()

function(ladle_program program folder)
  get_property(source GLOBAL PROPERTY LADLE_SOURCE_${folder})
  get_property(generators GLOBAL PROPERTY LADLE_GENERATORS)
  add_executable(${program} ${source}/main.cpp)
  ladle_link(${program} ${folder})
  if(NOT program IN_LIST generators)
    add_dependencies(${program} generated_assets)
  endif()
endfunction()

# Runs `program`, with what follows as its environment. No test opens a window or makes a sound.
function(ladle_test name program)
  add_test(NAME ${name} COMMAND ${program} --gtest_brief=1)
  set(environment SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy ALSOFT_DRIVERS=null ${ARGN})
  set_tests_properties(${name} PROPERTIES TIMEOUT 900 ENVIRONMENT "${environment}")
endfunction()

# The test program `name`_tests, of `sources` and all that `folder` uses.
function(ladle_test_program name folder sources)
  add_library(${name}_test_sources OBJECT ${sources})
  target_include_directories(${name}_test_sources PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR}/tests)
  ladle_compile_as(${name}_test_sources tests)
  add_executable(${name}_tests)
  ladle_link(${name}_tests ${folder})
  target_sources(${name}_tests PRIVATE $<TARGET_OBJECTS:${name}_test_sources>)
  if(folder STREQUAL app_driver)
    target_sources(${name}_tests PRIVATE $<TARGET_OBJECTS:test_support>)
  endif()
  target_link_libraries(${name}_tests PRIVATE gmock_main gmock gtest)
  get_property(program GLOBAL PROPERTY LADLE_PROGRAM_${folder})
  get_property(generators GLOBAL PROPERTY LADLE_GENERATORS)
  if(program AND NOT program IN_LIST generators)
    add_dependencies(${name}_tests generated_assets)
  endif()
  if(folder STREQUAL app_driver)
    # Each start of the whole game takes seconds under the sanitizers, so these programs run in quarters, side by side.
    foreach(quarter RANGE 3)
      ladle_test(${name}.${quarter} ${name}_tests GTEST_TOTAL_SHARDS=4 GTEST_SHARD_INDEX=${quarter})
    endforeach()
  else()
    ladle_test(${name} ${name}_tests)
  endif()
endfunction()

function(ladle_folder_tests folder)
  get_property(place GLOBAL PROPERTY LADLE_PLACE_${folder})
  file(GLOB tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${place}/*.cpp)
  if(tests AND NOT place MATCHES "^game/")
    ladle_test_program(${folder} ${folder} "${tests}")
  endif()
endfunction()

function(ladle_game_tests)
  file(GLOB support CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/support/*.cpp)
  add_library(test_support OBJECT ${support})
  target_include_directories(test_support PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR}/tests)
  ladle_compile_as(test_support tests)
  file(GLOB subsystems CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR}/tests/game ${PROJECT_SOURCE_DIR}/tests/game/*)
  foreach(subsystem IN LISTS subsystems)
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/game/${subsystem}/*.cpp)
    if(tests)
      ladle_test_program(game_${subsystem} app_driver "${tests}")
    endif()
  endforeach()
endfunction()

# Programs and tests link once every folder is known. <build>/folders.txt tells tests/house who may use whom.
function(ladle_link_all)
  ladle_spell_out_game()
  ladle_game_tests()
  get_property(folders GLOBAL PROPERTY LADLE_FOLDERS)
  set(lines "")
  foreach(folder IN LISTS folders)
    get_property(program GLOBAL PROPERTY LADLE_PROGRAM_${folder})
    get_property(place GLOBAL PROPERTY LADLE_PLACE_${folder})
    if(program)
      ladle_program(${program} ${folder})
    endif()
    ladle_folder_tests(${folder})
    ladle_closure(${folder} all)  # refuses unknown names
    set(line ${place})
    get_property(uses GLOBAL PROPERTY LADLE_USES_${folder})
    foreach(used IN LISTS uses)
      get_property(used_place GLOBAL PROPERTY LADLE_PLACE_${used})
      string(APPEND line " ${used_place}")
    endforeach()
    string(APPEND lines "${line}\n")
  endforeach()
  file(WRITE ${PROJECT_BINARY_DIR}/folders.txt "${lines}")
endfunction()
