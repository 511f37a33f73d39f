# The sample game is put together in the build folder, laid out as a device's storage folder.
set(SAMPLE_STORAGE ${CMAKE_BINARY_DIR}/sample)
set(SAMPLE_PACKAGE ${SAMPLE_STORAGE}/artres)

# add_sample_step(<name> COMMAND <command>... DEPENDS <files>...)
# One step that writes files below SAMPLE_PACKAGE; it runs again when something it depends on changes.
function(add_sample_step name)
    cmake_parse_arguments(ARG "" "" "COMMAND;DEPENDS" ${ARGN})
    # It writes into a folder of its own, so that what it no longer writes leaves the package, too. One that fails has no
    # stamp, so that it runs again even when its files come back with their old times.
    set(written ${CMAKE_BINARY_DIR}/sample_steps/${name})
    string(REPLACE ${SAMPLE_PACKAGE} ${written} command "${ARG_COMMAND}")
    add_custom_command(OUTPUT ${written}.stamp
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${written} ${written}.stamp
        COMMAND ${CMAKE_COMMAND} -E make_directory ${written}
        COMMAND ${command}
        COMMAND ${CMAKE_COMMAND} -E touch ${written}.stamp
        DEPENDS ${ARG_DEPENDS}
        WORKING_DIRECTORY ${CMAKE_CURRENT_SOURCE_DIR}
        COMMENT "Sample game: ${name}"
        VERBATIM)
    add_custom_target(sample_${name} DEPENDS ${written}.stamp)
    set_property(GLOBAL APPEND PROPERTY SAMPLE_STEPS ${name})
endfunction()

# The target `sample_game`, for after the last step.
function(put_sample_game_together)
    get_property(steps GLOBAL PROPERTY SAMPLE_STEPS)
    list(TRANSFORM steps PREPEND ${CMAKE_BINARY_DIR}/sample_steps/ OUTPUT_VARIABLE folders)
    list(TRANSFORM folders APPEND .stamp OUTPUT_VARIABLE stamps)
    set(script ${PROJECT_SOURCE_DIR}/samples/tools/put_together.py)
    set(listing ${SAMPLE_PACKAGE}/package.files) # whoever deletes the package deletes it, too
    add_custom_command(OUTPUT ${listing}
        COMMAND ${PYTHON} ${script} ${SAMPLE_PACKAGE} ${listing} ${folders}
        DEPENDS ${script} ${stamps}
        COMMENT "Sample game"
        VERBATIM)
    add_custom_target(sample_game ALL DEPENDS ${listing})
    list(TRANSFORM steps PREPEND sample_)
    add_dependencies(sample_game ${steps})
endfunction()
