# Reading the libraries' headers is half of what a file costs to compile. Each set of them is precompiled once, for all
# targets: `standard` here, `gui` in gui/, `test` and `gui_test` in tests/.

set(STANDARD_HEADERS
    <algorithm> <array> <atomic> <chrono> <cmath> <deque> <filesystem> <fstream> <functional> <list> <map> <memory>
    <mutex> <optional> <ranges> <set> <span> <string> <thread> <unordered_map> <variant> <vector>)

# add_header_set(<name> [<headers besides the standard ones>...] [FROM <their libraries>...])
function(add_header_set name)
    cmake_parse_arguments(ARG "" "" "FROM" ${ARGN})
    file(CONFIGURE OUTPUT ${name}_headers.cpp CONTENT "")
    add_library(${name}_headers OBJECT ${CMAKE_CURRENT_BINARY_DIR}/${name}_headers.cpp)
    target_include_directories(${name}_headers PRIVATE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name}_headers PRIVATE ${ARG_FROM})
    target_precompile_headers(${name}_headers PRIVATE ${STANDARD_HEADERS} ${ARG_UNPARSED_ARGUMENTS})
endfunction()

function(use_header_set target name)
    target_precompile_headers(${target} REUSE_FROM ${name}_headers)
endfunction()

add_header_set(standard)
