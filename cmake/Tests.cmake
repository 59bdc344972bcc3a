# tests/ and bench/ have the folders of src/, with whatever lies below them.
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
enable_testing()

add_custom_target(benches)
add_custom_target(also_release)

function(test_objects target rooms)
    objects(${target} ${ARGN})
    target_include_directories(${target} PUBLIC ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${target} PUBLIC ${rooms} GTest::gmock)
endfunction()

# SHARDS processes share the tests of a program. One that hangs fails in the end.
function(add_shards name shards)
    math(EXPR last "${shards} - 1")
    foreach(shard RANGE ${last})
        add_test(NAME ${name}_${shard} COMMAND ${ARGN} --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        set_tests_properties(${name}_${shard} PROPERTIES TIMEOUT 7200
            ENVIRONMENT "GTEST_TOTAL_SHARDS=${shards};GTEST_SHARD_INDEX=${shard}")
    endforeach()
endfunction()

#   tests_of(ROOM [DIR folder] [SHARDS n] [ROOMS more...] [ALSO_RELEASE] [IN_GAME])      makes test_ROOM and bench_ROOM
# ALSO_RELEASE: ./check runs them a second time, as players get them.
# IN_GAME: they may play the whole game. All those are one program, test_game; test_ROOM is built only when asked for.
function(tests_of room)
    cmake_parse_arguments(TESTS "ALSO_RELEASE;IN_GAME" "DIR;SHARDS" "ROOMS" ${ARGN})
    if(NOT TESTS_DIR)
        set(TESTS_DIR ${room})
    endif()
    if(NOT TESTS_SHARDS)
        set(TESTS_SHARDS 1)
    endif()
    set(rooms ${room} ${TESTS_ROOMS})
    if(TESTS_IN_GAME)
        list(APPEND rooms app)
    endif()

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${TESTS_DIR}/*.cpp)
    if(sources)
        test_objects(tests_${room} "${rooms}" ${sources})
        if(TESTS_IN_GAME)
            program(test_${room} ROOMS ${rooms} USES tests_${room} test_main test_playing)
            set_target_properties(test_${room} PROPERTIES EXCLUDE_FROM_ALL ON)
            set_property(GLOBAL APPEND PROPERTY GAME_TESTS tests_${room})
            set_property(GLOBAL APPEND PROPERTY GAME_TEST_ROOMS ${rooms})
            add_shards(alone_${room} 4 test_${room})
        else()
            program(test_${room} ROOMS ${rooms} USES tests_${room} test_main)
            add_shards(${room} ${TESTS_SHARDS} test_${room})
        endif()
        if(TESTS_ALSO_RELEASE)
            add_dependencies(also_release test_${room})
        endif()
        if(TESTS_ALSO_RELEASE AND CHECK)
            add_shards(${room}_release ${TESTS_SHARDS} ${CMAKE_SOURCE_DIR}/build/release/test_${room})
        endif()
    endif()

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${TESTS_DIR}/*.cpp)
    if(sources AND NOT CHECK)
        program(bench_${room} ROOMS ${rooms} SOURCES ${sources} USES bench_main)
        set_target_properties(bench_${room} PROPERTIES EXCLUDE_FROM_ALL ON)
        target_include_directories(bench_${room} PRIVATE ${CMAKE_SOURCE_DIR}/tests ${CMAKE_SOURCE_DIR}/bench)  # support/
        add_dependencies(benches bench_${room})
    endif()
endfunction()

# What all test programs share, what those share that play the game, and what those share that measure.
function(test_support)
    test_objects(test_main base ${CMAKE_SOURCE_DIR}/tests/support/main.cpp)
    if(NOT CHECK)
        objects(bench_main ${CMAKE_SOURCE_DIR}/bench/support/main.cpp)
        target_link_libraries(bench_main PUBLIC base benchmark::benchmark)
    endif()
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/game/*.cpp)
    test_objects(test_playing app ${sources})
endfunction()

add_test(NAME any_folder COMMAND ${CMAKE_SOURCE_DIR}/tests/any_folder WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})

# After the last tests_of.
function(game_tests shards)
    get_property(tests GLOBAL PROPERTY GAME_TESTS)
    get_property(rooms GLOBAL PROPERTY GAME_TEST_ROOMS)
    program(test_game ROOMS ${rooms} USES ${tests} test_main test_playing)
    add_shards(game ${shards} test_game)
endfunction()
