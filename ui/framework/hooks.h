#pragma once

#include "base/hook.h"
#include "gui/library.h"
#include "ui/effects/new_item_queue.h"

#include <cstdint>
#include <vector>

class CDialog;
enum enumSceneObjType : int;

namespace ui {

/// What the framework asks of the subsystems built on it, besides the phases of their manager slots. `game/hooks.cpp`
/// fills it after `registerUi`; a hook checks that its managers exist. GL thread only.
struct Hooks {
    template <class Signature>
    using Hook = base::Hook<Signature>;
    /// Answers a dialog's instance, or null: `CSomeDialog::GetSingleton`.
    using OpenDialog = Hook<CDialog*()>;

    /// Run when the skin is loaded, and before the GUI ends: for `gui::system().hooks` and the like.
    std::vector<std::function<void()>> guiStarted;
    std::vector<std::function<void()>> guiStopping;

    // The scene.
    Hook<bool()> isLoadingMap;
    /// One that memory didn't suffice for.
    Hook<void()> loadMissingMap;
    Hook<bool()> isDreaming;
    Hook<int(int64_t objectId, enumSceneObjType type)> distanceFromMainCharacter;

    // The chat, which keeps what tips and the system board have shown.
    Hook<void(const std::wstring& markup)> addToMessageChannel;
    Hook<void(const std::wstring& text, bool isMarkup)> addToSystemChannel;

    // The dialog that shows a new item or skill.
    Hook<bool()> isPlayingNewItem;
    Hook<void(NewObjectEffectInf)> playNewItem;
    Hook<void()> closeNewItemDialog;

    // The new player's guide.
    Hook<bool()> isGuideBlocking;
    Hook<bool()> hasAutoBattle;

    /// Does it when no battle runs.
    Hook<void(std::function<void()>)> outsideBattle;

    /// Only the exam's own message boxes come up meanwhile.
    Hook<bool()> isInExam;

    /// Closed by a press outside them.
    std::vector<std::function<CDialog*()>> tooltipDialogs;
    /// Closed when the finger is lifted.
    OpenDialog battleSkillTip;

    // The item under the finger.
    OpenDialog draggedItemDialog;
    /// Null while no item is carried.
    Hook<gui::Window*()> draggedItemCell;
    /// Offers to destroy the item; false when there is none.
    Hook<bool()> destroyDraggedItem;
    Hook<void()> putDraggedItemBack;
};

inline Hooks& hooks()
{
    static Hooks instance;
    return instance;
}

} // namespace ui
