# The notices of everything that others made and the game links or shows, in one packed file. A library that is linked brings its
# own along; what consists of headers or pictures is named here.

# The files below a target that are linked.
function(find_linked_files target result)
  set(files)
  foreach(property IMPORTED_LOCATION IMPORTED_LOCATION_RELEASE IMPORTED_LOCATION_NONE INTERFACE_LINK_LIBRARIES)
    get_target_property(parts ${target} ${property})
    foreach(part ${parts})
      if(TARGET ${part})
        find_linked_files(${part} more)
        list(APPEND files ${more})
      elseif(part MATCHES "^/.*/lib[^/]*$")
        list(APPEND files ${part})
      endif()
    endforeach()
  endforeach()
  set(${result} ${files} PARENT_SCOPE)
endfunction()

find_linked_files(game_libraries linked)
list(APPEND linked /usr/include/glm/glm.hpp /usr/include/tiny_gltf.h /usr/include/nlohmann/json.hpp
  /usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc)
list(REMOVE_DUPLICATES linked)
execute_process(COMMAND dpkg-query --search ${linked} OUTPUT_VARIABLE owners ERROR_QUIET)
string(REGEX MATCHALL "[^\n]+" owners "${owners}")
set(notices)
foreach(owner ${owners})
  string(REGEX REPLACE "[:,].*" "" package "${owner}")
  list(APPEND notices /usr/share/doc/${package}/copyright)
endforeach()
list(REMOVE_DUPLICATES notices)

file(GLOB own_notices CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/notices/*.txt)
set(named "M PLUS Rounded 1c=${CMAKE_SOURCE_DIR}/node_modules/@fontsource/m-plus-rounded-1c/LICENSE")
foreach(file ${own_notices})
  get_filename_component(name "${file}" NAME_WE)
  list(APPEND named "${name}=${file}")
endforeach()

add_executable(notices ${CMAKE_SOURCE_DIR}/tools/notices/notices.cpp)
game_target_settings(notices)
target_link_libraries(notices PRIVATE framework)
set_target_properties(notices PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(packed_notices ${CMAKE_SOURCE_DIR}/build/packed/notices.gz)
add_custom_command(OUTPUT ${packed_notices}
  COMMAND ${taking_turns} $<TARGET_FILE:notices> ${packed_notices} ${named} ${notices}
  DEPENDS notices ${own_notices} ${installed}
  COMMENT "Gathering notices"
  VERBATIM)
add_custom_target(packed_notices DEPENDS ${packed_notices})
add_dependencies(content packed_notices)
