find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(LIBRARIES REQUIRED IMPORTED_TARGET sdl2 SDL2_image glesv2 freetype2 harfbuzz fontconfig vorbisfile libmpg123 theoradec
    libcurl libcrypto kissfft-float)
add_library(libraries INTERFACE)                   # what only src/platform calls
target_link_libraries(libraries INTERFACE PkgConfig::LIBRARIES Threads::Threads)

# A folder of src/ as a library that sees only itself and the folders it links, so a wrong include does not compile.
# Its sources are all .cpp files in it and below.
function(add_folder name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "LINKS")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
    if(NOT sources)
        file(TOUCH ${CMAKE_BINARY_DIR}/empty.cpp)
        set(sources ${CMAKE_BINARY_DIR}/empty.cpp)
    endif()
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/include/${name})
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/src/${name} ${CMAKE_BINARY_DIR}/include/${name}/${name} SYMBOLIC)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_BINARY_DIR}/include/${name})
    target_link_libraries(${name} PUBLIC ${arg_LINKS})
    target_precompile_headers(${name} PRIVATE <algorithm> <cmath> <functional> <map> <memory> <optional> <set> <string> <string_view> <unordered_map> <vector>)
endfunction()

# The tests of one folder, tests/<name>/*.cpp, as one program: <name>_test. It starts in the source folder.
function(add_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "LINKS")
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${name}/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(${name}_test ${sources})
    target_include_directories(${name}_test PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${name}_test ${arg_LINKS} GTest::gtest_main GTest::gtest)
    target_compile_options(${name}_test PRIVATE -O0)   # they are built often and run once
    target_precompile_headers(${name}_test PRIVATE <gtest/gtest.h> <algorithm> <functional> <map> <memory> <string> <vector>)
    add_test(NAME ${name} COMMAND ${name}_test WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${name} PROPERTIES TIMEOUT 600)
endfunction()
