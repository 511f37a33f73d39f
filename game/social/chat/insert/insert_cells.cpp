/*
 * Loads the repeated cells of the insert panel, and lets the player rewrite a ready-made phrase in
 * place. A phrase runs from show, which reads the saved text, through beginEditing, which swaps
 * the label for an editor and takes the keyboard, to endEditing, which saves and hands the
 * keyboard back. m_text holds the accepted phrase throughout, and editing changes it only after a
 * successful write.
 */
#include "game/social/chat/insert/insert_cells.h"

#include "app/settings/ini_manager.h"
#include "game/social/chat/windows/chat_window.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace talk {
namespace {

constexpr char kPhraseFile[] = "InitExpression.ini";
constexpr wchar_t kPhraseSection[] = L"InitList";
constexpr size_t kLongestPhrase = 15;
constexpr wchar_t kNotSaved[] = L"The phrase can't be saved."; // the game's texts have none for this

} // namespace

gui::Window* InsertCell::load(gui::Window& parent, const gui::String& layout, const gui::String& prefix, int id)
{
    // The prefix keeps the window names of cells from the same layout apart. bindWindows gets the
    // same one to find the children, so these can be used only after a load that gave a window.
    gui::Window* window = gui::system().loadWindowLayout(layout, prefix);
    if (window) {
        m_window = window;
        window->setID(id);
        parent.addChild(window);
        bindWindows(layout, prefix);
    }
    return window;
}

std::wstring PhraseCell::key() const
{
    return std::to_wstring(m_index) + L"insetchatcell/main";
}

void PhraseCell::show(int index, const std::wstring& usualText)
{
    m_index = index;
    if (!CIniManager(kPhraseFile).GetValueByName(kPhraseSection, key(), m_text))
        m_text = usualText;
    m_label->setMousePassThroughEnabled(true);
    ui::setPlainText(*m_label, m_text);
    m_editor->setMaxTextLength(kLongestPhrase);
    m_editor->setWordWrapping(false);
    m_editor->SetBackGroundEnable(false);
    m_editor->hide();
    subscribe(*m_editor, gui::RichEditbox::EventEditboxFull, [] { ShowText(CChatOutputDialog::kLineTooLongText); });
}

void PhraseCell::fillEditor(const std::wstring& text)
{
    m_editor->Clear();
    m_editor->AppendText(gui::fromWide(text));
    m_editor->Refresh();
    m_editor->SetCaratEnd();
}

void PhraseCell::beginEditing()
{
    m_label->hide();
    m_editor->show();
    fillEditor(m_text);
    m_formerInput = gui::system().getDefaultKeyboardTarget();
    gui::system().setDefaultKeyboardTarget(&*m_editor);
    gui::system().SetKeyBordTagetWnd(&*m_editor);
}

void PhraseCell::WordsNum()
{
    // Eighteen characters are cut to the first 15. If the refill raises the text event again, 15
    // pass the test and the recursion ends.
    if (const std::wstring typed = gui::toWide(m_editor->GetPureText()); typed.size() > kLongestPhrase) {
        ShowText(CChatOutputDialog::kLineTooLongText);
        fillEditor(typed.substr(0, kLongestPhrase));
    }
}

void PhraseCell::endEditing()
{
    m_editor->hide(); // first, since the soft keyboard then gives it what was typed
    if (gui::toWide(m_editor->GetPureText()) != m_text)
        WordsNum(); // text that comes back from the keyboard's line raises no event
    if (std::wstring typed = gui::toWide(m_editor->GetPureText()); !typed.empty()) {
        // The file comes first: when the write fails, m_text and so the label keep the former
        // phrase.
        if (CIniManager(kPhraseFile).WriteValueByName(kPhraseSection, key(), typed))
            m_text = std::move(typed);
        else
            ShowMessage(kNotSaved);
    }
    ui::setPlainText(*m_label, m_text);
    m_label->show();
    gui::system().setDefaultKeyboardTarget(m_formerInput.get());
    gui::system().SetKeyBordTagetWnd(m_formerInput.get());
}

} // namespace talk
