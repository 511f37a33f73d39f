#pragma once

#include "game/npc/talk/talk_panel.h"

enum enumNpcTalkMenu : int { eNpcTalkMainMenu, eNpcTalkChild1Menu, eNpcTalkChild2Menu, eNpcTalkChild3Menu };
enum enumNpcQuestionMode : int { eNormal, eQuize };

/// What an NPC says and offers at a visit: its quests, and its services with their sub-menus. It also puts the
/// questions of a quiz, and tells what the wheel of fortune has brought.
///
/// Most that it does ends by closing it.
class CNpcDialog : public CSingletonDialog<CNpcDialog, NpcTalkPanel> {
public:
    using Services = std::vector<int>;

    // The menu: npc_dialog.cpp.
    CNpcDialog() : CSingletonDialog("NpcDialog") { m_showsMenu = true; }
    void OnCreate() override;

    void ParseVistNpc(int64_t npcKey, Services services, std::vector<int> quests, int chatId = 0);
    /// False when the NPC is not in the scene.
    bool SetNpcInfo();
    /// Shows the menu, and keeps it as that of the present level. Without a talk the NPC chats.
    void UpdateMenuChatAndServices(const Services& services, const std::wstring& talk);
    void SaveMenu1ServiceList(const Services& services, const std::wstring& talk) { m_menus[0] = {services, talk}; }
    void SaveMenu2ServiceList(const Services& services, const std::wstring& talk) { m_menus[1] = {services, talk}; }
    void SaveMenu3ServiceList(const Services& services, const std::wstring& talk) { m_menus[2] = {services, talk}; }
    void AddTaskServices();
    void RefreshNpcTalkEX(const std::wstring& plainText) { RefreshNpcTalk(plainText); }
    /// The services that go back to a menu, or leave. False for any other.
    bool HandleCommonService(int service);

    // Running a service: service_table.cpp.
    /// Natively, else in a script, else on the server.
    void DispatchHandler(int service);
    void CommonSendNpcService(int service);

    // Quiz and wheel: quiz.cpp.
    /// `result` judges the answer before: 1 right, -1 wrong. The question -1 ends the quiz.
    void ParseServerSendQuestion(int result, int question, int echo1, int64_t npcKey, int echo2);
    void ParseZhuanPanReward(int64_t npcKey, const std::vector<std::wstring>& parameters, int tipId);

private:
    struct Menu {
        Services services;
        std::wstring talk;
    };

    void turnTo(int64_t npcKey);
    void runAtOnce(int service);
    void HandleMouseClicked(const gui::MouseEventArgs* click) override;
    void chooseQuest(int quest);
    void chooseService(int service);

    void answer(int number);
    void endQuiz();
    void HandleWindowUpdate();

    enumNpcTalkMenu m_level = eNpcTalkMainMenu;
    /// By level; nothing leads back to the deepest.
    std::array<Menu, eNpcTalkChild3Menu> m_menus;
    std::vector<int> m_quests;

    enumNpcQuestionMode m_mode = eNormal;
    int m_question = 0;
    /// The server wants them back with every answer.
    int m_echo1 = 0, m_echo2 = 0;
};
