# The JDK: its headers for the library, and its compiler and virtual machine for the tests.
find_program(JAVAC javac REQUIRED)
file(REAL_PATH ${JAVAC} compiler)
cmake_path(SET JAVA_HOME NORMALIZE ${compiler}/../..)
if(CMAKE_CROSSCOMPILING) # The headers fit every processor, and what is built there needs no virtual machine.
    set(JAVA_INCLUDE_PATH ${JAVA_HOME}/include)
    set(JAVA_INCLUDE_PATH2 ${JAVA_HOME}/include/linux)
    set(JAVA_JVM_LIBRARY ${JAVA_HOME}/lib/server/libjvm.so)
endif()
# Without the component list, CMake also wants the AWT header that a headless JDK lacks.
find_package(JNI REQUIRED COMPONENTS JVM)
