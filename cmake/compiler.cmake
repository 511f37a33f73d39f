set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")
set(CMAKE_CXX_FLAGS_QUICK "-O0 -g1") # compiles fastest; stack traces have lines, but a debugger sees no variables

add_compile_options(
    -Wall -Wextra -Werror
    -Wno-missing-field-initializers # designated initialisers leave defaults out on purpose
    -Wno-restrict                   # false alarms of g++ 12 inside std::string
    # Clang doesn't know them all, and warns of what only matters to another ABI, or inside the standard library.
    "$<$<CXX_COMPILER_ID:Clang>:-Wno-unknown-warning-option;-Wno-mismatched-tags;-Wno-deprecated-declarations>"
    -fwrapv                         # sums of any numbers from outside are defined; the sanitizers know it
    -fsigned-char                   # the wire formats need it, and ARM's default differs
    -fPIC -pthread                  # for programs too: they share the layers' precompiled headers
    -fno-semantic-interposition)

# A warning that only later versions of g++ know shows, but CI has never seen it, so it mustn't stop a build.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
    add_compile_options(-Wno-error
        $<$<COMPILE_LANGUAGE:CXX>:-Wno-dangling-reference>) # mostly a false alarm
endif()

if(KESTAL_SANITIZE)
    add_compile_options(-fsanitize=${KESTAL_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=${KESTAL_SANITIZE})
endif()

# The layers' archives only name their objects: copying them would take longer than linking.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

find_program(MOLD mold)
if(MOLD AND NOT CMAKE_CROSSCOMPILING)
    add_link_options(-fuse-ld=mold)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # The settings let precompiled headers be cached (and read only once), and several checkouts share one cache.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
        CCACHE_INODECACHE=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
# Debian's own, whatever comes first in PATH: only that one sees the drawing packages.
set(PYTHON /usr/bin/python3 -B -X utf8)
