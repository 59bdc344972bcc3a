# The records of FlatBuffers tables: each schema becomes a header and its descriptions.
#   flat_records(ROOM)      adds <room>/schema/*.fbs to the room, as "<room>/tables/<Schema>.h"
find_program(FLATC flatc REQUIRED)
program(schema ROOMS base SOURCES tools/schema.cpp)

function(flat_records room)
    set(folder ${CMAKE_BINARY_DIR}/generated/${room}/tables)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${room}/schema/*.fbs)
    foreach(schema IN LISTS schemas)
        get_filename_component(name ${schema} NAME_WE)
        add_custom_command(OUTPUT ${folder}/${name}.h ${folder}/${name}.cpp DEPENDS schema ${schemas} VERBATIM
            COMMAND ${FLATC} --binary --schema --bfbs-comments --no-warnings -o ${folder} ${schema}
            COMMAND schema ${folder}/${name}.bfbs ${folder})
        target_sources(${room} PRIVATE ${folder}/${name}.h ${folder}/${name}.cpp)
    endforeach()
    target_include_directories(${room} PUBLIC ${CMAKE_BINARY_DIR}/generated)
endfunction()
