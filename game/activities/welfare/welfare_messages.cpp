/*
 * Takes the welfare messages, stores what they say in the WelfareManager and then has the scripts
 * read it again. Gifts that are offered and gifts that were taken go through the same noteGift,
 * which picks the setter by the gift's type. The count is renewed after the setters, since it is
 * made from what they have stored. Registration also drives the manager's countdown from the GUI
 * tick.
 */
#include "app/frame/managers.h"
#include "app/script/calls.h"
#include "base/log.h"
#include "game/activities/registration.h"
#include "game/activities/welfare/welfare_manager.h"
#include "game/handling.h"
#include "protocol/item.h"

namespace {

namespace item = kestal::gsp::item;

enum GiftKind { kLevelGifts = 2, kCompensation = 3, kVipReward = 4 };

/// Of a gift that has come, or one that was taken.
void noteGift(WelfareManager& welfare, const auto& gift, bool available)
{
    // Any other type changes nothing. The level gifts need no `available`: value1 holds the bits
    // of those already taken, so one call serves both messages.
    switch (gift.presenttype) {
    case kLevelGifts: return welfare.setLeveUpData(gift.value1);
    case kCompensation: return welfare.setCompensateData(available);
    case kVipReward: return welfare.setVipRewardData(available, gift.value1, gift.value2, true);
    }
}

void offerGifts(WelfareManager& welfare, const item::SNotifyPackage& message)
{
    base::logVerbose("In %s ", "Process");
    for (const item::Present& gift : message.presents) {
        if (gift.presenttype == kVipReward)
            base::logVerbose("VIP  INFO : %d %d \n", gift.value1, gift.value2);
        noteGift(welfare, gift, true);
    }
    // An empty package leaves the count as it was, but the scripts are still told to refresh.
    if (!message.presents.empty())
        welfare.setCountNumber();
    WelfareManager::refresh();
}

void noteTakenGift(WelfareManager& welfare, const item::STakePackage& message)
{
    base::logVerbose("Im in here %s \n", "Process");
    noteGift(welfare, message, false);
    welfare.setCountNumber();
    WelfareManager::refresh();
}

} // namespace

void game::registerWelfare()
{
    // The tick counts in milliseconds and run() in seconds, so a delta of 50 is passed on as 0.05.
    app::managers().add<WelfareManager>(app::Manager::welfare).guiTick = [](int, int delta) {
        GetWelfareManager()->run(delta / 1000.0);
    };
    onMessages(offerGifts, noteTakenGift);
    ProtocolHandlers::instance().on<item::SOpenOnlineGift>([](const auto& gift) {
        CallScriptFunction("OnlineGiftBtn.Process", gift.field1, static_cast<int32_t>(gift.field2), 0, 0);
    });
}
