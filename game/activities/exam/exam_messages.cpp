/*
 * Routes the exam's network messages to `CKeJuManager` and registers that manager for ticking. The
 * attendance message is handed over at once, whereas the four that start an exam or bring a
 * question go through `openInPeace`, which corrects their remaining time when they are finally
 * delivered. Score replies also arrive here, and `takeScore` hands each to whoever deals with that
 * kind of score.
 */
#include "app/frame/managers.h"
#include "base/clock.h"
#include "base/log.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/exam/exam_manager.h"
#include "game/activities/registration.h"
#include "game/handling.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/data/role_data.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "protocol/item.h"
#include "protocol/npc.h"

namespace {

using namespace kestal::gsp::npc;

// A flag outside this list, such as 4, matches no branch in `takeScore` and changes no score.
enum ScoreKind { kLiterary = 1, kMartialMerit = 2, kMerit = 3, kAutumnDay = 5, kTeamMatch = 6, kActivityPoints = 7 };

void takeScore(CKeJuManager& exams, const kestal::gsp::item::SExchangeSuc& score)
{
    // Done before the flag is looked at, so a reply of any kind settles the pending purchase.
    GetMainRoleDataManager()->purchase.answered();
    // May be null. The last three kinds of score are then dropped; the first three do not depend
    // on the shop.
    CNpcSellItemDlg* shop = CNpcSellItemDlg::GetSingleton();
    if (score.flag == kLiterary)
        exams.OnWencaiChange(score.number);
    else if (score.flag == kMartialMerit)
        GetPKManager()->OnWuxunChange(score.number);
    else if (score.flag == kMerit)
        GetMainCharacter()->OnGongdeChange(score.number);
    else if (score.flag == kAutumnDay && shop)
        shop->OnAutunmDayScoreChange(score.number);
    else if (score.flag == kTeamMatch && shop)
        shop->OnZhanDuiSaiScoreChange(score.number);
    else if (score.flag == kActivityPoints && shop)
        shop->OnHuoYueDuShangChengScoreChange(score.number);
}

// The start message holds its time directly, the questions inside `kejuinfo`. Being no template,
// this overload wins for `SSendKejuStart`.
int64_t& timeLeftIn(SSendKejuStart& message)
{
    return message.lefttime;
}

int64_t& timeLeftIn(auto& question)
{
    return question.kejuinfo.lefttime;
}

/// They open a dialog after a battle that has begun meanwhile, during which the exam's time runs on.
template <class Message>
void openInPeace(void (CKeJuManager::*take)(const Message&))
{
    ProtocolHandlers::instance().on<Message>([take](const Message& message) {
        // `late` is a copy because `message` is only a reference and the call may come after the
        // handler has returned; `mutable` lets the copy be altered. With 60000 ms left on arrival
        // and a delay of 20000 ms, the manager is given 40000.
        return game::inPeace([take, late = message, since = base::nowMs()]() mutable {
            timeLeftIn(late) -= base::nowMs() - since;
            if (const auto exams = GetKeJuManager())
                ((*exams).*take)(late);
        });
    });
}

} // namespace

void game::registerExams()
{
    app::ManagerSlot& slot = app::managers().add<CKeJuManager>(app::Manager::keJu);
    slot.active = [] { return GetKeJuManager()->IsActive(); };
    slot.tick = [](int now, int delta) { GetKeJuManager()->Run(now, delta); };
    onMessages(
        [](CKeJuManager& exams, const SAttendKeju& message) {
            base::logVerbose("receive attendkeju");
            exams.ConfirmAttand(message.examtype);
        },
        takeScore);
    openInPeace(&CKeJuManager::StartKeju);
    openInPeace(&CKeJuManager::AnswerXS);
    openInPeace(&CKeJuManager::AnswerHS);
    openInPeace(&CKeJuManager::AnswerDS);
}
