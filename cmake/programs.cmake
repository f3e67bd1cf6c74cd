# The client itself.
add_executable(arena ${CMAKE_SOURCE_DIR}/src/main.cpp)
target_link_libraries(arena PRIVATE client map_tools)
add_dependencies(arena content)
