#pragma once

#include "game/npc/talk/speaker.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "ui/effects/ui_effects.h"
#include "ui/framework/dialog.h"

/// What an NPC's menu and its talk dialog have in common: a portrait and a name, a box of words, and under it either a
/// box of links or a panel of rewards. The base of a dialog whose layout is `<root>.layout`:
///
///     class CNpcDialog : public CSingletonDialog<CNpcDialog, NpcTalkPanel>
class NpcTalkPanel : public CDialog {
public:
    /// `root` is what the names of the windows begin with.
    explicit NpcTalkPanel(const std::string& root);
    void OnCreate() override;

    // Each replaces the words; from then on no menu counts as shown.
    void RefreshNpcTalk(const std::wstring& plainText);
    /// Mark-up if it has a "<T".
    void FormatNpcTalk(const std::wstring& text);
    /// Shows the rewards that a tag `<R id="7"/>` in the text names, in place of the links. Without one the links are
    /// back, and the answer is false.
    bool DisplayScenarioRewards(const std::wstring& text);

protected:
    /// A click on either box or on the rewards; null for their button.
    virtual void HandleMouseClicked(const gui::MouseEventArgs* click) = 0;

    /// The component under a click; in the box of links also the link of that line. Null when there is none.
    static gui::RichEditboxComponent* componentUnder(const gui::MouseEventArgs* click);

    /// Finds the NPC by `m_npcKey`, else by `m_npcBaseId`, and takes its base id. Null when it is not in the scene.
    class CNpc* findNpc();
    /// The dialog closes when the player walks away from that NPC, and no longer for any earlier one.
    void stayNear(int64_t npcKey);
    void showSpeaker(Speaker speaker);
    /// The text, or for an empty one some chit-chat of the NPC's.
    void showTalkOrChitChat(const std::wstring& text);

    /// Takes the links and the rewards away.
    void clearOffers();
    // To fill the box of links: `m_links->Clear()`, any number of these, then `showLinks`.
    /// A line of its own, behind a picture of "MainControl" if one is named. `value` becomes the link's data id.
    gui::RichEditboxLinkTextComponent& addLink(const std::wstring& text, int value, const char* picture = nullptr);
    /// False for a service without a row.
    bool addServiceLink(int service);
    void showLinks();
    void showMenuEffect(bool shown);

    int64_t m_npcKey = 0;
    int m_npcBaseId = 0;
    bool m_showsMenu = false;
    Speaker m_speaker;

    Child<gui::RichEditbox> m_words;
    Child<gui::RichEditbox> m_links;

private:
    static constexpr int kRewardCells = 3;

    void onClick(const gui::MouseEventArgs& click) { HandleMouseClicked(&click); }
    void showRewards(int rewardId);

    Child<> m_head;
    Child<> m_name;
    Child<> m_effectAnchor;
    Child<> m_rewards;
    Button m_takeRewards;
    Children<gui::ItemCell, kRewardCells> m_rewardCells;
    Children<gui::Window, kRewardCells> m_rewardNames;
    ui::EffectRef m_menuEffect;
};
