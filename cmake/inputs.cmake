# find_inputs(<variable> [RECURSE] <patterns>...)
# The files that a step reads by their endings, for its command; and for its DEPENDS, as <variable>_changes, the same with
# a list of their names. Of a file that has gone, or came back with its old time, only that list tells.
function(find_inputs variable)
    cmake_parse_arguments(ARG "RECURSE" "" "" ${ARGN})
    if(ARG_RECURSE)
        file(GLOB_RECURSE files CONFIGURE_DEPENDS ${ARG_UNPARSED_ARGUMENTS})
    else()
        file(GLOB files CONFIGURE_DEPENDS ${ARG_UNPARSED_ARGUMENTS})
    endif()
    file(CONFIGURE OUTPUT ${variable}.names CONTENT "${files}" @ONLY)
    set(${variable} ${files} PARENT_SCOPE)
    set(${variable}_changes ${files} ${CMAKE_CURRENT_BINARY_DIR}/${variable}.names PARENT_SCOPE)
endfunction()
