/*
 * Runs one shared dialog for many questions. SetEvent stores what is asked and about whom, undoes
 * the purpose before with reset, and lets setUp apply the row that purposeOf gives. From then on
 * m_event decides how each change of the text is treated and which method OK calls. What setUp or
 * a purpose's own method changes must be put back by reset or set again by setUp, or it leaks into
 * the next question.
 */
#include "game/ui/input/input_dialog.h"

#include "game/panels/pet/pet_label.h"
#include "game/role/bag/money_colour.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/ui/input/purpose.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/framework/distance_timer.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/tips.h"

void CInPutDialog::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    // The state as the layout has it. reset goes back to these values after a purpose has moved or
    // limited something.
    m_loaded = {m_edit->getArea(),
                m_ok->getArea(),
                m_cancel->getArea(),
                m_edit->getMaxTextLength(),
                m_edit->getValidationString(),
                m_edit->GetNormalColourRect()};
    if (gui::Window* close = gui::findWindow("InPutDialog/closed"))
        subscribe(*close, CEGUI::PushButton::EventClicked, &CInPutDialog::OnClose);
}

void CInPutDialog::DestroyDialog()
{
    // Read before the base call, after which no member of the dialog is touched.
    const bool wasRenaming = m_event == eChangePetName;
    CSingletonDialog::DestroyDialog();
    if (CPetLabelDlg* tabs = CPetLabelDlg::GetSingleton(); wasRenaming && tabs && !tabs->IsVisible())
        tabs->SetVisible(true);
}

void CInPutDialog::SetEvent(EventType type, int64_t targetId, int param, const std::wstring&)
{
    // Words begun for one role mustn't go to the next.
    if (type == m_event && targetId == m_target && param == m_parameter)
        return;
    // The event is cleared before reset runs, because reset changes the text and so can call
    // OnEditNumChange. That then finds the row of eNoEvent, which has no traits, and does nothing.
    // A dialog without a purpose has nothing to undo.
    if (std::exchange(m_event, eNoEvent) != eNoEvent)
        reset();
    m_event = type;
    m_target = targetId;
    m_parameter = param;
    setUp(purposeOf(type));
}

void CInPutDialog::reset()
{
    // Ends the questions that belong to the old purpose, so that a late answer doesn't act on the
    // new target.
    m_purposeLife.endLife();
    CCheckDisTimer::getInstance().Cancel(this);
    SetFlag(CLOSE_BEFORE_BATTLE, false);
    SetFlag(CLOSE_BEFORE_MAP_CHANGE, false);
    gui::of(GetWindow()).setModal(false);
    ui::destroyWindow(m_extra.get());
    m_title->setText({});
    m_prompt->setText({});
    m_ok->setArea(m_loaded.okArea);
    m_cancel->setArea(m_loaded.cancelArea);

    m_edit->SetOnlyNumberMode(false);
    m_edit->setText({}); // before the mask goes
    m_edit->setArea(m_loaded.editArea);
    m_edit->setMaxTextLength(m_loaded.length);
    m_edit->setValidationString(m_loaded.validation);
    m_edit->SetNormalColourRect(m_loaded.colours);
}

void CInPutDialog::setUp(const Purpose& purpose)
{
    if (purpose.titleString)
        m_title->setText(gui::fromWide(StringText(purpose.titleString)));
    // The tip comes first, and the string steps in when there is no tip or its text is empty.
    if (const std::wstring tip = purpose.promptTip ? TipText(purpose.promptTip) : L""; !tip.empty())
        prompt(tip);
    else if (purpose.promptString)
        prompt(StringText(purpose.promptString));

    // These three are set for each purpose, on or off, which is why reset leaves them out. The
    // same goes for the enabled state of OK further down.
    m_edit->SetShieldSpace(purpose.has(Purpose::kNoSpaces));
    m_edit->setTextMasked(purpose.has(Purpose::kPassword));
    m_edit->SetSelectionLocked(purpose.has(Purpose::kPassword));
    if (purpose.has(Purpose::kUnsigned))
        m_edit->setValidationString(CGameUImanager::UnsignedIntegerValidator);
    // A fixed limit wins over the money in the pack. The pack is counted once, when the dialog is
    // set up.
    if (purpose.most > 0 || purpose.has(Purpose::kUpToPackMoney))
        m_edit->SetOnlyNumberMode(true, purpose.most > 0 ? purpose.most : packMoney());
    if (purpose.length)
        m_edit->setMaxTextLength(purpose.length);
    if (purpose.editArea)
        m_edit->setArea(areaIn(purpose.editArea));
    if (purpose.entryTip) {
        m_edit->setText(gui::fromWide(TipText(purpose.entryTip)));
        // With the whole text selected, the first key typed replaces the suggestion.
        m_edit->SelectAll();
        m_edit->setCaretIndex(m_edit->getText().size());
    }

    m_ok->setEnabled(!purpose.has(Purpose::kStartsDisabled));
    if (purpose.unitArea)
        addUnitLabel(purpose.unitArea, purpose.unitString);
    if (purpose.has(Purpose::kModal))
        gui::of(GetWindow()).setModal(true);
    // Runs last, so a purpose's own method can override what its row has set, such as the prompt
    // or the number limit.
    if (purpose.setUp)
        (this->*purpose.setUp)();
}

void CInPutDialog::addUnitLabel(const char* area, int text)
{
    gui::Window& label = ui::createWindow({"TaharezLook/StaticText"}, "InputDialog/unit");
    // Kept so that reset can destroy the label with its purpose.
    m_extra = &label;
    m_back->addChild(&label);
    label.setArea(areaIn(area));
    label.setText(gui::fromWide(StringText(text)));
    for (const char* property : {"FrameEnabled", "BackgroundEnabled"})
        if (label.isPropertyPresent(property))
            label.setProperty(property, "False");
}

void CInPutDialog::prompt(const std::wstring& text)
{
    m_prompt->setText(gui::fromWide(text));
}

int CInPutDialog::amount() const
{
    return gui::toInt(*m_edit);
}

void CInPutDialog::OnEditNumChange()
{
    const Purpose& purpose = purposeOf(m_event);
    const gui::String& text = m_edit->getText();
    if (purpose.has(Purpose::kPassword) && text.size() > 2)
        m_edit->SetTypingEnabled(true);
    if (!purpose.has(Purpose::kNeedsEntry))
        return;
    // OK follows the text: the first character enables it and deleting the last one disables it
    // again.
    m_ok->setEnabled(!text.empty());
    if (text.empty())
        return;
    // Read as 64 bits because eTakeOutMoney allows ten characters, and 9,999,999,999 doesn't fit
    // in an int.
    if (purpose.has(Purpose::kColoured))
        m_edit->SetNormalColourRect(GetMoneyColor(gui::stringToInt64(text)));
    // Zero is replaced by 1. If setting the text calls this method again, the amount is 1 and it
    // ends there.
    if (m_event == eAddTimeLock && amount() <= 0)
        m_edit->setText("1");
}

void CInPutDialog::HandleOkBtnClicked()
{
    // Rows that name no onOk leave it null, hence the test.
    if (const auto onOk = purposeOf(m_event).onOk)
        (this->*onOk)();
}

void CInPutDialog::HandleDefaultEvent()
{
    // Declining through Cancel also takes the role off the list of masters. The close button goes
    // straight to OnClose and leaves the list alone.
    if (m_event == eRequestAsPrentice)
        GetMainRoleDataManager()->RemoveCharacterFormMasterList(m_target);
    OnClose();
}
