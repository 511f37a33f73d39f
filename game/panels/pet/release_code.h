#pragma once

#include "gui/widgets/editbox.h"
#include "ui/framework/dialog.h"

/// Has the player copy four digits before something that can't be undone: releasing a pet, or deleting a role.
class CFreePetWiteCodeDlg : public CSingletonDialog<CFreePetWiteCodeDlg> {
public:
    CFreePetWiteCodeDlg() : CSingletonDialog("FreePetCode.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE) {}
    void OnCreate() override;

    void SetFreePetKey(int petKey, const std::wstring& text);
    void SetDeleteRoleKey(int64_t roleId);

private:
    void HandleOKBtnClick();
    /// Then it says so, and takes the entry away.
    bool isWrong(int tip);
    void FreePet();
    void DeleteRole();
    void drawCode();

    Child<> m_title{this, "FreePet/title/name"};
    Child<> m_text{this, "FreePet/text"};
    Child<> m_shownCode{this, "FreePet/code"};
    Child<gui::Editbox> m_entry{this, "FreePet/codeedit", gui::Editbox::EventTextAccepted,
                                &CFreePetWiteCodeDlg::HandleOKBtnClick};
    Button m_ok{this, "FreePet/OK", &CFreePetWiteCodeDlg::HandleOKBtnClick};
    Button m_cancel{this, "FreePet/Cancel", &CFreePetWiteCodeDlg::OnClose};

    int m_code = 0;
    int m_petKey = 0;
    int64_t m_roleId = 0;
};

inline constexpr int kPetInUseTip = 131452;

/// Sends the request, unless the pet has left meanwhile. False, with that tip, for one that fights or walks along.
bool requestPetRelease(int key);
