# The script runtime and the generator of its bindings.

# LuaJIT by name: a plain Lua that came first in the search order would silently take its place everywhere.
pkg_check_modules(LUAJIT REQUIRED IMPORTED_TARGET GLOBAL luajit)
find_library(TOLUA_LIBRARY libtolua++5.1.a REQUIRED)
find_program(TOLUA_GENERATOR tolua++5.1 REQUIRED)

# add_script_bindings(<target> <function> <.pkg files>...)
# Compiles the bindings that the files describe into the target, and defines `void <function>(lua_State*)`,
# which opens them in the order given: base classes first. app/script/binding_types.lua lists the extra types.
function(add_script_bindings target function)
    set(folder ${CMAKE_CURRENT_BINARY_DIR}/${function})
    set(types ${PROJECT_SOURCE_DIR}/app/script/binding_types.lua)
    foreach(description ${ARGN})
        cmake_path(ABSOLUTE_PATH description)
        cmake_path(GET description STEM stem)
        set(package ${function}_${stem})
        set(source ${folder}/${stem}.cpp)
        add_custom_command(OUTPUT ${source}
            COMMAND ${TOLUA_GENERATOR} -L ${types} -n ${package} -o ${source} ${description}
            DEPENDS ${description} ${types}
            COMMENT "Script bindings: ${stem}"
            VERBATIM)
        target_sources(${target} PRIVATE ${source})
        set_source_files_properties(${source} PROPERTIES COMPILE_OPTIONS
            "-w;-include;${PROJECT_SOURCE_DIR}/app/script/binding_support.h")
        string(APPEND declarations "int tolua_${package}_open(lua_State*);\n")
        string(APPEND calls "    tolua_${package}_open(state);\n")
    endforeach()
    file(CONFIGURE OUTPUT ${folder}/${function}.cpp CONTENT
         "struct lua_State;\n${declarations}\nvoid ${function}(lua_State* state)\n{\n${calls}}\n")
    target_sources(${target} PRIVATE ${folder}/${function}.cpp)
endfunction()
