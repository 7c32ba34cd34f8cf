# Tests of the browser's game, for setup/run_tests. Node runs them, and they read and write files as native programs do.
set(googletest /usr/src/googletest/googletest)
add_library(gtest STATIC ${googletest}/src/gtest-all.cc ${googletest}/src/gtest_main.cc)
target_include_directories(gtest SYSTEM PUBLIC ${googletest}/include PRIVATE ${googletest})
add_library(GTest::gtest ALIAS gtest)
add_library(GTest::gtest_main ALIAS gtest)

file(GLOB support_sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
add_library(test_support STATIC ${support_sources})
target_link_libraries(test_support PUBLIC net core platform base)
target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR}/tests)

add_tests(base LINKS base)
add_tests(game LINKS test_support game)
get_target_property(sources game_test SOURCES)
list(FILTER sources EXCLUDE REGEX "discord_")      # Discord's program runs on the desktop, out of a browser's reach
set_target_properties(game_test PROPERTIES SOURCES "${sources}")
add_custom_target(web_tests DEPENDS base_test game_test)
foreach(name base game)
    set_target_properties(${name}_test PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
    target_link_options(${name}_test PRIVATE -O1 -sNODERAWFS=1 -sEXIT_RUNTIME=1 --pre-js=${CMAKE_SOURCE_DIR}/tests/web/node.js)
endforeach()
