# What ships as files of its own: manifests of the content bundles, and archives of the models and pictures that are loaded one by one.

add_executable(bundler ${CMAKE_SOURCE_DIR}/tools/bundler/bundler.cpp)
game_target_settings(bundler)
target_link_libraries(bundler PRIVATE services)
set_target_properties(bundler PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

set(packed ${CMAKE_SOURCE_DIR}/build/packed)
file(GLOB_RECURSE bundle_files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/packed/updater-bundles/*)
file(GLOB_RECURSE archived CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/wardrobe/*)
add_custom_command(OUTPUT ${packed}/updater-bundles/Economy.manifest
  COMMAND ${taking_turns} $<TARGET_FILE:bundler> ${CMAKE_SOURCE_DIR}/content ${packed}
  DEPENDS bundler ${bundle_files} ${archived}
  COMMENT "Listing content bundles")
set(archives)
foreach(archive meshes textures)
  set(file ${packed}/AssetBundles/${archive}.assetbundle)
  set(new_file ${CMAKE_BINARY_DIR}/${archive}.assetbundle) # a game may be reading the one before
  add_custom_command(OUTPUT ${file}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${packed}/AssetBundles
    COMMAND ${CMAKE_COMMAND} -E chdir ${CMAKE_SOURCE_DIR}/content/wardrobe/${archive} ${CMAKE_COMMAND} -E tar cf ${new_file} --format=zip .
    COMMAND ${CMAKE_COMMAND} -E rename ${new_file} ${file}
    DEPENDS ${archived}
    COMMENT "Packing ${archive}")
  list(APPEND archives ${file})
endforeach()
add_custom_target(packed DEPENDS ${packed}/updater-bundles/Economy.manifest ${archives})
add_dependencies(content packed)
