# A room is one folder under src/, compiled to objects, so that whatever registers itself is linked whole.
#   room(NAME [DIR folder] [NEEDS rooms...] [USES libraries...] [HOT])
#   program(NAME ROOMS rooms... SOURCES files...)      an executable with those rooms and all that they need
# HOT: the game spends its time there, so even the quick build optimises it.

set(ROOMS_FILE ${CMAKE_BINARY_DIR}/rooms.txt)  # for tools/layers: each room's folder, then those that it may include
file(WRITE ${ROOMS_FILE} "")

function(room name)
    cmake_parse_arguments(ROOM "HOT" "DIR" "NEEDS;USES;SOURCES" ${ARGN})
    if(NOT ROOM_DIR)
        set(ROOM_DIR src/${name})
    endif()
    set(sources ${ROOM_SOURCES})
    if(NOT sources)
        files_of_room(sources ${ROOM_DIR})
        set_property(GLOBAL PROPERTY ROOM_DIR_${name} ${ROOM_DIR})
    endif()
    objects(${name} ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} PUBLIC ${ROOM_USES} ${ROOM_NEEDS})  # headers and flags; programs collect the objects
    if(QUICK AND ROOM_HOT)
        target_compile_options(${name} PRIVATE -O1)
    endif()

    rooms_below(all ${ROOM_NEEDS})
    list(APPEND all ${name})
    set_property(GLOBAL PROPERTY ROOM_${name} ${all})
    if(NOT ROOM_SOURCES)
        set(line ${ROOM_DIR})
        foreach(room IN LISTS all)
            get_property(dir GLOBAL PROPERTY ROOM_DIR_${room})
            string(APPEND line " ${dir}")
        endforeach()
        file(APPEND ${ROOMS_FILE} "${line}\n")
    endif()
endfunction()

# Those rooms and all that they need, the lowest first.
function(rooms_below out)
    set(all)
    foreach(room IN LISTS ARGN)
        get_property(below GLOBAL PROPERTY ROOM_${room})
        list(APPEND all ${below})
    endforeach()
    list(REMOVE_DUPLICATES all)
    set(${out} ${all} PARENT_SCOPE)
endfunction()

function(files_of_room out folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")          # makes a program of the room
    list(FILTER sources EXCLUDE REGEX "/ContentRules\\.cpp$")  # the content compiler needs these without the game
    # A room inside this one's folder keeps its own files.
    get_property(inner GLOBAL PROPERTY ROOM_DIRS)
    foreach(dir IN LISTS inner)
        if(dir MATCHES "^${folder}/")
            list(FILTER sources EXCLUDE REGEX "/${dir}/")
        endif()
    endforeach()
    set_property(GLOBAL APPEND PROPERTY ROOM_DIRS ${folder})
    set(${out} ${sources} PARENT_SCOPE)
endfunction()

function(program name)
    cmake_parse_arguments(PROGRAM "" "" "ROOMS;SOURCES;USES" ${ARGN})
    rooms_below(all ${PROGRAM_ROOMS})
    # The lowest rooms come first, so that of a function that many have compiled the linker keeps their optimised one.
    list(TRANSFORM all REPLACE ".+" "$<TARGET_OBJECTS:\\0>" OUTPUT_VARIABLE objects)
    add_executable(${name} ${objects} ${PROGRAM_SOURCES} ${CMAKE_SOURCE_DIR}/cmake/Crashes.cpp)
    target_link_libraries(${name} PRIVATE ${all} ${PROGRAM_USES})
    if(CHECK)
        target_sources(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Leaks.cpp)
    endif()
    if(RACES)
        target_sources(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Races.cpp)
    endif()
    if(FUZZ)
        target_sources(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/Coverage.cpp)
    endif()
endfunction()

# A program for developers, with the arguments of program(). The check only compiles it, so that it keeps up with the code.
function(tool name)
    cmake_parse_arguments(TOOL "" "" "ROOMS;SOURCES;USES" ${ARGN})
    if(CHECK)
        add_library(${name} OBJECT ${TOOL_SOURCES})
        target_link_libraries(${name} PRIVATE ${TOOL_ROOMS} ${TOOL_USES})
        target_compile_options(${name} PRIVATE -O0 -fno-sanitize=all)
    else()
        program(${name} ${ARGN})
    endif()
endfunction()
