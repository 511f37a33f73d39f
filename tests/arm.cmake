# What `./test arm` runs under qemu. A test program that is not named here is not even built for ARM, and stands as
# `<name>.all` under the label `not-on-arm`: `host` needs ptrace and a second ARM process. `road` and `whole`
# play at length what the others show in pieces, which takes too long there.

# on_arm(<name> [WITH_GL | WITH_PIXELS] [PARTS <number>] [WITHOUT <gtest patterns>...])
# The tests left out get the label `not-on-arm`. WITH_GL has the software GL check its calls but draw nothing: a test
# that looks at a pixel is run up to there, and then counts as skipped. Such a program runs all its tests in one
# process, or in that many side by side, since qemu would translate the client anew for each.
function(on_arm name)
    cmake_parse_arguments(ARG "WITH_GL;WITH_PIXELS" "PARTS" "WITHOUT" ${ARGN})
    list(JOIN ARG_WITHOUT : left_out)
    set(processor arm926)
    if(ARG_WITH_GL OR ARG_WITH_PIXELS)
        set(processor cortex-a9) # Debian's SDL2 needs a later one than ours
    endif()
    if(ARG_WITH_GL)
        # Its threaded mode writes into the caller's stack when it draws nothing.
        set(settings GALLIUM_NOOP=1 GALLIUM_THREAD=0)
        if(NOT ARG_PARTS)
            set(ARG_PARTS 1)
        endif()
    endif()
    # Under qemu the loader doesn't find the folders of a program's run path in the sysroot.
    cmake_path(GET CEGUI_WINDOW_RENDERERS PARENT_PATH modules)
    set(ARM_${name}_EMULATOR env ${settings} qemu-arm -cpu ${processor} -L ${CMAKE_SYSROOT}
        -E LD_LIBRARY_PATH=${modules} PARENT_SCOPE)
    set(ARM_${name}_PARTS "${ARG_PARTS}" PARENT_SCOPE)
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
       Text.GlyphsArePlaced* Text.IsClippedAndScaled
       *LostContext*)
on_arm(gui WITH_GL WITHOUT
       # They compare pictures with those of a second ARM process.
       Gui/LibraryLayout.*
       # It looks at whole pictures.
       *LostContext*
       # It would take half an hour.
       *DyingWindows*
       # It reads a texture's pixels back.
       Drawing.PixelsFromMemory*)
on_arm(net)
on_arm(protocol)
on_arm(config)
on_arm(bindings WITH_GL)
on_arm(app WITH_GL)
on_arm(ui WITH_GL PARTS 2 WITHOUT
       # They look at whole pictures.
       UiManager.DrawsNothingWhileAMap* Tips.TheBoardShows*)
on_arm(entry WITH_GL)
on_arm(world WITH_GL)
on_arm(dialogs WITH_GL WITHOUT
       # They would take too long.
       EveryButton.* Eager* Hands.*)
on_arm(scripts WITH_GL PARTS 2 WITHOUT
       # The same walk once more for each exit.
       Exits/*
       # They would take half an hour.
       *EveryWidget*)
on_arm(role WITH_GL)
on_arm(bag WITH_GL)
on_arm(pets WITH_GL)
on_arm(character WITH_GL)
on_arm(pet_services WITH_GL)
on_arm(tooltips WITH_GL PARTS 2)
on_arm(scene WITH_GL)
on_arm(objects WITH_GL WITHOUT
       # It looks at whole pictures.
       Figures.ALostContext*)
on_arm(movies WITH_GL)
on_arm(battlers WITH_GL)
on_arm(fight WITH_GL PARTS 2)
on_arm(live_battle WITH_GL PARTS 2)
on_arm(social WITH_GL PARTS 2)
on_arm(pocket WITH_GL PARTS 2 WITHOUT
       # It takes long, and memory is freed there as anywhere.
       LongPocket.*
       # It looks at whole pictures.
       TurnedPhone.*
       # It starts the client thirty times.
       ChangedWhileStarting.*)
on_arm(quests WITH_GL)
on_arm(npc_services WITH_GL)
on_arm(activities WITH_GL PARTS 3)
