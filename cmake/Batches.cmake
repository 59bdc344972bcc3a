# The files of one folder are compiled in batches, which reads their headers and makes their templates once: three times
# as fast. So two files of a folder cannot both have a private function or constant of the same name.
#   objects(TARGET files...)      an object library of those files
#   compile_alone(files...)       before that: for files with flags of their own, or so heavy that a batch gains nothing
option(BATCHES "Compile the files of a folder together" ON)
set(BATCH_FILES 10)

function(compile_alone)
    list(TRANSFORM ARGN PREPEND ${CMAKE_SOURCE_DIR}/ OUTPUT_VARIABLE patterns)
    file(GLOB files ${patterns})
    set_property(GLOBAL APPEND PROPERTY COMPILED_ALONE ${files})
endfunction()

function(objects target)
    get_property(alone GLOBAL PROPERTY COMPILED_ALONE)
    set(sources)
    set(folders)
    foreach(file IN LISTS ARGN)
        if(NOT BATCHES OR file IN_LIST alone OR file MATCHES "/ContentRules\\.cpp$")
            list(APPEND sources ${file})
            continue()
        endif()
        # Named from the top of the project, so that every checkout finds the batch in the compiler's cache.
        file(RELATIVE_PATH file ${CMAKE_SOURCE_DIR} ${file})
        get_filename_component(folder ${file} DIRECTORY)
        string(REPLACE "/" "_" folder ${folder})
        list(APPEND folders ${folder})
        list(APPEND in_${folder} ${file})
    endforeach()
    list(REMOVE_DUPLICATES folders)

    foreach(folder IN LISTS folders)
        list(LENGTH in_${folder} count)
        math(EXPR batches "(${count} + ${BATCH_FILES} - 1) / ${BATCH_FILES}")
        math(EXPR size "(${count} + ${batches} - 1) / ${batches}")
        foreach(number RANGE 1 ${batches})
            math(EXPR first "(${number} - 1) * ${size}")
            list(SUBLIST in_${folder} ${first} ${size} files)
            list(TRANSFORM files REPLACE ".+" "#include \"\\0\"\n")
            list(JOIN files "" text)
            set(batch ${CMAKE_BINARY_DIR}/batches/${folder}_${number}.cpp)
            file(CONFIGURE OUTPUT ${batch} CONTENT "${text}")
            list(APPEND sources ${batch})
        endforeach()
    endforeach()

    if(NOT sources)  # a room that has only its README so far
        set(sources ${CMAKE_BINARY_DIR}/batches/empty.cpp)
        file(CONFIGURE OUTPUT ${sources} CONTENT "")
    endif()
    add_library(${target} OBJECT ${sources})
    target_compile_options(${target} PRIVATE "SHELL:-iquote \"${CMAKE_SOURCE_DIR}\"")
endfunction()
