#pragma once

#include "base/maybe.h"
#include "gui/widgets/editbox.h"
#include "ui/framework/dialog.h"

/// Asks for one line: an amount, a name, a password. Its purpose decides the texts, the limits and what OK does.
///
///     GetInPutDialoig()->SetEvent(CInPutDialog::eChangePetName, petKey);
class CInPutDialog : public CSingletonDialog<CInPutDialog> {
public:
    enum EventType {
        eNoEvent,
        eTakeOutMoney,
        eInvestMoney,
        eChangeShopName,
        eGiveFlower, ///< the parameter is the flowers' key in the bag
        eGiveFlowerByDialog,
        eBuyRenQi,
        eSetFBBidding,
        eResetFBBidding,
        eProtectPassword,
        eChangePetName,
        eChangeOperateMoney,
        eAddTimeLock,
        eChangePassword,
        eRequestAsPrentice,
        eRequestAsMaster,
        eFreshCard,
        eDonateFaction,
    };

    CInPutDialog() : CSingletonDialog("InPutDialog.layout") {}
    void OnCreate() override;
    void DestroyDialog() override;

    /// Nothing stays of another purpose, nor of another target, so that no words go to the wrong player. The target is
    /// an NPC, a role or a pet.
    void SetEvent(EventType type, int64_t targetId = 0, int param = 0, const std::wstring& text = {});
    EventType GetEvent() const { return m_event; }

private:
    struct Purpose;
    static const Purpose& purposeOf(EventType type);

    // input_dialog.cpp
    void reset();
    void setUp(const Purpose& purpose);
    void addUnitLabel(const char* area, int text);
    void HandleOkBtnClicked();
    void HandleDefaultEvent();
    void OnEditNumChange();
    int amount() const;
    void prompt(const std::wstring& text);

    // What single purposes add to their row, and do on OK: input_purposes.cpp.
    void offerFlowers();
    void offerShopFlowers();
    void offerBid();
    void offerPasswordClearing();
    void watchNpc();
    void watchFactionNpc();
    void confirmShopName();
    void giveFlowers();
    void giveShopFlowers();
    void buyPopularity();
    void bid();
    void sendPassword();
    void renamePet();
    void setOperateMoney();
    template <class Request>
    void sendWords();
    void donate();
    void HandleForceClearPassword();
    void HandleConfirmClearPassword();
    void requestClearing(int action);

    Child<> m_title{this, "InPutDialog/Title"};
    Child<> m_prompt{this, "InPutDialog/text"};
    Child<> m_back{this, "InPutDialog/back"};
    Child<gui::Editbox> m_edit{this, "InPutDialog/edit", gui::Editbox::EventTextChanged,
                               &CInPutDialog::OnEditNumChange};
    Button m_ok{this, "InPutDialog/OK", &CInPutDialog::HandleOkBtnClicked};
    Button m_cancel{this, "InPutDialog/Cancle", &CInPutDialog::HandleDefaultEvent};
    ui::WindowRef m_extra; ///< a purpose's own button or label

    EventType m_event = eNoEvent;
    int64_t m_target = 0;
    int m_parameter = 0;
    base::Life m_purposeLife; ///< owns the purpose's questions

    struct AsLoaded {
        CEGUI::URect editArea, okArea, cancelArea;
        size_t length = 0;
        gui::String validation;
        gui::ColourRect colours;
    } m_loaded;
};

inline base::Maybe<CInPutDialog> GetInPutDialoig()
{
    return CInPutDialog::GetSingletonDialog();
}
