#pragma once

#include "app/frame/touch.h"
#include "base/survive.h"

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <string>

namespace Lorivane {
class ISprite;
enum QZUSA_TYPE : int32_t;
} // namespace Lorivane

namespace app {

/// Everything that takes part in the start, the frame, and entering and leaving the world. In which order is
/// written in manager_order.h.
enum class Manager {
    // Present on the login screen.
    gameUi,   ///< CGameUImanager
    login,    ///< CLoginManager
    messages, ///< CMessageManager
    icons,    ///< CIconManager
    // Made on entering the world.
    artText,         ///< CArtTextManager
    operateState,    ///< CGameOperateState
    emotions,        ///< CEmotionManager
    sceneMovie,      ///< CSceneMovieManager; active while it plays
    scene,           ///< CGameScene
    sceneNpcs,       ///< CSceneNpcManager
    roleData,        ///< CMainRoleDataManager
    roleSkills,      ///< CRoleSkillManager
    xiaKeData,       ///< CXiaKeDataManager
    roleItems,       ///< CRoleItemManager
    team,            ///< CTeamManager
    battleMagic,     ///< CBattleMagicControl
    battle,          ///< CBattleManager; active in a battle
    chat,            ///< CChatManager
    friends,         ///< CFriendsManager
    newRoleGuide,    ///< CNewRoleGuideManager; active while it points at a spot
    keJu,            ///< CKeJuManager; active during an exam
    pk,              ///< CPKManager
    yaoQianShu,      ///< YaoQianShuManager
    xiaKeJiuGuan,    ///< XiaKeJiuGuanManager
    welfare,         ///< WelfareManager
    taskOnOffEffect, ///< TaskOnOffEffectManager
    // Made by others when they need them.
    mainCharacter,     ///< CMainCharacter
    tasks,             ///< CTaskManager
    battleDemo,        ///< CBattleDemoShow; active while it shows
    newItemsEffect,    ///< CAddNewItemsEffect
    characterPictures, ///< the characters' shared pictures
    // Parts of the GUI that only take turns in the phases of the GUI's manager.
    chatOutBox,
    chatWindow,
    draggedItem,
    portraits,
    experienceBar,
    bag,
    battleOrder,
    partnerPanel,
    newItemQueue,
    flyInEffects,
    roseEffects,
    warnings,
    useItemReminders,
    count
};

std::string_view nameOf(Manager manager);

/// What one manager does in each phase. Any function may be left empty.
struct ManagerSlot {
    using Action = std::function<void()>;
    using Tick = std::function<void(int now, int delta)>;
    using Draw = std::function<void(int now)>;

    /// Whether the manager is there. Empty: the subsystem is not part of the program.
    std::function<bool()> exists;
    /// Whether it takes part in ticks, drawing and touches now: a battle is on, a cut-scene plays. Empty: always.
    std::function<bool()> active;

    /// Called while it does not exist.
    Action create;
    /// Called each time its turn to be created comes, also when it existed before.
    Action init;
    Action destroy;
    /// Takes over the player's settings.
    Action applySettings;

    Tick tick;
    Draw beforeRender;
    Draw drawUnderUi;
    Draw draw;
    /// True when it took the touch.
    std::function<bool(const Touch&)> touch;
    std::function<void(Lorivane::ISprite*, Lorivane::QZUSA_TYPE)> spriteAction;

    // After the GL context was lost.
    Action releaseTextures;
    Action reloadTextures;

    // The phases that the GUI's manager runs, whether active or not.
    Tick guiTick;
    Draw drawOverGui;
    /// Also while it does not exist.
    Action worldOpened;
    Action worldLeft;

    bool isPresent() const { return exists && exists(); }
    bool isActive() const { return isPresent() && (!active || active()); }
};

/// The managers of all subsystems. Each subsystem fills its own slots before the start; an empty slot is skipped. One
/// that fails in a phase costs none of the others its turn. GL thread only.
class ManagerTable {
public:
    using Order = std::span<const Manager>;

    ManagerSlot& operator[](Manager manager) { return m_slots[static_cast<size_t>(manager)]; }

    /// Fills `exists`, `create` and `destroy` for a `CSingleton`, and answers the slot for the rest.
    template <class Singleton>
    ManagerSlot& add(Manager manager)
    {
        ManagerSlot& slot = (*this)[manager];
        if (slot.exists)
            fail(manager, "is added twice");
        slot.exists = [] { return Singleton::m_pInstance != nullptr; };
        slot.create = [] { Singleton::NewInstance(); };
        slot.destroy = [] { Singleton::RemoveInstance(); };
        return slot;
    }

    /// Throws a `std::logic_error` that names a slot with a phase that would never run.
    void check() const;

    /// Creates those that are missing. The first that fails ends it.
    void create(Order order);
    /// Creates each that is missing and runs its `init`, one after the other. The first that fails ends it.
    void start(Order order);

    /// Runs an action of those that exist: `perform(order, &ManagerSlot::destroy)`.
    template <class Phase, class... Arguments>
    void perform(Order order, Phase ManagerSlot::*action, Arguments... arguments)
    {
        giveTurns(order, action, &ManagerSlot::isPresent, arguments...);
    }

    /// Runs a phase of the frame for those that are active: `run(order, &ManagerSlot::tick, now, delta)`.
    template <class Phase, class... Arguments>
    void run(Order order, Phase ManagerSlot::*phase, Arguments... arguments)
    {
        giveTurns(order, phase, &ManagerSlot::isActive, arguments...);
    }

    /// True when the manager is active and took the touch; `taken` when it failed.
    bool touch(Manager manager, const Touch& touch, bool taken = false);

    /// Destroys every manager that still exists, the GUI's last, and empties the slots.
    void clear();

private:
    template <class Phase, class... Arguments>
    void giveTurns(Order order, Phase ManagerSlot::*phase, bool (ManagerSlot::*takesPart)() const,
                   Arguments... arguments)
    {
        for (const Manager manager : order) {
            const ManagerSlot& slot = (*this)[manager];
            const auto turn = [&] {
                if ((slot.*takesPart)())
                    (slot.*phase)(arguments...);
            };
            if (slot.*phase)
                base::survive(turn, manager);
        }
    }

    [[noreturn]] static void fail(Manager manager, const std::string& fault);

    std::array<ManagerSlot, static_cast<size_t>(Manager::count)> m_slots;
};

ManagerTable& managers();

} // namespace app
