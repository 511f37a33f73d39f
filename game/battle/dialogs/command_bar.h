#pragma once

#include "ui/framework/dialog.h"

/// The main character's commands. The battle manager shows it for each round, and closes it when one is given.
class CCharacterOperateDlg : public CSingletonDialog<CCharacterOperateDlg> {
public:
    CCharacterOperateDlg();
    void OnCreate() override;

    /// While a target is being chosen, only the way back shows.
    void op(bool targeting);
    void InitOperateBtnEnbale();
    void SetOperateDlgVisible(bool visible) { SetVisible(visible); }
    gui::Window* getCancelBtn() const { return &*m_cancel; }

private:
    void HandleSkillBtnClicked();
    void HandleNuQiBtnClicked();
    void HandleDefenceBtnClicked();
    void HandleBeckonBtnClicked();
    void HandleCatchBtnClicked();
    void HandleEscapeBtnClicked();
    void HandleConfirmEscape();
    void HandleCancelBtnClicked();

    Button m_skill{this, "CharacterOperateDlg/back/skill", &CCharacterOperateDlg::HandleSkillBtnClicked};
    Button m_rage{this, "CharacterOperateDlg/back/skill1", &CCharacterOperateDlg::HandleNuQiBtnClicked};
    Button m_defend{this, "CharacterOperateDlg/back/skill2", &CCharacterOperateDlg::HandleDefenceBtnClicked};
    Button m_summon{this, "CharacterOperateDlg/back/skill4", &CCharacterOperateDlg::HandleBeckonBtnClicked};
    /// Despite its name, it gives an attack.
    Button m_catch{this, "CharacterOperateDlg/back/skill5", &CCharacterOperateDlg::HandleCatchBtnClicked};
    Button m_escape{this, "CharacterOperateDlg/back/skill7", &CCharacterOperateDlg::HandleEscapeBtnClicked};
    /// Switches the automatic fight on, unless a target is being chosen.
    Button m_cancel{this, "CharacterOperateDlg/back/cancel", &CCharacterOperateDlg::HandleCancelBtnClicked};
    bool m_targeting = false;
};
