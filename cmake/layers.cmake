# The three kinds of target. Each takes every .cpp file below the folder that declares it, and
# includes are written from the project's root: "base/utf8.h". HEADERS names a set of headers.cmake.

function(sources_below out)
    list(TRANSFORM ARGN APPEND /*.cpp OUTPUT_VARIABLE patterns)
    find_files(sources RECURSE ${patterns})
    set(${out} ${sources} PARENT_SCOPE)
endfunction()

# Puts one source for each folder in place of the listed ones. The files of a folder instantiate much the same
# templates, so together they compile in less than half the time. CMake's own unity sources name absolute paths, and
# checkouts couldn't share them in the compiler's cache.
function(join_by_folder list)
    foreach(source ${${list}})
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${PROJECT_SOURCE_DIR})
        cmake_path(GET source PARENT_PATH folder)
        string(REPLACE / _ folder ${folder})
        list(APPEND folders ${folder})
        string(APPEND includes_${folder} "#include \"${source}\"\n")
    endforeach()
    list(REMOVE_DUPLICATES folders)
    foreach(folder ${folders})
        file(CONFIGURE OUTPUT ${folder}.cpp CONTENT "${includes_${folder}}")
        list(APPEND joined ${CMAKE_CURRENT_BINARY_DIR}/${folder}.cpp)
    endforeach()
    set(${list} ${joined} PARENT_SCOPE)
    # It takes every included file for a header, where a type of an unnamed namespace would be a fault.
    set_source_files_properties(${joined} PROPERTIES COMPILE_OPTIONS -Wno-subobject-linkage)
endfunction()

# add_layer(<name> [JOINED] [FOLDERS <further folders>] [PUBLIC <libraries>] [PRIVATE <libraries>] [HEADERS <set>])
function(add_layer name)
    cmake_parse_arguments(ARG "JOINED" "HEADERS" "FOLDERS;PUBLIC;PRIVATE" HEADERS standard ${ARGN})
    sources_below(sources ${CMAKE_CURRENT_SOURCE_DIR} ${ARG_FOLDERS})
    if(ARG_JOINED AND KESTAL_JOIN_FOLDERS)
        join_by_folder(sources)
    endif()
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_PUBLIC} PRIVATE ${ARG_PRIVATE})
    use_header_set(${name} ${ARG_HEADERS})
endfunction()

# add_tests(<name> <libraries>... [HEADERS <set>] [PARTS <number>] [ALONE]) makes the program <name>_tests. CTest runs
# each test in a process of its own, so a test finds the process-wide objects fresh. Under the address sanitizer a
# process takes longer to begin and end than most tests to run: there that many processes share them, unless the tests
# only work ALONE.
function(add_tests name)
    cmake_parse_arguments(ARG "ALONE" "HEADERS;PARTS" "" HEADERS test PARTS 4 ${ARGN})
    sources_below(sources ${CMAKE_CURRENT_SOURCE_DIR})
    add_executable(${name}_tests ${sources})
    target_link_libraries(${name}_tests PRIVATE ${ARG_UNPARSED_ARGUMENTS} test_support GTest::gtest_main)
    use_header_set(${name}_tests ${ARG_HEADERS})
    if(NOT CMAKE_CROSSCOMPILING)
        # Loading a program at any address would cost each process some million relocations.
        target_link_options(${name}_tests PRIVATE -no-pie)
    endif()
    if(KESTAL_SANITIZE)
        target_sources(${name}_tests PRIVATE ${PROJECT_SOURCE_DIR}/tests/leak_check.cpp)
    endif()
    if(KESTAL_SANITIZE MATCHES address AND NOT ARG_ALONE)
        add_parts(${name} ${ARG_PARTS} *)
    elseif(NOT CMAKE_CROSSCOMPILING)
        discover_tests(${name} *)
    elseif(ARM_${name}_EMULATOR) # see tests/arm.cmake
        set_target_properties(${name}_tests PROPERTIES CROSSCOMPILING_EMULATOR "${ARM_${name}_EMULATOR}")
        target_sources(${name}_tests PRIVATE ${PROJECT_SOURCE_DIR}/tests/qemu_mremap.cpp)
        if(ARM_${name}_PARTS)
            add_parts(${name} ${ARM_${name}_PARTS} "*-${ARM_${name}_LEFT_OUT}")
        else()
            discover_tests(${name} *-${ARM_${name}_LEFT_OUT})
        endif()
        if(ARM_${name}_LEFT_OUT)
            discover_tests(${name} ${ARM_${name}_LEFT_OUT} LABELS not-on-arm)
        endif()
    else()
        set_target_properties(${name}_tests PROPERTIES EXCLUDE_FROM_ALL ON)
        add_test(NAME ${name}.all COMMAND false)
        set_tests_properties(${name}.all PROPERTIES DISABLED ON LABELS not-on-arm)
    endif()
endfunction()

# discover_tests(<name> <gtest filter> [<properties of the tests>...])
function(discover_tests name filter)
    gtest_discover_tests(${name}_tests TEST_PREFIX ${name}. TEST_FILTER ${filter} DISCOVERY_MODE PRE_TEST
                         DISCOVERY_TIMEOUT 60 NO_PRETTY_VALUES PROPERTIES TIMEOUT 600 ${ARGN}
                         ENVIRONMENT_MODIFICATION LP_NUM_THREADS=set:0 # the tests run side by side already
                         ENVIRONMENT "TSAN_OPTIONS=suppressions=\"${PROJECT_SOURCE_DIR}/tests/foreign_races.txt\"")
endfunction()

# add_parts(<name> <number> <gtest filter>): so many processes share the program's tests.
function(add_parts name number filter)
    foreach(part RANGE 1 ${number})
        math(EXPR index "${part} - 1")
        add_test(NAME ${name}.${part} COMMAND ${name}_tests --gtest_filter=${filter})
        set_tests_properties(${name}.${part} PROPERTIES TIMEOUT 1800 COST ${number}
                             ENVIRONMENT "LP_NUM_THREADS=0;GTEST_TOTAL_SHARDS=${number};GTEST_SHARD_INDEX=${index}")
    endforeach()
endfunction()

# add_benchmarks(<name> <libraries>...) makes the program <name>_bench.
function(add_benchmarks name)
    sources_below(sources ${CMAKE_CURRENT_SOURCE_DIR})
    add_executable(${name}_bench ${sources})
    target_link_libraries(${name}_bench PRIVATE ${ARGN} benchmark::benchmark_main)
endfunction()

# Adds every folder directly below the current one that has a CMakeLists.txt.
function(add_subfolders)
    file(GLOB lists CONFIGURE_DEPENDS */CMakeLists.txt)
    foreach(list ${lists})
        cmake_path(GET list PARENT_PATH folder)
        add_subdirectory(${folder})
    endforeach()
endfunction()
