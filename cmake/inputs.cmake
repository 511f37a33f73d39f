# find_files(<variable> [RECURSE] <patterns>...)
# The files with such endings, but for the hidden ones: beside an unsaved file, Emacs keeps a link to nowhere, .#name.
function(find_files variable)
    cmake_parse_arguments(ARG "RECURSE" "" "" ${ARGN})
    list(TRANSFORM ARG_UNPARSED_ARGUMENTS REPLACE "\\*[^/]*$" "[!.]\\0" OUTPUT_VARIABLE patterns)
    if(ARG_RECURSE)
        file(GLOB_RECURSE files CONFIGURE_DEPENDS ${patterns})
    else()
        file(GLOB files CONFIGURE_DEPENDS ${patterns})
    endif()
    set(${variable} ${files} PARENT_SCOPE)
endfunction()

# find_inputs(<variable> [RECURSE] <patterns>...)
# The files that a step reads by their endings, for its command; and for its DEPENDS, as <variable>_changes, the same with
# a list of their names. Of a file that has gone, or came back with its old time, only that list tells.
function(find_inputs variable)
    find_files(files ${ARGN})
    file(CONFIGURE OUTPUT ${variable}.names CONTENT "${files}" @ONLY)
    set(${variable} ${files} PARENT_SCOPE)
    set(${variable}_changes ${files} ${CMAKE_CURRENT_BINARY_DIR}/${variable}.names PARENT_SCOPE)
endfunction()
