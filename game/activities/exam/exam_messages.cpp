#include "app/frame/managers.h"
#include "base/log.h"
#include "game/activities/arena/arena_manager.h"
#include "game/activities/exam/exam_manager.h"
#include "game/activities/registration.h"
#include "game/handling.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "protocol/item.h"
#include "protocol/npc.h"

namespace {

enum ScoreKind { kLiterary = 1, kMartialMerit = 2, kMerit = 3, kAutumnDay = 5, kTeamMatch = 6, kActivityPoints = 7 };

void takeScore(CKeJuManager& exams, const kestal::gsp::item::SExchangeSuc& score)
{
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

} // namespace

void game::registerExams()
{
    using namespace kestal::gsp::npc;
    app::ManagerSlot& slot = app::managers().add<CKeJuManager>(app::Manager::keJu);
    slot.active = [] { return GetKeJuManager()->IsActive(); };
    slot.tick = [](int now, int delta) { GetKeJuManager()->Run(now, delta); };
    onMessages(
        [](CKeJuManager& exams, const SAttendKeju& message) {
            base::logVerbose("receive attendkeju");
            exams.ConfirmAttand(message.examtype);
        },
        takeScore);
    onMessagesInPeace([](CKeJuManager& exams, const SSendKejuStart& message) { exams.StartKeju(message); },
                      [](CKeJuManager& exams, const SSendKejuXS& message) { exams.AnswerXS(message); },
                      [](CKeJuManager& exams, const SSendKejuHS& message) { exams.AnswerHS(message); },
                      [](CKeJuManager& exams, const SSendKejuDS& message) { exams.AnswerDS(message); });
}
