#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// An antique of the collection: its picture, story, worth and stars.
class CCbgantiquetips : public CSingletonDialog<CCbgantiquetips> {
public:
    CCbgantiquetips() : CSingletonDialog("cbgantiquetips.layout") {}

    /// An item that the table lacks changes nothing.
    void SetAntiqueInf(int itemId, int grade);
    /// Of its top left corner; it stays on the screen.
    void SetPositon(float x, float y);

private:
    Child<> m_title{this, "ChatAntiqueTips/Title"};
    Child<gui::ItemCell> m_picture{this, "ChatAntiqueTips/Antique"};
    Child<gui::RichEditbox> m_story{this, "ChatAntiqueTips/Info"};
    Child<> m_worth{this, "ChatAntiqueTips/Value"};
    Child<gui::RichEditbox> m_stars{this, "ChatAntiqueTips/Level"};
    Child<> m_grade{this, "ChatAntiqueTips/Type"};
};
