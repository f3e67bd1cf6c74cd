# The local servers: a library for the tests and a program to play against.
file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/devserver/*.cpp)
list(REMOVE_ITEM sources ${CMAKE_SOURCE_DIR}/devserver/main.cpp)
add_library(devserver_lib STATIC ${sources})
target_link_libraries(devserver_lib PUBLIC PkgConfig::HTTPLIB PkgConfig::ZIP fmt::fmt Threads::Threads
	$<LINK_ONLY:engine>)  # how files are written
common_headers(devserver_lib devserver/prelude.h)
target_compile_definitions(devserver_lib PRIVATE DEVSERVER_ANSWERS="${CMAKE_SOURCE_DIR}/devserver/answers"
	DEVSERVER_BUNDLES="${CMAKE_BINARY_DIR}/content/bundles"
	DEVSERVER_TABLES="${CMAKE_SOURCE_DIR}/content/bundles/data")

add_executable(devserver ${CMAKE_SOURCE_DIR}/devserver/main.cpp)
target_link_libraries(devserver PRIVATE devserver_lib)
target_link_options(devserver PRIVATE LINKER:--as-needed)  # of the engine it takes how files are written, and no window
