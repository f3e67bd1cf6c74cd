# Packs content/ into the build folder. It runs with every build, since it tells faster than the build what changed.
file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tools/pack_content/*.cpp)
add_executable(pack_content ${sources})
target_link_libraries(pack_content PRIVATE engine)
add_custom_target(content ALL
	COMMAND pack_content ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content ${CMAKE_SOURCE_DIR}/.dev/patch_key.pem
	COMMENT "Checking and packing content" VERBATIM)
