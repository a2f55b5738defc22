# ladle_folder(engine_gpu USES kernel PACKAGES epoxy) declares the folder it stands in, here src/engine/gpu, and
# compiles every source in it. The name is the path with "_" for "/".
#   USES:      the folders whose headers it may include; what those use comes along.
#   PACKAGES:  libraries by their pkg-config names, LIBRARIES: by their link names. Both are for its own sources only.
#   PROGRAM:   the folder is a program of this name, and main.cpp its start. Programs land in <build>/bin.
# Tests lie in tests/engine/gpu/*.cpp and become one program, engine_gpu_tests. They may include what the folder may,
# and the headers of tests/support ("support/...").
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
  foreach(used IN LISTS all)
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

function(ladle_tests folder)
  get_property(place GLOBAL PROPERTY LADLE_PLACE_${folder})
  file(GLOB tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${place}/*.cpp)
  if(NOT tests)
    return()
  endif()
  add_executable(${folder}_tests ${tests})
  ladle_link(${folder}_tests ${folder})
  target_include_directories(${folder}_tests PRIVATE ${PROJECT_SOURCE_DIR}/tests)
  target_link_libraries(${folder}_tests PRIVATE gmock_main gmock gtest)
  get_property(program GLOBAL PROPERTY LADLE_PROGRAM_${folder})
  get_property(generators GLOBAL PROPERTY LADLE_GENERATORS)
  if(program AND NOT program IN_LIST generators)
    add_dependencies(${folder}_tests generated_assets)
  endif()
  add_test(NAME ${folder} COMMAND ${folder}_tests --gtest_brief=1)
  # No test opens a window or makes a sound at the desk of whoever runs it.
  set_tests_properties(
    ${folder} PROPERTIES TIMEOUT 300 ENVIRONMENT "SDL_VIDEODRIVER=offscreen;SDL_AUDIODRIVER=dummy;ALSOFT_DRIVERS=null")
endfunction()

# Programs and tests link once every folder is known. <build>/folders.txt tells tests/house who may use whom.
function(ladle_link_all)
  get_property(folders GLOBAL PROPERTY LADLE_FOLDERS)
  set(lines "")
  foreach(folder IN LISTS folders)
    get_property(program GLOBAL PROPERTY LADLE_PROGRAM_${folder})
    get_property(place GLOBAL PROPERTY LADLE_PLACE_${folder})
    if(program)
      ladle_program(${program} ${folder})
    endif()
    ladle_tests(${folder})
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
