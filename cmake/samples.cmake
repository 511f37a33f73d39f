# The sample game is put together in the build folder, laid out as a device's storage folder.
set(SAMPLE_STORAGE ${CMAKE_BINARY_DIR}/sample)
set(SAMPLE_PACKAGE ${SAMPLE_STORAGE}/artres)
add_custom_target(sample_game ALL)

# add_sample_step(<name> COMMAND <command>... DEPENDS <files or targets>...)
# One step that writes files below SAMPLE_PACKAGE; it runs again when something it depends on changes.
function(add_sample_step name)
    cmake_parse_arguments(ARG "" "" "COMMAND;DEPENDS" ${ARGN})
    set(stamp ${CMAKE_CURRENT_BINARY_DIR}/${name}.stamp)
    add_custom_command(OUTPUT ${stamp}
        COMMAND ${CMAKE_COMMAND} -E make_directory ${SAMPLE_PACKAGE}
        COMMAND ${ARG_COMMAND}
        COMMAND ${CMAKE_COMMAND} -E touch ${stamp}
        DEPENDS ${ARG_DEPENDS}
        WORKING_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}
        COMMENT "Sample game: ${name}"
        VERBATIM)
    add_custom_target(sample_${name} DEPENDS ${stamp})
    add_dependencies(sample_game sample_${name})
endfunction()
