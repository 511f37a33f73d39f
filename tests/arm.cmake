# What `./test arm` runs under qemu. A test program that is not named here is not even built for ARM: the whole client
# on software GL takes many times as long there as on a PC, so each program must earn its place.

# on_arm(<name> [WITH_GL] [WITHOUT <gtest patterns>...]); the tests left out get the label `not-on-arm`.
function(on_arm name)
    cmake_parse_arguments(ARG "WITH_GL" "" "WITHOUT" ${ARGN})
    list(JOIN ARG_WITHOUT : left_out)
    # Debian's SDL2 needs a later processor than ours. LP_NO_RAST has the software GL skip the pixels.
    set(processor arm926)
    if(ARG_WITH_GL)
        set(processor cortex-a9)
    endif()
    set(ARM_${name}_EMULATOR env LP_NO_RAST=1 qemu-arm -cpu ${processor} -L ${CMAKE_SYSROOT} PARENT_SCOPE)
    set(ARM_${name}_LEFT_OUT "${left_out}" PARENT_SCOPE)
endfunction()

on_arm(base)
on_arm(pfs)
on_arm(net)
on_arm(protocol)
on_arm(config)
on_arm(bindings WITH_GL)
on_arm(app WITH_GL)
on_arm(scripts WITH_GL)
