"""Which texts of the tables and scripts each window shows, for check_texts.py.

"item.CItemAttr.destribe" is a column, which may be followed by ids. Braces hold what the client puts in front: the id of
a string, or {name}, which is somebody's. "rest" are the rows that nothing above names.
"""

TIP, TIP_WIDTH = "a floating tip", 320
BUBBLE, BUBBLE_WIDTH = "a speech bubble", 200

ITEMS = ["item.CItemAttr.destribe", "{154}item.CItemAttr.effectdes", "{154}item.CFoodAndDrugEffect.effectdescribe",
         "{154}item.CPetItemEffect.effectdes", "{154}item.CGroceryEffect.effectdes",
         "{154}item.CTaskRelative.effectdes", "{160}item.CGemEffect.inlaypos", "{161}item.CGemEffect.inlayeffect"]
SKILLS = ["skill.CSkillitem.skilldescribe"]
AIMS = ["task.CMainMissionInfo.TaskInfoTraceListA", "task.CAcceptableTask.aim",
        "specialquest.CSpecialQuestConfig.tracdiscribe"]

SHOWN = [
    # Items
    (["ItemTips", "NpcSellItem/sellDialog/shuoming/main", "SellItem/intro/info"], ITEMS),
    (["Greenchannel/Describe"], ["item.CItemAttr.destribe"]),
    (["ItemTips/name", "NpcSellItem/sellDialog/shuoming/name", "NpcSellItem/backimage/Item1/name",
      "SellItem/intro/name", "Greenchannel/name", "itemcommoncell/back/name", "equipchangecard/name",
      "UseToRemindcard/name", "ItemBack/Name", "NpcTipsDialog/back/taskinfo/name1"], ["item.CItemAttr.name"]),
    (["ChatAntiqueTips/Info"], ["item.CItemAttr.destribe 36201..36203"]),
    # Skills and pets
    (["skilltipsdialog/richeditbox", "SkillStudyDlg/AcupointTips", "SkillTips"], SKILLS),
    (["skilltipsdialog/richeditbox", "PetSkillTips"], ["skill.CPetSkillConfig.skilldescribe"]),
    (["skilltipsdialog/name"], ["skill.CSkillitem.skillname", "skill.CPetSkillConfig.skillname"]),
    (["AcupointTips"], ["role.AcupointInfo.describe", "role.AcupointInfo.details"]),
    (["PetGuide/Back/Page1/Maze/Text"], ["message.CMessageTip.msg 142810..142816"]),
    (["FreePet/text"], ["message.CMessageTip.msg 143638"]),
    # NPCs and quests
    (["NpcDialog/name"], ["npc.CNPCConfig.name"]),
    (["NpcDialog/RichEditBox"], ["npc.CNpcServerConfig.servicedescribe", "npc.CNpcChat.chat", "task.CTiku.question"]),
    (["NpcDialog/RichEditBox1"], ["npc.CNpcServerConfig.severStr"]),
    (["npcsceneaniback/BottomPanel/content"], ["task.CMainMissionInfo.ScenarioInfoNpcConversationList",
                                               "task.CMainMissionInfo.ScenarioInfoFinishConversationList"]),
    (["npcspecialdialog/RichEditBox"], ["message.CMessageTip.msg 144812"]),
    (["TaskTracingDialog/entry1/name"], ["task.CMainMissionInfo.MissionName", "task.CAcceptableTask.name",
                                         "specialquest.CSpecialQuestConfig.questname"]),
    (["TaskTracingDialog/entry1/aim", "TaskDialog/ctaskinfo"], AIMS),
    (["TaskDialog/ctaskinfo"], ["task.CAcceptableTask.discribe"]),
    (["guidedlg/text"], ["task.CArrowEffect.text"]),
    # Activities
    (["CBGDialog/top1/main"], ["message.CMessageTip.msg 144769..144774"]),
    (["PvpiService/right/text"], ["message.CMessageTip.msg 149301"]),
    (["PvpiService/name"], ["message.CStringRes.msg 3052"]),
    (["quackdirecternew/infoback/info"], ["npc.CXiakexinxi.shengping"]),
    (["partnermini/main"], ["message.CMessageTip.msg 144852", "message.CStringRes.msg 2703"]),
    (["partnerinfodlg/info1"], ["message.CMessageTip.msg 144853", "message.CStringRes.msg 2703"]),
    (["partnerinfodlg/info2"], ["fuben.CEnChouLuNewConfig.describe"]),
    (["Examine1/main/question"], ["game.KeJuTest.name", "game.KeJu2Test.name", "game.KeJu3Test.name"]),
    # The other places where a numbered text can show
    (["ChatOutput/ChatOutputBox"], ["message.CMessageTip.msg 169002..169020"]),
    # What the input dialog asks
    (["InPutDialog/text"], ["message.CMessageTip.msg 100037 100043 100044 140400 140412 141346 141660 141908 141993 "
                            "141994 142610 142611 143979", "message.CStringRes.msg 301 302 304 307"]),
    # What somebody says in the open, and all that may float up or be asked
    ([BUBBLE], ["battle.CBattleAIConfig.talkinfo", "npc.CNpcWord.content", "npc.CSenceAnimation.content",
                "pet.PetGossip.scenechat", "message.CMessageTip.msg 190501..190503"]),
    ([TIP], ["{1263}{name}message.CStringRes.msg 1264", "{1272}message.CStringRes.msg 1268..1271",
             "{name}message.CStringRes.msg 1268..1271"]),
    (["MessageBox/text"], ["{925}{name}message.CStringRes.msg 926", "{973}{name}message.CStringRes.msg 974"]),
    ([TIP, "MessageBox/text"], ["message.CMessageTip.msg rest", "message.CStringRes.msg rest"]),
]

# Tips and strings whose $parameters$ are short, mostly figures. The others' may be names.
FIGURES = {2963, 141630, 142324, 142325, 142535, 143662, 143731, 144350, 144767, 144842,
           144849, 144852, 144855, 144978}

# The same for the texts that scripts hand over.
SCRIPTED = [
    (TIP, r'AddMessageTip\("(.*?)"\)'),
    ("NpcDialog/RichEditBox", r'(?:return|\[\d+\] =) "(.*?)"'),
    ("QuackDirecter/Info/TrackInfo", r"ShowTaskIntro\('(.*?)'\)"),
]
