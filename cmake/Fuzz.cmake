# Programs that feed a reader of outside data with mutated bytes, led by the code that these reach. ./check --long builds
# them with FUZZ=ON and runs them; tests/fuzz/README.md tells the rest.
#   fuzzer(NAME ROOM room RUNS n)      tests/fuzz/NAME.cpp, fed n times

function(fuzzer name)
    cmake_parse_arguments(FUZZER "" "ROOM;RUNS" "" ${ARGN})
    set(source ${CMAKE_SOURCE_DIR}/tests/fuzz/${name}.cpp)
    if(NOT FUZZ)
        # Every check compiles it, so that it keeps up with the code.
        add_library(fuzz_${name} OBJECT ${source})
        target_link_libraries(fuzz_${name} PRIVATE ${FUZZER_ROOM})
        return()
    endif()
    program(fuzz_${name} ROOMS ${FUZZER_ROOM} SOURCES ${source} USES fuzz_driver ${LIBFUZZER})
    add_dependencies(fuzzers fuzz_${name})
    # One input may take 10 s and ask for 256 MB at once. Two minutes end the run on a slow machine.
    add_test(NAME fuzz_${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
        COMMAND fuzz_${name} -seed=1 -runs=${FUZZER_RUNS} -max_total_time=120 -max_len=4096 -timeout=10
                -malloc_limit_mb=256 -rss_limit_mb=2048 -verbosity=0 -print_final_stats=1
                -artifact_prefix=${CMAKE_BINARY_DIR}/${name}-)
endfunction()

if(FUZZ)
    file(GLOB runtimes /usr/lib/llvm-*/lib/clang/*/lib/linux)
    find_library(LIBFUZZER clang_rt.fuzzer_no_main-${CMAKE_SYSTEM_PROCESSOR} PATHS ${runtimes} REQUIRED)
    add_custom_target(fuzzers)
    add_library(fuzz_driver OBJECT ${CMAKE_SOURCE_DIR}/tests/fuzz/Driver.cpp)
    target_link_libraries(fuzz_driver PRIVATE base)
endif()
