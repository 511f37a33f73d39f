#pragma once

#include "game/npc/quests/quest_records.h"
#include "game/npc/talk/talk_panel.h"

/// Plays a quest's conversations a line at a touch and commits the quest, and shows single messages of NPCs. For most
/// lines it hides behind `CNewSceneNpcSpeakDlg`, which passes the touches on. Any of its functions may close it.
class CNpcTipsDialog : public CSingletonDialog<CNpcTipsDialog, NpcTalkPanel> {
public:
    CNpcTipsDialog() : CSingletonDialog("NpcTipsDialog") {}
    void OnClose() override;
    void DestroyDialog() override;

    /// The player has chosen a quest that is held from an NPC's menu.
    void ParseCommitScenarioQuest(int64_t npcKey, int quest, enumQuestServerIconState state);
    /// Begins the words that follow a finished quest. False when it has none.
    bool FinishScenarioQuestTalk(int quest);
    /// With `findsByKey` the speaker is the NPC in the scene, else that of the row.
    void AddTipsMessage(int64_t npcKey, const std::wstring& text, int npcBaseId, int messageId, bool findsByKey);
    void UpdateMenuChatAndServices(const std::vector<int>& services, const std::wstring& text);

    /// A touch that points at nothing.
    void HandleClickedServiceIMP() { HandleMouseClicked(nullptr); }
    /// Chooses a branch by its place from 0, or else a service.
    void HandleClickedService(int choice);
    bool IsQuestTalk() const { return m_talk != Talk::message; }

private:
    enum class Talk { message, beforeCommit, afterFinish, branches };

    void HandleMouseClicked(const gui::MouseEventArgs* click) override;

    void begin(Talk talk, int quest = 0);
    void SetNpcInfo();
    void AddSchoolQuestTips();
    // These answer whether they have shown something.
    bool BeginScenarioTalk();
    bool nextFinishingLine();
    bool nextLine(const std::vector<std::wstring>& lines, const std::vector<int>& speakers);
    bool offerBranches();
    void ToNpcSpeak(const std::wstring& line);
    void stepForward();

    void HandleCompleteScenarioQuest();
    void HandleNoCompleteScenarioQuest();

    int m_quest = 0;
    size_t m_line = 0;
    Talk m_talk = Talk::message;
};
