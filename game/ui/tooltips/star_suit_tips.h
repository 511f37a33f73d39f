#pragma once

#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"

/// Tells which suit the stars of the worn equipment make. It has a place of its own.
class CStarSuitTipsDlg : public CSingletonDialog<CStarSuitTipsDlg> {
public:
    CStarSuitTipsDlg();
    void OnCreate() override;
    /// `type` as `CRoleItemManager::GetSuitStarTypeByEquipStarMap` answers it; `count` pieces have the next one's
    /// stars.
    void ShowStarSuitTips(int type, int count, float x, float y);

private:
    Child<gui::RichEditbox> m_box{this, "StarSuitTips"};
};
