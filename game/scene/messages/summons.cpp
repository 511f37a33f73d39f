// The server calls the player to some event.

#include "app/session/send.h"
#include "config/map.h"
#include "game/handling.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/registration.h"
#include "game/social/chat/chat.h"
#include "game/social/team/team.h"
#include "protocol/npc.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/tips.h"

namespace {

using kestal::gsp::npc::SGeneralSummonCommand;

constexpr int kAcceptText = 2035;
constexpr int kRefuseText = 2036;
constexpr int kLeaveTeamFirstTip = 144948;
constexpr int kCostlySummons = 4;
// Ids from here on are looked up among the tips and lower ones among the strings: 140665 is a tip,
// 969 a string.
constexpr int kFirstTipId = 100'000;

// The defaults serve a summons whose type has no row in the table: a normal box with the usual
// life.
struct SummonBox {
    int summonType = 0;
    eMessageType box = eMessageNormal;
    int lifeMs = stMessageBoxInfo::kUsualLife;
    int title = 0;
    /// A string, or a tip.
    int text = 0;
    /// With this the text goes on: the map's name, then this string.
    int textAfterMap = 0;
};

// Searched by the first column. Types 3 and 8 share a kind of box, so an open box of one also
// keeps out the other.
constexpr SummonBox kSummonBoxes[] = {
    {1, eMessageDragonBoat, 600'000, 968, 969},
    {2, eMessageFaction, 300'000, 970, 971},
    {3, eMessageFactionBattle, 300'000, 972, 973, 974},
    {8, eMessageFactionBattle, 300'000, 972, 973, 974},
    {kCostlySummons, eMessageActivity, 300'000, 975, 976},
    {5, eMessageActivity, 300'000, 977, 140665},
    {10, eMessageActivity, 300'000, 2587, 144293},
    {11, eMessageFeedFamilyBoss, 500'000, 2641, 2642},
    {12, eMessageFeedFactionBoss, 500'000, 2643, 2644},
};

std::wstring textOf(const SummonBox& box, int map)
{
    const std::wstring text = box.text >= kFirstTipId ? TipText(box.text) : StringText(box.text);
    if (box.textAfterMap == 0)
        return text;
    // For type 3 this gives string 973, the map's name and string 974 in a row.
    return text + kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(map).mapName +
           StringText(box.textAfterMap);
}

void answerSummons(int64_t summonType, int64_t id, bool agree)
{
    kestal::gsp::npc::CGeneralSummonCommand answer;
    answer.summontype = static_cast<int>(summonType);
    answer.id2 = id;
    answer.agree = agree;
    Send(answer);
}

// Answers with the type and id that OfferSummons stored in the box. They are read before the box
// closes, since they belong to the box that is shown.
void answerShownSummons(bool agree)
{
    CMessageManager& boxes = *GetMessageManager();
    answerSummons(boxes.GetUserID(), boxes.GetUserID2(), agree);
    boxes.CloseCurrentShowMessageBox();
}

bool canPayForSummons()
{
    // At level 50 this asks for 7000. Up to level 15 the sum is zero or less, so an empty purse
    // will do.
    return packMoney() >= int64_t{200} * mainRoleLevel() - 3000;
}

} // namespace

void CGameScene::OfferSummons(const Summons& summons)
{
    const auto row = std::ranges::find(kSummonBoxes, summons.type, &SummonBox::summonType);
    const SummonBox box = row != std::end(kSummonBoxes) ? *row : SummonBox();
    CMessageManager& boxes = *GetMessageManager();
    // Boxes of the normal and activity kinds may pile up; of each other kind one at a time is
    // enough.
    const bool onlyOne = box.box != eMessageNormal && box.box != eMessageActivity;
    // A summons dropped here gets no answer, neither yes nor no.
    if ((onlyOne && boxes.HaveMessageBox(box.box)) || (summons.type == kCostlySummons && !canPayForSummons()))
        return;

    boxes.CloseCurrentShowMessageBox();
    boxes.AddMessageBox(StringText(box.title), textOf(box, summons.map), HandleConfirmSummon, HandleRefuseSummon,
                        box.box, box.lifeMs, summons.type, summons.id, {}, StringText(kAcceptText),
                        StringText(kRefuseText));
}

// Agrees only when nothing stands in the way. A team member in the normal state gets a tip and the
// box is hidden, in a leap there is only a chat tip and the box stays; in both cases nothing is
// sent.
bool CGameScene::HandleConfirmSummon(const gui::EventArgs&)
{
    if (const stTeamMember* member = ownTeamMember(); member && member->IsNormal()) {
        ShowTip(kLeaveTeamFirstTip);
        GetMessageManager()->HideCurrentMessageBox();
    } else if (GetMainCharacter()->IsJump()) {
        ChatTip(CMainCharacter::kLeapingTip);
    } else {
        answerShownSummons(true);
    }
    return true;
}

bool CGameScene::HandleRefuseSummon(const gui::EventArgs& args)
{
    // The handler also runs without a click, when the box closes by itself. The type then comes
    // from the auto-close id rather than from the shown box, and the id sent is 0.
    if (ui::isRealClick(args))
        answerShownSummons(false);
    else
        answerSummons(GetMessageManager()->GetAutoCloseMessageUserID(), 0, false);
    return true;
}

void game::handleSummons()
{
    onMessagesInPeace([](CGameScene& scene, const SGeneralSummonCommand& message) {
        scene.OfferSummons({message.summontype, message.id2, message.mapid});
    });
}
