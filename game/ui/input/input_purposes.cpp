/*
 * Holds what is special about each purpose of the input dialog: a table with its texts, limits and
 * traits, and the methods that its rows point to. A setUp method runs when the dialog gets its
 * purpose, and adds limits, a watch on an NPC or a button. An onOk method runs on a press of OK,
 * checks the entry and, for most purposes that talk to the server, sends a request made from
 * m_target and the typed text. An entry that is refused usually leaves the dialog open for another
 * try.
 */
#include "app/frame/application.h"
#include "app/session/send.h"
#include "base/time_text.h"
#include "game/role/data/attributes.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "game/ui/input/purpose.h"
#include "game/ui/tooltips/tips_text.h"
#include "gui/text/strings.h"
#include "net/security/hashes.h"
#include "protocol/item.h"
#include "protocol/master.h"
#include "protocol/pet.h"
#include "protocol/pk.h"
#include "protocol/race.h"
#include "ui/boxes/ask.h"
#include "ui/framework/distance_timer.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kShopFlowers = 36038, kShopFlowersName = 300;
constexpr int kHowManyFlowersTip = 140412, kNoFlowersGivenTip = 140874, kTooFewFlowersTip = 140875;
constexpr int kAuctioneer = 10330;
constexpr int kNpcReach = 13;
constexpr TimeLeftStrings kWaitStrings{.underAnHour = 316, .days = 317, .hours = 318};

// `item` has two meanings: the key of one stack in the bag when `byItemId` is false, and the base
// id of a kind of item when it is true. The two callers must keep the pair in step.
void sendFlowers(int64_t roleId, int item, int count, bool byItemId)
{
    item::CGiveFlowersToFriend request;
    request.roleid = roleId;
    request.itemkey = item;
    request.num = count;
    request.byitemid = byItemId;
    Send(request);
}

// Takes seconds, unlike the clearing time of the item manager, which its caller divides by 1000
// first. The date is followed by the hour and a text for it.
std::wstring hourText(int64_t time)
{
    constexpr int kOClockText = 315;
    return StringCover::int64_tToDateTime(time) + L" " + std::to_wstring(StringCover::getTimeStruct(time).tm_hour) +
           StringText(kOClockText);
}

} // namespace

// The table is built on the first call and then shared, so a row can't depend on the target or the
// state of a dialog; that is left to the setUp methods. A type without a row gets that of
// eNoEvent, so at() always finds one.
const CInPutDialog::Purpose& CInPutDialog::purposeOf(EventType type)
{
    using enum Purpose::Trait;
    using Self = CInPutDialog;
    constexpr int kAmount = kNeedsEntry | kColoured;
    // Static because the rows keep a pointer to it for as long as the table lives.
    static constexpr char kPasswordArea[] = "{{0,67},{0.632593,6},{0.0,181},{0.632593,28}}";
    // clang-format off
    static const std::map<EventType, Purpose> purposes = {
        {eNoEvent, {}},
        {eTakeOutMoney, {.promptTip = 100043, .length = 10, .traits = kAmount | kStartsDisabled, .onOk = &Self::OnClose}},
        {eInvestMoney, {.promptTip = 100037, .length = 10, .traits = kAmount | kStartsDisabled | kUpToPackMoney}},
        {eChangeShopName, {.promptTip = 100044, .length = 7, .traits = kNoSpaces, .onOk = &Self::confirmShopName}},
        {eGiveFlower, {.length = 3, .traits = kModal, .setUp = &Self::offerFlowers, .onOk = &Self::giveFlowers}},
        {eGiveFlowerByDialog, {.length = 9, .traits = kModal, .setUp = &Self::offerShopFlowers,
                               .onOk = &Self::giveShopFlowers}},
        {eBuyRenQi, {.promptTip = 140400, .length = 9, .traits = kAmount | kUnsigned | kUpToPackMoney,
                     .setUp = &Self::watchNpc, .onOk = &Self::buyPopularity}},
        {eSetFBBidding, {.promptTip = 142610, .promptString = 301, .length = 9, .traits = kUnsigned,
                         .setUp = &Self::offerBid, .onOk = &Self::bid}},
        {eResetFBBidding, {.promptTip = 142611, .promptString = 302, .length = 9, .traits = kUnsigned,
                           .setUp = &Self::offerBid, .onOk = &Self::bid}},
        {eProtectPassword, {.titleString = 303, .promptString = 304, .length = 8, .traits = kPassword,
                            .editArea = kPasswordArea, .setUp = &Self::offerPasswordClearing,
                            .onOk = &Self::sendPassword}},
        {eChangePetName, {.promptTip = 141346, .traits = kNoSpaces | kModal, .onOk = &Self::renamePet}},
        {eChangeOperateMoney, {.promptTip = 141660, .length = 7, .most = 9'999'999,
                               .editArea = "{{0,56},{0.632593,6},{0.0,130},{0.632593,28}}",
                               .unitArea = "{{0.518110,0},{0.682609,0},{0.833071,0},{0.910869,0}}", .unitString = 308,
                               .onOk = &Self::setOperateMoney}},
        {eAddTimeLock, {.titleString = 309, .promptTip = 141908, .length = 3, .most = 15, .traits = kModal | kNeedsEntry,
                        .editArea = "{{0,20},{0.632593,6},{0.0,70},{0.632593,28}}",
                        .unitArea = "{{0,70},{0.682609,0},{0.953071,0},{0.910869,0}}", .unitString = 310}},
        {eChangePassword, {.titleString = 306, .promptString = 307, .length = 8, .traits = kPassword,
                           .editArea = kPasswordArea, .onOk = &Self::sendPassword}},
        {eRequestAsPrentice, {.titleString = 311, .promptTip = 141993, .entryTip = 142082, .length = 18,
                              .traits = kNoSpaces, .onOk = &Self::sendWords<master::CSendRequestWordToMaster>}},
        {eRequestAsMaster, {.titleString = 311, .promptTip = 141994, .entryTip = 141812, .length = 18,
                            .traits = kNoSpaces, .onOk = &Self::sendWords<master::CSendRequestWordToPrentice>}},
        {eFreshCard, {}},
        {eDonateFaction, {.promptTip = 143979, .length = 9, .traits = kUnsigned | kUpToPackMoney,
                          .setUp = &Self::watchFactionNpc, .onOk = &Self::donate}},
    };
    // clang-format on
    return purposes.at(purposes.contains(type) ? type : eNoEvent);
}

void CInPutDialog::watchNpc()
{
    // The watch is registered under this dialog, and reset cancels it by the same pointer. Without
    // that it would go on for the next purpose.
    CCheckDisTimer::getInstance().Schedule(m_target, eSceneNpc, this, kNpcReach);
}

void CInPutDialog::watchFactionNpc()
{
    watchNpc();
    // reset takes both flags back, as the other purposes don't set them.
    SetFlag(CLOSE_BEFORE_BATTLE, true);
    SetFlag(CLOSE_BEFORE_MAP_CHANGE, true);
}

void CInPutDialog::offerBid()
{
    // The bid may be opened for a target that isn't an NPC in the scene. Then the distance to the
    // auctioneer counts, found by its base id, and if that isn't there either nothing is watched.
    if (sceneNpc(m_target))
        watchNpc();
    else if (const CNpc* auctioneer = sceneNpcOfBase(kAuctioneer))
        CCheckDisTimer::getInstance().Schedule(auctioneer->GetID(), eSceneNpc, this, kNpcReach);
}

void CInPutDialog::offerFlowers()
{
    const CRoleItem* flowers = bagItem(m_parameter);
    if (!flowers) {
        // Forgets the missing flowers. As the stored parameter is now another, the same request
        // made again isn't taken for a repeat by SetEvent and looks in the bag once more.
        m_parameter = 0;
        return;
    }
    prompt(TipText(kHowManyFlowersTip, {{L"FlowerName", flowers->GetName()}}));
    // The limit is the size of this one stack: with 12 flowers in it, 12 is the most that can be
    // entered.
    m_edit->SetOnlyNumberMode(true, flowers->GetNum());
}

void CInPutDialog::giveFlowers()
{
    // Looked up again, since the bag may have changed while the dialog was open. A pointer kept
    // from offerFlowers could be stale by now.
    const CRoleItem* flowers = bagItem(m_parameter);
    if (!flowers)
        return;
    // Zero, which is what an amount of nothing comes to, gives a tip and keeps the dialog open.
    if (amount() == 0)
        return ShowTip(kNoFlowersGivenTip, {{L"FlowerName", flowers->GetName()}});
    sendFlowers(m_target, flowers->GetKey(), amount(), false);
    OnClose();
}

void CInPutDialog::offerShopFlowers()
{
    prompt(TipText(kHowManyFlowersTip, {{L"FlowerName", StringText(kShopFlowersName)}}));
    m_edit->SetOnlyNumberMode(true, bagItemCount(kShopFlowers));
}

void CInPutDialog::giveShopFlowers()
{
    // Counted again on OK, because the limit from offerShopFlowers may be out of date. With 3
    // left, an entry of 5 stops here; with none left, an entry of 0 passes and gets the other tip
    // below.
    if (bagItemCount(kShopFlowers) < amount())
        return ShowTip(kTooFewFlowersTip);
    if (amount() == 0)
        return ShowTip(kNoFlowersGivenTip, {{L"FlowerName", StringText(kShopFlowersName)}});
    sendFlowers(m_target, kShopFlowers, amount(), true);
    OnClose();
}

void CInPutDialog::confirmShopName()
{
    constexpr int kReallyRenameTip = 100045, kCannotPayTip = 100046, kFee = 20'000;
    if (const std::wstring question = TipText(kReallyRenameTip); !question.empty())
        Ask(&m_purposeLife, eConfirmStoreName, question, callback([this] {
            if (packMoney() < kFee)
                ShowTip(kCannotPayTip);
            OnClose();
        }));
}

void CInPutDialog::buyPopularity()
{
    constexpr int kLeast = 20'000, kTooLittleText = 1781;
    // 19,999 is refused and the dialog stays open for a better entry, whereas 20,000 is sent.
    if (amount() < kLeast)
        return ShowText(kTooLittleText);
    pk::CBuyRenqi request;
    request.num = amount();
    request.id = m_target;
    Send(request);
    OnClose();
}

void CInPutDialog::bid()
{
    constexpr int kLeast = 400'000, kTooLowTip = 143110;
    race::CCompetitiveBidding request;
    request.num = amount();
    request.id = m_target;
    // A bid of 399,999 is answered in the chat under the auctioneer's id and isn't sent. Unlike in
    // buyPopularity, the dialog closes in both cases.
    if (request.num < kLeast)
        ChatTip(kTooLowTip, {}, kAuctioneer);
    else
        Send(request);
    OnClose();
}

void CInPutDialog::renamePet()
{
    pet::CModPetName request;
    // For this purpose the target is a pet's key, which the request holds in 32 bits. A key of 0
    // or less names no pet, and nothing is sent for it.
    request.petkey = static_cast<int32_t>(m_target);
    request.petname = gui::toWide(m_edit->getText());
    if (request.petkey > 0)
        Send(request);
    OnClose();
}

void CInPutDialog::setOperateMoney()
{
    constexpr int kLeast = 1500, kTooLittleTip = 141657;
    if (amount() < kLeast)
        return ShowTip(kTooLittleTip);
    OnClose();
}

// Serves both requests about masters and apprentices, which share the fields roleid and
// requestword. The definition can stay in this source file because the rows in purposeOf, which
// name the two request types, are here as well.
template <class Request>
void CInPutDialog::sendWords()
{
    Request request;
    request.roleid = m_target;
    request.requestword = gui::toWide(m_edit->getText());
    Send(request);
    OnClose();
}

void CInPutDialog::donate()
{
    constexpr int kLeast = 10'000, kTooLittleTip = 143982, kNoMoneyTip = 100052;
    if (amount() < kLeast)
        return ChatTip(kTooLittleTip);
    if (packMoney() < amount())
        return ChatTip(kNoMoneyTip);
    OnClose();
}

void CInPutDialog::sendPassword()
{
    constexpr int kNoPasswordTip = 142084;
    const std::string password = gui::toUtf8(m_edit->getText());
    if (password.empty())
        return ShowTip(kNoPasswordTip);
    // The digest is taken over the UTF-8 bytes, and it is the digest that is sent, not the text.
    // Another encoding would give another digest for the same password once it has characters
    // outside ASCII.
    const GNET::Octets digest = GNET::MD5Hash::Digest(GNET::Octets(password.data(), password.size()));
    // A target means that the password is for that one object, whose id goes along. With 0 another
    // request is used, which carries the digest alone.
    if (m_target != 0) {
        item::security::CEnterProtectDeport request;
        request.digest = digest;
        request.targetid = m_target;
        Send(request);
    } else {
        sendWith(&item::security::CEnterProtectFunction::digest, digest);
    }
    OnClose();
}

// Puts a third button between OK and Cancel. m_extra makes reset destroy it, and reset also moves
// the other two back to where the layout had them.
void CInPutDialog::offerPasswordClearing()
{
    constexpr int kClearCaption = 305;
    gui::Window& button = ui::createWindow({"TaharezLook/Button"}, "InputDialog/otherbtn");
    m_extra = &button;
    GetWindow()->addChild(&button);
    // All three areas are 70 wide, 22 high and in the same row. In a window 300 wide this button
    // reaches from 0.05 * 300 + 95 = 110 to 180, which fits between OK, ending at 99, and Cancel,
    // starting at 187.7.
    button.setArea(areaIn("{{0.05,95},{0.632593,22.3066},{0.05,165},{0.632593,44.3066}}"));
    button.setFont(m_ok->getFont());
    button.setText(gui::fromWide(StringText(kClearCaption)));
    subscribe(button, CEGUI::PushButton::EventClicked, &CInPutDialog::HandleForceClearPassword);
    m_ok->setArea(areaIn("{{0,29},{0.632593,22.3066},{0,99},{0.632593,44.3066}}"));
    m_cancel->setArea(areaIn("{{0,187.708},{0.632593,22.3066},{0,257.708},{0.632593,44.3066}}"));
}

void CInPutDialog::HandleForceClearPassword()
{
    constexpr int kReallyClearTip = 142956, kWaitTip = 143104, kMinutesText = 314;
    // While at least a minute of the safety time is left, the player is only told how long to
    // wait, and no question is asked.
    if (const int minutes = GetRoleItemManager()->GetLeftSafetyTime(); minutes >= 1)
        return ShowTip(kWaitTip, {std::to_wstring(minutes) + StringText(kMinutesText)});
    // The question belongs to m_purposeLife, which reset ends, so it can't be answered for a later
    // purpose.
    Ask(&m_purposeLife, eConfirmTakeTianZun, TipText(kReallyClearTip),
        callback(&CInPutDialog::HandleConfirmClearPassword));
}

// Depends on whether a clearing is already under way, which forceClearTime tells: 0 or less means
// none. Then one is requested, provided that the role has at least 100 of the attribute PHFORCE.
// If one is pending, the player is shown its times and asked whether to call it off.
void CInPutDialog::HandleConfirmClearPassword()
{
    constexpr int kAskForClearing = 1, kCancelClearing = 2;
    constexpr int kLeastVigour = 100, kTooTiredTip = 142960, kPendingTip = 142957;
    constexpr int64_t kClearingSeconds = 15 * 24 * 3600;

    const int64_t due = GetRoleItemManager()->forceClearTime;
    if (due <= 0 && mainRoleAttribute(AttrType::PHFORCE) >= kLeastVigour) {
        requestClearing(kAskForClearing);
    } else if (due <= 0) {
        ShowTip(kTooTiredTip);
        OnClose();
    } else if (const int64_t left = due - GetServerTime(); left > 0) {
        Ask(&m_purposeLife, eConfirmTakeTianZun,
            TipText(kPendingTip,
                    {hourText(due / 1000 - kClearingSeconds), daysAndHours(left / 3'600'000, kWaitStrings)}),
            callback([this] { requestClearing(kCancelClearing); }));
    }
}

// Used both to ask for the clearing and to cancel it; the action is 1 or 2, so the cast to 8 bits
// loses nothing.
void CInPutDialog::requestClearing(int action)
{
    sendWith(&item::security::CClearProtectPassword::action, static_cast<int8_t>(action));
    OnClose();
}
