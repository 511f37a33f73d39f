find_program(TOLUA_GENERATOR tolua++5.1 REQUIRED)

# add_script_bindings(<target> <function> <.pkg files>... [WITHOUT_CONTAINERS])
# Compiles the bindings that the files describe into the target, and defines `void <function>(lua_State*)`,
# which opens them, and the standard containers that they name. script/README.md tells how to write one.
function(add_script_bindings target function)
    cmake_parse_arguments(ARG "WITHOUT_CONTAINERS" "" "" ${ARGN})
    set(folder ${CMAKE_CURRENT_BINARY_DIR}/${function})
    set(types ${PROJECT_SOURCE_DIR}/script/binding_types.lua)
    set(rules ${PROJECT_SOURCE_DIR}/script/binding_rules.lua)
    foreach(description ${ARG_UNPARSED_ARGUMENTS})
        cmake_path(ABSOLUTE_PATH description)
        cmake_path(GET description STEM stem)
        if(DEFINED described_by_${stem})
            message(FATAL_ERROR "Two bindings have one name:\n${described_by_${stem}}\n${description}")
        endif()
        set(described_by_${stem} ${description})
        set(package ${function}_${stem})
        set(source ${folder}/${stem}.cpp)
        add_custom_command(OUTPUT ${source}
            COMMAND ${CMAKE_COMMAND} -E rm -f ${source}
            COMMAND ${TOLUA_GENERATOR} -S -L ${rules} -E types=${types} -E without_containers=${ARG_WITHOUT_CONTAINERS}
                    -n ${package} -o ${source} ${description}
            COMMAND test -f ${source} # after a slip in the rules the generator succeeds, too
            DEPENDS ${description} ${rules} ${types}
            COMMENT "Script bindings: ${stem}"
            VERBATIM)
        target_sources(${target} PRIVATE ${source})
        set_source_files_properties(${source} PROPERTIES COMPILE_OPTIONS -w)
        string(APPEND declarations "int tolua_${package}_open(lua_State*);\n")
        string(APPEND calls "    tolua_${package}_open(state);\n")
    endforeach()
    file(CONFIGURE OUTPUT ${folder}/${function}.cpp CONTENT
         "struct lua_State;\n${declarations}\nvoid ${function}([[maybe_unused]] lua_State* state)\n{\n${calls}}\n")
    target_sources(${target} PRIVATE ${folder}/${function}.cpp)
endfunction()
