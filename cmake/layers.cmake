# The three kinds of target. Each takes every .cpp file below the folder that declares it, and
# includes are written from the project's root: "base/utf8.h". HEADERS names a set of headers.cmake.

function(sources_below out)
    list(TRANSFORM ARGN APPEND /*.cpp OUTPUT_VARIABLE patterns)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
    set(${out} ${sources} PARENT_SCOPE)
endfunction()

# add_layer(<name> [FOLDERS <further folders>] [PUBLIC <libraries>] [PRIVATE <libraries>] [HEADERS <set>])
function(add_layer name)
    cmake_parse_arguments(ARG "" "HEADERS" "FOLDERS;PUBLIC;PRIVATE" HEADERS standard ${ARGN})
    sources_below(sources ${CMAKE_CURRENT_SOURCE_DIR} ${ARG_FOLDERS})
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_PUBLIC} PRIVATE ${ARG_PRIVATE})
    use_header_set(${name} ${ARG_HEADERS})
endfunction()

# add_tests(<name> <libraries>... [HEADERS <set>]) makes the program <name>_tests. CTest runs each test
# in a process of its own, so a test finds the process-wide objects fresh.
function(add_tests name)
    cmake_parse_arguments(ARG "" "HEADERS" "" HEADERS test ${ARGN})
    sources_below(sources ${CMAKE_CURRENT_SOURCE_DIR})
    add_executable(${name}_tests ${sources})
    target_link_libraries(${name}_tests PRIVATE ${ARG_UNPARSED_ARGUMENTS} test_support GTest::gtest_main)
    use_header_set(${name}_tests ${ARG_HEADERS})
    gtest_discover_tests(${name}_tests TEST_PREFIX ${name}. DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                         NO_PRETTY_VALUES PROPERTIES TIMEOUT 180
                         ENVIRONMENT TSAN_OPTIONS=suppressions=${PROJECT_SOURCE_DIR}/tests/foreign_races.txt)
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
