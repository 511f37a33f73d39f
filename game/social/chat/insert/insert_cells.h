#pragma once

#include "gui/richtext/rich_editbox.h"
#include "ui/framework/child.h"

// The repeated parts of the insert panel.
namespace talk {

/// A small layout under a prefix. Its window goes with it.
class InsertCell : public ui::WindowOwner {
public:
    ~InsertCell() override { ui::destroyWindow(m_window.get()); }

    /// Null when the layout is faulty, which is logged.
    gui::Window* load(gui::Window& parent, const gui::String& layout, const gui::String& prefix, int id);

private:
    ui::WindowRef m_window;
};

struct HistoryCell : InsertCell {
    ui::Child<gui::RichEditbox> box{this, "InsertHistoryButton/Box"};
};

struct BagItemCell : InsertCell {
    ui::Child<> icon{this, "insetcell/item"};
    ui::Child<> light{this, "insetcell/light"};
};

/// A ready-made phrase. What the player makes of it is kept in a file.
class PhraseCell : public InsertCell {
public:
    void show(int index, const std::wstring& usualText);
    const std::wstring& text() const { return m_text; }
    void beginEditing();
    /// An empty text leaves the phrase as it was.
    void endEditing();

    ui::Button editButton{this, "insetchatcell/picbutton"};

private:
    void WordsNum();
    void fillEditor(const std::wstring& text);
    std::wstring key() const;

    ui::Child<> m_label{this, "insetchatcell/main"};
    ui::Child<gui::RichEditbox> m_editor{this, "insetchatcell/box", gui::Window::EventTextChanged,
                                         &PhraseCell::WordsNum};
    int m_index = 0;
    std::wstring m_text;
    ui::WindowRef m_formerInput;
};

} // namespace talk
