/*
 * Keeps the state of the welfare gifts and tells the scripts and the gift dialog about changes.
 * run() counts down to the online gift and reports each new second and the end. For level gifts,
 * setLeveUpData() stores which are untaken and checkLevels() combines that with the player's
 * level. setCountNumber() turns the resulting marks into the count and its glow, so it has to run
 * after them.
 */
#include "game/activities/welfare/welfare_manager.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "base/log.h"
#include "base/time_text.h"
#include "config/game.h"
#include "game/activities/welfare/online_gift_dialog.h"
#include "game/role/role.h"
#include "protocol/item.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kGiftReadyText = 2936;

void showInGiftDialog(const std::wstring& time, bool ready)
{
    if (COnLineWelfareDlg* dialog = COnLineWelfareDlg::GetSingleton())
        dialog->setTime(time, ready);
}

} // namespace

WelfareManager::WelfareManager()
{
    auto& table = kestal::gsp::game::GetClevellibaoTableInstance();
    std::vector<int> ids;
    table.getAllID(ids);
    // Stops at the shorter of the two, so table rows beyond the array are left out.
    for (size_t gift = 0; gift < std::min(ids.size(), m_giftLevels.size()); ++gift)
        m_giftLevels[gift] = table.getRecorder(ids[gift]).level;
}

void WelfareManager::setBeginTime(double seconds)
{
    m_wait.start(CountDown::millisecondsOf(seconds));
    setCountDownEnable(m_wait.isRunning());
}

void WelfareManager::setCountDownEnable(bool on)
{
    isCountDownEnable = on;
    // Forgetting the second makes the next run() write the time even if it hasn't changed, so a
    // dialog just opened gets its text.
    m_shownSecond = kNoSecond;
}

void WelfareManager::run(double seconds)
{
    if (!isCountDownEnable)
        return;
    m_wait.setRunning(true); // scripts turn it on through the variable too
    if (m_wait.advance(CountDown::millisecondsOf(seconds)) == CountDown::Step::ended) {
        setBeginTime(0);
        setEntranceTime(StringText(kGiftReadyText), true);
        showInGiftDialog({}, true);
    } else if (m_shownSecond != m_wait.wholeSeconds()) {
        // Scripts are called when the whole second changes, not on each tick.
        m_shownSecond = m_wait.wholeSeconds();
        const std::wstring time = StringCover::intToTimeHMS(m_shownSecond);
        setEntranceTime(time, false);
        showInGiftDialog(time, false);
    }
}

void WelfareManager::setEntranceTime(const std::wstring& text, bool ready)
{
    CallScriptFunction("OnlineGiftBtn.SetTime", text);
    CallScriptFunction("OnlineGiftBtn.SetIsReady", ready);
}

bool WelfareManager::isGetNowLevelWelfare(int takenBits, int gift)
{
    // The gift's number is its bit: with takenBits 6, gifts 1 and 2 are taken and gift 3 is not.
    // The range is tested first because shifting by 32 or more is undefined.
    return gift >= 0 && gift < 32 && !(static_cast<uint32_t>(takenBits) >> gift & 1);
}

void WelfareManager::setLeveUpData(int takenBits)
{
    // Gifts are numbered from 1, so index 0 reads bit 1 and bit 0 is unused.
    for (int index = 0; index < LevelGiftFlags::kGiftCount; ++index)
        m_levelGifts.isHaveUnGetWelfare.flags[index] = isGetNowLevelWelfare(takenBits, index + 1);
    checkLevels();
}

void WelfareManager::onLeveUpRefreshData()
{
    // Goes first, since the count is made from the mark that it sets.
    checkLevels();
    setCountNumber();
    refresh();
}

void WelfareManager::checkLevels()
{
    m_levelGifts.isEnable = false;
    for (int index = 0; index < LevelGiftFlags::kGiftCount; ++index) {
        // A level of 0 or less means no gift, whatever the player's level.
        const bool isReached = m_giftLevels[index] > 0 && mainRoleLevel() >= m_giftLevels[index];
        m_levelGifts.isLevelOK.flags[index] = isReached;
        m_levelGifts.isEnable |= isReached && m_levelGifts.isHaveUnGetWelfare[index];
    }
    m_glows[kLevelGiftGlow] = m_levelGifts.isEnable;
}

void WelfareManager::setCompensateData(bool available)
{
    m_compensation.isEnable = m_glows[kCompensationGlow] = available;
}

void WelfareManager::setVipRewardData(bool available, int value1, int value2, bool flag)
{
    // When nothing is available the old second value stays: after 5, a call with false and 9 keeps
    // 5. The first value and the flag are replaced either way.
    m_vipReward = {available, flag, value1, available ? value2 : m_vipReward.value2};
}

bool WelfareManager::getVipRewardData(int& value1, int& value2) const
{
    // Both values are written even when the result is false.
    value1 = m_vipReward.value1;
    value2 = m_vipReward.value2;
    return m_vipReward.available && m_vipReward.flag;
}

void WelfareManager::cleanData()
{
    // Clears the three marks alone; the glows and the count keep their values until they are set
    // again.
    m_levelGifts.isEnable = m_compensation.isEnable = m_vipReward.available = false;
}

void WelfareManager::setCount(int count)
{
    m_count = std::max(count, 0);
    m_glows[kAnyGiftGlow] = count > 0;
}

void WelfareManager::setCountNumber()
{
    // Each mark adds 0 or 1, so the count is 0 to 2. The VIP reward isn't part of it.
    setCount(m_levelGifts.isEnable + m_compensation.isEnable);
}

void WelfareManager::requireGift(int kind, int id)
{
    kestal::gsp::item::CReqPresent request;
    // Kind and id each travel as one signed byte, so they have to stay within -128 to 127.
    request.presenttype = static_cast<int8_t>(kind);
    request.presentid = static_cast<int8_t>(id);
    if (Send(request))
        base::logVerbose("continue, id:%d\n", id);
}

void WelfareManager::refresh()
{
    CallScriptFunction("WelfareBtn.Refresh");
    CallScriptFunction("WelfareDialog.Refresh");
    CallScriptFunction("LevelUpWalfareDlg.Refresh");
}
