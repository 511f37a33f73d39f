/*
 * A single-instance help window whose two page buttons both go through OnChangPage, while its
 * texts are set once at creation.
 */
#pragma once

#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"

/// Two pages of help about pets.
class CPetGuideDlg : public CSingletonDialog<CPetGuideDlg> {
public:
    CPetGuideDlg() : CSingletonDialog("PetGuide.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE | CENTRED) {}
    void OnCreate() override;

private:
    // Takes 1 for the first page; another number shows the second.
    void OnChangPage(int page);

    Child<> m_preface{this, "PetGuide/Back/Text"};
    Children<gui::Window, 2> m_pages{this, "PetGuide/Back/Page", 1};
    // OnCreate gives these the tips from 142810 to 142816 in this order, so moving an entry or
    // inserting one changes which text the later ones get.
    Children<gui::RichEditbox, 7> m_sections{this,
                                             {"PetGuide/Back/Page1/PetExchange/Text", "PetGuide/Back/Page1/Maze/Text",
                                              "PetGuide/Back/Page1/StarChange/Text",
                                              "PetGuide/Back/Page2/PetExchange/Text", "PetGuide/Back/Page2/Maze/Text",
                                              "PetGuide/Back/Page2/StarChange/Text", "PetGuide/Back/Page2/Star/Text"}};
    Button m_previous{this, "PetGuide/Back/UpPage", [this] { OnChangPage(1); }};
    Button m_next{this, "PetGuide/Back/DownPage", [this] { OnChangPage(2); }};
    Button m_close{this, "PetGuide/Back/Close", &CPetGuideDlg::OnClose};
};
