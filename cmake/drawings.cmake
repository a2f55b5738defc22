# Every drawing, assets/**/name.svg, becomes the picture <build>/assets/**/name.png, as large as the drawing says.
# A "pieces.svg" is no picture: it holds what the drawings of its folder share.
find_program(RSVG_CONVERT rsvg-convert REQUIRED)

function(ladle_make_drawings)
  set(from ${PROJECT_SOURCE_DIR}/assets)
  set(to ${PROJECT_BINARY_DIR}/assets)
  file(GLOB_RECURSE drawings CONFIGURE_DEPENDS RELATIVE ${from} ${from}/*.svg)
  list(FILTER drawings EXCLUDE REGEX "(^|/)pieces\\.svg$")
  set(pictures "")
  foreach(drawing IN LISTS drawings)
    cmake_path(GET drawing PARENT_PATH folder)
    cmake_path(REPLACE_EXTENSION drawing LAST_ONLY png OUTPUT_VARIABLE picture)
    file(GLOB neighbours ${from}/${folder}/*.svg)  # it may use any of them
    add_custom_command(
      OUTPUT ${to}/${picture}
      COMMAND ${RSVG_CONVERT} --output ${to}/${picture} ${from}/${drawing}
      DEPENDS ${neighbours}
      COMMENT "Drawing assets/${picture}"
      VERBATIM)
    list(APPEND pictures ${to}/${picture})
  endforeach()

  # The picture of a drawing that is gone would be packed for ever.
  file(GLOB_RECURSE left ${to}/*.png)
  list(REMOVE_ITEM left "" ${pictures})
  if(left)
    file(REMOVE ${left} ${PROJECT_BINARY_DIR}/packed.made)
  endif()

  add_custom_target(generated_drawings DEPENDS ${pictures})
  add_dependencies(generated_assets generated_drawings)
  set(LADLE_PICTURES ${pictures} PARENT_SCOPE)
endfunction()
ladle_make_drawings()
