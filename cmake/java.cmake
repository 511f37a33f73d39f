# The JDK: its headers for the library, and its compiler and virtual machine for the tests.
find_program(JAVAC javac REQUIRED)
file(REAL_PATH ${JAVAC} compiler)
cmake_path(SET JAVA_HOME NORMALIZE ${compiler}/../..)
if(CMAKE_CROSSCOMPILING)
    set(JAVA_HOME ${TARGET_JAVA_HOME})
endif()
# Without the component list, CMake also wants the AWT header that a headless JDK lacks.
find_package(JNI REQUIRED COMPONENTS JVM)
