# Writes the hash of each step's folder, with that of the files all steps share.
function(hash_of out)
    set(all)
    foreach(file IN LISTS ARGN)
        file(SHA256 ${file} hash)
        string(APPEND all ${hash})
    endforeach()
    string(SHA256 all "${all}")
    set(${out} ${all} PARENT_SCOPE)
endfunction()

file(GLOB shared ${FOLDER}/*)
set(steps ${shared})
list(FILTER shared INCLUDE REGEX "\\.(h|cpp)$")
list(FILTER steps EXCLUDE REGEX "\\.(h|cpp)$")
set(cases)
foreach(step IN LISTS steps)
    file(GLOB_RECURSE files ${step}/*)
    get_filename_component(name ${step} NAME)
    hash_of(hash ${shared} ${files} ${ALSO_${name}})
    string(APPEND cases "    if (step == \"${name}\") return \"${hash}\";\n")
endforeach()
file(WRITE ${OUT} "#include \"content/Versions.h\"

std::string content::VersionOf(const std::string& step) {
${cases}    return \"\";
}
")
