# What `./test arm` runs under qemu. A test program that is not named here is not even built for ARM, and stands as
# `<name>.all` under the label `not-on-arm`: `host` needs ptrace and a second ARM process. The others play the whole
# client on software GL, which takes many times as long there as on a PC; `role` and `scripts` stand for them.

# on_arm(<name> [WITH_GL | WITH_PIXELS] [WITHOUT <gtest patterns>...]); the tests left out get the label `not-on-arm`.
# WITH_GL has the software GL skip the pixels: only small pictures are quick enough there.
function(on_arm name)
    cmake_parse_arguments(ARG "WITH_GL;WITH_PIXELS" "" "WITHOUT" ${ARGN})
    list(JOIN ARG_WITHOUT : left_out)
    set(processor arm926)
    if(ARG_WITH_GL OR ARG_WITH_PIXELS)
        set(processor cortex-a9) # Debian's SDL2 needs a later one than ours
    endif()
    if(ARG_WITH_GL)
        set(settings LP_NO_RAST=1)
    endif()
    # Under qemu the loader doesn't find the folders of a program's run path in the sysroot.
    cmake_path(GET CEGUI_WINDOW_RENDERERS PARENT_PATH modules)
    set(ARM_${name}_EMULATOR env ${settings} qemu-arm -cpu ${processor} -L ${CMAKE_SYSROOT}
        -E LD_LIBRARY_PATH=${modules} PARENT_SCOPE)
    set(ARM_${name}_LEFT_OUT "${left_out}" PARENT_SCOPE)
endfunction()

on_arm(base)
on_arm(pfs WITHOUT
       # Slow, and they only repeat on much more data what the others show.
       RealDocuments.* PackageWriting.AnUpdateInPlaceMayStopAfterAnyWrite)
on_arm(platform WITH_PIXELS)
on_arm(engine WITH_GL WITHOUT
       # They look at whole pictures. A test that looks at single pixels is run up to there.
       Animations.AreHitOnOpaquePixels* Drawing.PicturesAtWholeCoordinates* Drawing.ATargetIsRead*
       ParticleEffects.EverySample* Text.ALineShows* Text.TheBackgroundIs* Text.ShadowAndStroke*
       Text.GlyphsArePlaced* Text.IsClippedAndScaled)
on_arm(gui WITH_GL WITHOUT
       # They compare pictures with those of a second ARM process.
       Gui/LibraryLayout.*
       # They look at pixels, and at the log after that.
       Drawing* Text.AMissingFont* Text.ShowsInAnotherFont* Text.OfALook*
       # Not tried there yet.
       LibrarySkin.* Windows.*)
on_arm(net)
on_arm(protocol)
on_arm(config)
on_arm(bindings WITH_GL)
on_arm(scripts WITH_GL)
on_arm(role WITH_GL WITHOUT
       # Not tried there yet.
       OwnPets.InABattle* OwnPets.AnObserver* Reports.* RoleData.* Skills.*)
