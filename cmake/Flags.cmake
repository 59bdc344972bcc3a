# How everything is compiled. CHECK=ON adds the sanitizers that the tests run under.
option(CHECK "Build with the address and undefined-behaviour sanitizers" OFF)
option(QUICK "Build in the least time, for trying things out: only the HOT rooms are optimised" OFF)
option(RACES "Build with the thread sanitizer" OFF)
option(FUZZ "With CHECK: let the code tell a fuzzer where it goes" OFF)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
if(NOT CMAKE_BUILD_TYPE)
    set(CMAKE_BUILD_TYPE Release)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2")

# A turn must come out the same on every machine: no fused or reordered arithmetic.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wno-missing-field-initializers -Wno-invalid-offsetof)
add_compile_options(-Wno-subobject-linkage)  # it takes the files of a batch for headers
if(CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    # Another compiler may warn of other things; that must not keep anybody from playing. This one is wrong about "restrict".
    add_compile_options(-Werror -Wno-restrict)
endif()
if(QUICK)
    set(CMAKE_CXX_FLAGS_RELEASE "-O0")
endif()
if(QUICK AND BATCHES AND NOT RACES)
    add_compile_options(-g -gz)  # a debugger shows variables
else()
    add_compile_options(-g1)  # lines only, for the places of errors
endif()
if(CHECK)
    set(CMAKE_CXX_FLAGS_RELEASE "-O1")
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()
if(RACES)
    add_compile_options(-fsanitize=thread -Wno-tsan)  # it warns that it overlooks fences
    add_link_options(-fsanitize=thread)
endif()
if(FUZZ)
    add_compile_options(-fsanitize-coverage=trace-pc,trace-cmp)
    add_link_options(-Wl,--wrap=__sanitizer_cov_trace_pc)  # see Coverage.cpp
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # The base directory lets every checkout share one cache.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()
set_property(GLOBAL PROPERTY JOB_POOLS link=2)
set(CMAKE_JOB_POOL_LINK link)
