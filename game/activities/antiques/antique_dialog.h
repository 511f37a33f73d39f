/*
 * Ties the windows of the layout to the handlers that answer them, and keeps what must last
 * between a dig's request, its answer and the frames in which the cards turn. The two private
 * notifications keep the number of tools in step with the bag, and the server's messages come in
 * through AddDigAntiqueResult and RefreshRecentAntiqueCell.
 */
#pragma once

#include "game/activities/antiques/map_card.h"
#include "game/role/notify.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/scrolling/scrollable_pane.h"
#include "ui/framework/dialog.h"

#include <optional>

/// Digging for antiques: five cards that name maps, the log of the finds, and a strip of the ten latest antiques.
/// Only scripts open it.
class CAntiqueDlg : public CSingletonDialog<CAntiqueDlg>, private CItemNumChangeNotify, private CItemDelNotify {
public:
    CAntiqueDlg() : CSingletonDialog("cbgdialog.layout", CLOSE_BEFORE_BATTLE) {}
    void OnCreate() override;
    void DestroyDialog() override;

    /// `item` is an amount for the plain rewards. An antique flies to the strip's cell `place`, or to its last.
    void AddDigAntiqueResult(int kind, int grade, int item, int place);
    static bool isAntiqueKind(int kind);
    void RefreshRecentAntiqueCell();

private:
    // m_cards spells out one initialiser for each card, so a change here needs that list changed
    // too.
    static constexpr int kCardCount = 5;
    static constexpr int kRecentCount = 10;
    static constexpr int kQuickDigs = 5;

    void HandleDiscoverAntiqueBtnClicked() { dig(1); }
    void HandleQuicklyAntiqueBtnClicked() { dig(kQuickDigs); }
    void HandleClipMapCell(int card);
    void HandleClickBaoChanCell();
    void HandleClickAntiqueCell(int place);
    // Without a card the finds land on face-up cards picked at random.
    void dig(int times, std::optional<int> card = {});

    static std::vector<int> RandomMapID();
    void RefreshAllMapName();
    void UpdateMapCell(const CEGUI::UpdateEventArgs& frame);
    void EnbaleBeginAntiqueButton(bool enabled);
    int GetNormalStateMapCellIdx() const;
    void AddAntiqueResultToBox(int kind, int item, const std::wstring& mapName);
    void FlyAntique(int card, int item, int place);
    void OnAntiqueFlyToTarget(int card);

    void RefrehBaoChanNum();
    void OnItemNumChangeNotify(const ItemIDParameter& item) override;
    void OnItemDelNotify(const ItemIDParameter& item) override { OnItemNumChangeNotify(item); }

    Button m_digOne{this, "CBGDialog/go", &CAntiqueDlg::HandleDiscoverAntiqueBtnClicked};
    Button m_digFive{this, "CBGDialog/quick", &CAntiqueDlg::HandleQuicklyAntiqueBtnClicked};
    Child<> m_buy{this, "CBGDialog/buy", gui::Window::EventMouseClick, &CAntiqueDlg::HandleClickBaoChanCell};
    Child<> m_toolPicture{this, "CBGDialog/buy/pic"};
    Child<> m_toolCount{this, "CBGDialog/text/num"};
    Child<gui::RichEditbox> m_log{this, "CBGDialog/top1/main"};
    Child<gui::ScrollablePane> m_strip{this, "CBGDialog/top3/main"};
    Children<gui::ItemCell, kRecentCount> m_recent{this, "CBGDialog/top3/main/item", 0, gui::Window::EventMouseClick,
                                                   &CAntiqueDlg::HandleClickAntiqueCell};
    Children<gui::ItemCell, kCardCount> m_flyers{this, "CBGDialog/get", 1, gui::String(gui::EventFlyToTargetPosition),
                                                 &CAntiqueDlg::OnAntiqueFlyToTarget};
    // The index counts from 0, and stMapCell adds 1 for the window names, so card 0 has the
    // windows numbered 1.
    std::array<stMapCell, kCardCount> m_cards{{{this, 0}, {this, 1}, {this, 2}, {this, 3}, {this, 4}}};

    /// Not when the table has too few maps.
    bool m_hasCards = false;
    // Set by the last dig that was sent, and empty when a button sent it. It stays after the
    // answer, so dig must overwrite it each time.
    std::optional<int> m_chosenCard;
    // As of the last UpdateMapCell. It starts true so that opening the dialog doesn't count as
    // cards coming to rest, which would draw the names again.
    bool m_isIdle = true;
};
