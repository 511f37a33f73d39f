/*
 * Holds back a request that can't be undone until a drawn number has been typed in again. The
 * opener gives a pet key or a role id, and the entry is checked against the code before the
 * matching request goes out. The pet's request can also be made without the dialog, through the
 * free function at the top, which does its own checks.
 */
#include "game/panels/pet/release_code.h"

#include "app/session/send.h"
#include "base/random.h"
#include "game/panels/pet/kit/pet_fields.h"
#include "game/panels/pet/kit/refusals.h"
#include "game/role/role.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/common.h"
#include "protocol/pet.h"
#include "ui/tips/tips.h"

namespace {

// A code is 1000 plus the draw, so it has four digits, and 1000 + 8999 = 9999 keeps it within the
// largest entry.
constexpr int kLeastCode = 1000, kCodeCount = 8999, kLargestEntry = 9999;
constexpr int kDeleteRoleTitle = 1741, kNoEntryText = 1742;
constexpr int kWrongPetCodeTip = 142259, kWrongRoleCodeTip = 142572;

} // namespace

bool requestPetRelease(int key)
{
    if (refuses({{isPetInUse(key), kPetInUseTip}}))
        return false;
    // A pet that is gone needs no request but still gives true, so that the dialog closes.
    if (carriedPet(key))
        Send(kestal::gsp::pet::CFreePet(key));
    return true;
}

void CFreePetWiteCodeDlg::OnCreate()
{
    m_entry->SetOnlyNumberMode(true, kLargestEntry);
    drawCode();
    gui::of(GetWindow()).setModal(true);
}

void CFreePetWiteCodeDlg::drawCode()
{
    m_code = kLeastCode + base::randomBelow(kCodeCount);
    showNumber(*m_shownCode, m_code);
}

void CFreePetWiteCodeDlg::SetFreePetKey(int petKey, const std::wstring& text)
{
    m_petKey = petKey;
    m_text->setText(gui::fromWide(text));
}

void CFreePetWiteCodeDlg::SetDeleteRoleKey(int64_t roleId)
{
    m_roleId = roleId;
    m_title->setText(gui::fromWide(StringText(kDeleteRoleTitle)));
}

void CFreePetWiteCodeDlg::HandleOKBtnClick()
{
    // The pet key wins over the role id when both are set.
    if (m_entry->getText().empty())
        ShowText(kNoEntryText);
    else if (m_petKey > 0)
        FreePet();
    else if (m_roleId > 0)
        DeleteRole();
}

bool CFreePetWiteCodeDlg::isWrong(int tip)
{
    if (gui::toInt(*m_entry) == m_code)
        return false;
    ShowTip(tip);
    m_entry->setText({}); // or the next one would stand behind it
    return true;
}

void CFreePetWiteCodeDlg::FreePet()
{
    if (!isWrong(kWrongPetCodeTip) && requestPetRelease(m_petKey))
        OnClose();
}

void CFreePetWiteCodeDlg::DeleteRole()
{
    // A wrong entry brings a new code here, while a pet's code stays the same for the next try.
    if (isWrong(kWrongRoleCodeTip))
        drawCode();
    else
        sendWith(&kestal::gsp::CDeleteRole::roleid, m_roleId);
}
