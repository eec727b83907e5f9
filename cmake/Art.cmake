# The pictures that others made, and the atlases that all pictures are packed into. Both serve every preset alike.

set(installed ${CMAKE_SOURCE_DIR}/node_modules/.complete)
add_custom_command(OUTPUT ${installed}
  COMMAND ${taking_turns} tools/install_pictures.sh ${installed}
  DEPENDS ${CMAKE_SOURCE_DIR}/package-lock.json
  WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMENT "Installing pictures and fonts")

file(GLOB packer CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/artpack/*.cpp)
add_executable(artpack ${packer})
game_target_settings(artpack)
target_link_libraries(artpack PRIVATE engine)
set_target_properties(artpack PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

set(atlases ${CMAKE_SOURCE_DIR}/build/art/sprites.json)
file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/art/*)
add_custom_command(OUTPUT ${atlases}
  COMMAND ${taking_turns} $<TARGET_FILE:artpack> ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/build/art
  DEPENDS artpack ${pictures} ${installed}
  COMMENT "Packing pictures")
add_custom_target(art DEPENDS ${atlases})
add_dependencies(content art)
