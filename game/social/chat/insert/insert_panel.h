/*
 * Declares a panel with four tabs of things to insert, which keeps the cells of the current tab
 * and at most one phrase under edit.
 */
#pragma once

#include "game/social/chat/insert/insert_cells.h"
#include "gui/widgets/group_button.h"
#include "ui/framework/dialog.h"

/// What can be put into a chat line: emotions, links to items, earlier lines and phrases. Closing only hides it.
class CInsetdialogDlg : public CSingletonDialog<CInsetdialogDlg> {
public:
    CInsetdialogDlg() : CSingletonDialog("insetdialog.layout") { m_hideOnly = true; }
    void OnCreate() override;
    void OnClose() override;

private:
    // The values index both kBuilders and m_tabs, whose buttons are numbered from 1 in the layout:
    // kItemTab is 1 and belongs to GroupButton2.
    enum Tab { kEmotionTab, kItemTab, kHistoryTab, kPhraseTab, kTabCount };

    void showTab(int tab);
    void InitEmotion();
    void InitItemTab();
    void InitHistoryTab();
    void InitExpression();

    static void OnClickEmotion(int id);
    static void OnClickItem(int key, const gui::Window& cell);
    static void OnDoubleClickItem(int key);
    static void OnClickHistory(const gui::RichEditbox& entry);
    void OnExpression(const talk::PhraseCell& cell);
    void toggleEditing(talk::PhraseCell& cell);
    void SaveEditedString();

    Child<gui::RichEditbox> m_list{this, "insetdialog/main"};
    Child<> m_scrollingList{this, "insetdialog/main1"};
    Children<gui::GroupButton, kTabCount> m_tabs{this, "insetdialog/GroupButton", 1,
                                                 gui::GroupButton::EventSelectStateChanged, &CInsetdialogDlg::showTab};

    int m_tab = kEmotionTab;
    // At most one of the three deques is filled, as showTab clears them all before it builds.
    std::deque<talk::BagItemCell> m_items;
    std::deque<talk::HistoryCell> m_history;
    std::deque<talk::PhraseCell> m_phrases;
    // Null, or an element of m_phrases. It must be given up through SaveEditedString before that
    // deque is cleared.
    talk::PhraseCell* m_edited = nullptr;
};
