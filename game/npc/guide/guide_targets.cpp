/*
 * Finds the windows a guide points at and catches the click that ends it. A target is looked up by
 * the caller's name, then by the row's, and without either by the row's item in the bags.
 * awaitClick notes on the window what its next click ends, and HandleGuideEnd reads that note,
 * clears it and calls the matching end.
 */
#include "config/task.h"
#include "game/npc/guide/guide_manager.h"
#include "game/role/items/item_manager.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/item_cell.h"
#include "gui/window/window_extras.h"

namespace {

/// A window that has this user string is subscribed; its value says what its next click ends.
const gui::String kEndingNote = "GuideEnding";

// The given name wins, then the row's; a row's "0" stands for no name and gives an empty one.
gui::String chosenName(const std::wstring& given, const std::wstring& ofRow)
{
    return gui::fromWide(!given.empty() ? given : ofRow != L"0" ? ofRow : L"");
}

} // namespace

// A row with screen 0 ignores the caller's click name and uses its own.
CNewRoleGuideManager::GuideTarget::GuideTarget(int id, const std::wstring& click, const std::wstring& highlight)
    : id(id), clickName(chosenName(rowOf(id).screen != 0 ? click : L"", rowOf(id).usebutton)),
      highlightName(chosenName(highlight, rowOf(id).button))
{
}

gui::Window* CNewRoleGuideManager::findTarget(const Row& row, const gui::String& name)
{
    if (row.id == XMLCONFIG::kNoId)
        return nullptr;
    if (!name.empty())
        return gui::findWindow(name);
    if (row.item <= 0)
        return nullptr;
    // The quest bag goes first; the ordinary bag is asked only when that has no cell for the item.
    gui::Window* cell = GetRoleItemManager()->GetItemCellAtQuestBag(row.item);
    return cell ? cell : GetRoleItemManager()->GetItemCellAtBag(row.item);
}

gui::Window* CNewRoleGuideManager::GetGuideClickWnd(int id, const std::wstring& name)
{
    return findTarget(rowOf(id), chosenName(name, rowOf(id).usebutton));
}

gui::Window* CNewRoleGuideManager::GetGuideHighLightWnd(int id, const std::wstring& name)
{
    return findTarget(rowOf(id), chosenName(name, rowOf(id).button));
}

// One lasting handler: the next guide may claim the window while the library is still calling it.
void CNewRoleGuideManager::awaitClick(gui::Window& window, Ending ending)
{
    // The note is emptied after a click but not removed, so its presence shows that the handler is
    // already attached. A second subscription would handle one click twice.
    if (!window.isUserStringDefined(kEndingNote))
        window.subscribeEvent(gui::EventGuideEnd, HandleGuideEnd);
    // A later claim replaces an earlier one, so a click ends only the latest.
    window.setUserString(kEndingNote, std::string(1, static_cast<char>(ending)));
    gui::of(window).SetGuideState(true);
}

bool CNewRoleGuideManager::HandleGuideEnd(const gui::EventArgs& args)
{
    gui::Window* window = static_cast<const gui::WindowEventArgs&>(args).window;
    const auto guides = GetInstance();
    const gui::String& note = window->getUserString(kEndingNote);
    if (!guides || note.empty())
        return true;
    const auto ending = static_cast<Ending>(note[0]);
    // Cleared before the switch, because ending a guide runs scripts that may claim this window
    // anew; clearing afterwards would wipe out that claim.
    window->setUserString(kEndingNote, "");
    switch (ending) {
    case Ending::modalGuide: guides->FinishGuide(); break;
    case Ending::particleGuide: guides->FinishGuide(window); break;
    case Ending::particle: ui::removeEffect(guides->GetGuidePaticleEffectByWnd(window)); break;
    }
    return true;
}
