/*
 * Checks that whatever the subsystems put into their manager slots can run at all, and supplies
 * the managers' names for the error texts. Each phase is paired with the order lists that run it,
 * and a filled phase that none of them covers ends in a std::logic_error. The names are cut out of
 * the compiler's function signature at compile time, so a new enumerator needs no entry in a table
 * of strings.
 */
#include "app/frame/manager_order.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace app {
namespace {

using namespace order;

/// A phase of the slots, and the orders that run it.
struct Phase {
    const char* name;
    bool (*isFilled)(const ManagerSlot&);
    std::vector<ManagerTable::Order> orders;
};

// Each member gets a function of its own, whose address also serves to recognise the phase in
// ManagerTable::check.
template <auto Member>
bool has(const ManagerSlot& slot)
{
    return static_cast<bool>(slot.*Member);
}

std::vector<Phase> phases()
{
    using Slot = ManagerSlot;
    // A new order list has to be entered beside the phase that it runs, or check refuses the
    // managers that only this list names.
    return {
        {"create",
         has<&Slot::create>,
         {kGui, kLoginScreen, kEndOfStart, kBeforePlay, kPlay, kEndOfEntry, kMadeWhenNeeded}},
        {"destroy",
         has<&Slot::destroy>,
         {kLeaveFirst, kLeaveLast, kEndBeforeLogin, kEndAfterLogin, kEndForRoles, kEndWithProgram, kKept}},
        {"init", has<&Slot::init>, {kGui, kLoginScreen, kEndOfStart, kBeforePlay, kPlay}},
        {"applySettings", has<&Slot::applySettings>, {kApplySettings}},
        {"tick", has<&Slot::tick>, {kLogin, kGui, kTickInGame, kTickInDemo}},
        {"beforeRender", has<&Slot::beforeRender>, {kBeforeRender}},
        {"drawUnderUi", has<&Slot::drawUnderUi>, {kDrawUnderGui}},
        {"draw", has<&Slot::draw>, {kLogin, kScene, kGui, kDrawAfterGui}},
        {"touch", has<&Slot::touch>, {kTouched}},
        {"spriteAction", has<&Slot::spriteAction>, {kSpriteActions}},
        {"releaseTextures", has<&Slot::releaseTextures>, {kNameTextures, kGui, kFontTextures}},
        {"reloadTextures", has<&Slot::reloadTextures>, {kNameTextures, kGui, kFontTextures}},
        {"guiTick", has<&Slot::guiTick>, {kGuiTick}},
        {"drawOverGui", has<&Slot::drawOverGui>, {kDrawOverGui}},
        {"worldOpened", has<&Slot::worldOpened>, {kMainScreen}},
        {"worldLeft", has<&Slot::worldLeft>, {kLeftBeforeDialogs, kLeftForRoles}},
    };
}

/// The enumerator as the compiler writes it at the end of "... [with app::Manager manager = app::Manager::scene; ...]".
template <Manager manager>
constexpr std::string_view spelling()
{
    constexpr std::string_view kFunction = __PRETTY_FUNCTION__, kScope = "Manager::";
    // For "manager = app::Manager::scene; ..." this is the position of the "s" of "scene", and the
    // name ends before the semicolon, or before the bracket if nothing follows.
    constexpr size_t kStart = kFunction.rfind(kScope) + kScope.size();
    return kFunction.substr(kStart, kFunction.find_first_of(";]", kStart) - kStart);
}

template <size_t... index>
constexpr auto spellings(std::index_sequence<index...>)
{
    // Relies on the enumerators counting up from 0 without gaps, with count as the last; the slots
    // are indexed in the same way.
    return std::array{spelling<static_cast<Manager>(index)>()...};
}
constexpr auto kNames = spellings(std::make_index_sequence<static_cast<size_t>(Manager::count)>());

} // namespace

std::string_view nameOf(Manager manager)
{
    return kNames[static_cast<size_t>(manager)];
}

void ManagerTable::fail(Manager manager, const std::string& fault)
{
    throw std::logic_error("the manager slot " + std::string(nameOf(manager)) + " " + fault);
}

void ManagerTable::check() const
{
    for (const Phase& phase : phases()) {
        for (size_t index = 0; index < m_slots.size(); ++index) {
            const Manager manager = static_cast<Manager>(index);
            if (!phase.isFilled(m_slots[index]))
                continue;
            // The lists are searched as one. A manager may stand in them repeatedly, as artText
            // does in kTickInGame; only its absence is a fault.
            if (std::ranges::count(phase.orders | std::views::join, manager) == 0)
                fail(manager, std::string("has a ") + phase.name + " that no order runs");
            // Without exists a slot never counts as present, so perform and run would pass it
            // over. worldOpened is excepted because it is also meant for managers that don't
            // exist.
            if (!m_slots[index].exists && phase.isFilled != has<&ManagerSlot::worldOpened>)
                fail(manager, std::string("has a ") + phase.name + " but no exists");
        }
    }
}

} // namespace app
