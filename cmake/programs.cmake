# The client itself.
if(EXISTS ${CMAKE_SOURCE_DIR}/src/main.cpp)
	add_executable(arena ${CMAKE_SOURCE_DIR}/src/main.cpp)
	target_link_libraries(arena PRIVATE client map_tools)
	add_dependencies(arena content)
endif()
