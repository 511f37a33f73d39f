/*
 * Runs three-question exams in three stages, driven by messages and by ticks. admit picks the
 * stage, beginExam lays out the first question, judge marks an answer, and passExamTime later
 * turns the page or ends the exam when its time is up. A Candidate per player holds the progress:
 * stage 0 means no exam, question number 0 means admitted but not begun, and in both cases answers
 * and ticks have no effect.
 */
#include "protocol/npc.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kExamMenu = 9100, kSchooling = 9104;
constexpr int kCounty = 1, kCapital = 2, kPalace = 3;
constexpr int kQuestions = 3, kRightOption = 1;
constexpr int kExamTime = 180'000;
/// The next question comes no sooner, or the second tap of an eager finger would answer it unread.
constexpr int kMarkingTime = 600;
constexpr int kExperienceForAnswer = 120, kScoreForAnswer = 15;
constexpr int kSchooledLevel = 30;

struct Candidate {
    int stage = 0; ///< 0 outside an exam
    npc::KeJuBean sheet;
    int usedTime = 0;
    int markingLeft = 0; ///< until an answer is judged
    /// By stage: the right answers, and the seconds they took, below 0 so that the best is the greatest.
    std::map<int, std::pair<int, int>> records;
};

void sendSheet(const Player& player, bool isOver)
{
    Candidate& candidate = player.state<Candidate>();
    npc::KeJuBean& sheet = candidate.sheet;
    sheet.questionid = sheet.questionnum;
    sheet.lefttime = kExamTime - candidate.usedTime;
    sheet.totalscore = scoreOf(player, kLiteraryScore);
    auto& record = candidate.records[candidate.stage];
    // Pairs compare by right answers first, then by time: 3 right in 50 s is {3, -50}, which beats
    // {3, -70} and {2, -10}.
    if (isOver)
        record = std::max(record, {sheet.rightnum, -candidate.usedTime / 1000});

    // Generic because each stage has a message type of its own.
    const auto send = [&](auto message) {
        message.kejuinfo = sheet;
        message.isend = isOver;
        player.send(message);
    };
    if (candidate.stage == kCounty) {
        npc::SSendKejuXS message;
        message.bestright = record.first;
        send(message);
    } else if (candidate.stage == kCapital) {
        npc::SSendKejuHS message;
        message.paperscores[1] = sheet.rightnum;
        message.resulttext = sheet.rightnum == kQuestions ? L"The palace awaits you." : L"Study, and come again.";
        send(message);
    } else {
        npc::SSendKejuDS message;
        message.bestright = record.first;
        message.besttime = -record.second;
        message.usedtime = candidate.usedTime;
        send(message);
    }
    if (isOver)
        candidate.stage = 0;
}

void beginExam(const Player& player)
{
    Candidate& candidate = player.state<Candidate>();
    if (candidate.stage == 0)
        return;
    candidate.sheet = {};
    candidate.sheet.questionnum = 1;
    // Stands for no answer judged yet; judge makes it 0 or 1.
    candidate.sheet.result = -1;
    candidate.usedTime = candidate.markingLeft = 0;
    sendSheet(player, false);
}

void admit(const Player& player, int stage)
{
    Candidate& candidate = player.state<Candidate>();
    candidate.stage = stage;
    // Clears the question number too, so the clock stands still until the player applies and
    // beginExam sets it to 1. The county exam doesn't wait for that.
    candidate.sheet = {};
    if (stage == kCounty)
        return beginExam(player);
    npc::SSendKejuStart start;
    start.lefttime = kExamTime;
    start.examtype = static_cast<int8_t>(stage);
    start.bestright = candidate.records[stage].first;
    start.besttime = -candidate.records[stage].second;
    player.send(start);
}

void judge(Player& player, const npc::CSendKejuAnswer& answer)
{
    Candidate& candidate = player.state<Candidate>();
    npc::KeJuBean& sheet = candidate.sheet;
    // An answer that comes during marking is dropped, so one question can't score twice.
    if (candidate.stage == 0 || sheet.questionnum == 0 || candidate.markingLeft > 0)
        return;
    candidate.markingLeft = kMarkingTime;
    sheet.result = answer.answer == kRightOption;
    if (sheet.result) {
        ++sheet.rightnum;
        sheet.exp += kExperienceForAnswer;
        sheet.wencai += kScoreForAnswer;
        scoreOf(player, kLiteraryScore) += kScoreForAnswer;
        giveExperience(player, kExperienceForAnswer);
    }
}

void turnPage(const Player& player)
{
    npc::KeJuBean& sheet = player.state<Candidate>().sheet;
    const bool isOver = sheet.questionnum == kQuestions;
    // Stays at 3 after the last question. The sheet sent next still carries the result of the
    // question just answered.
    sheet.questionnum += !isOver;
    sendSheet(player, isOver);
}

void passExamTime(Player& player, int milliseconds)
{
    Candidate& candidate = player.state<Candidate>();
    if (candidate.stage == 0 || candidate.sheet.questionnum == 0)
        return;
    if (candidate.markingLeft > 0) {
        // Marking time isn't charged to the exam. At 250 ms a tick, 600 goes to 350, 100 and -150,
        // and the third tick turns the page.
        if ((candidate.markingLeft -= milliseconds) <= 0)
            turnPage(player);
        return;
    }
    if ((candidate.usedTime += milliseconds) < kExamTime)
        return;
    // Time ran out on an unanswered question, so the result of the one before must not be sent
    // with it.
    candidate.sheet.result = -1;
    sendSheet(player, true);
}

} // namespace

void teachExams(GameServer& server)
{
    addService(server, kHerald, kExamMenu);
    for (const int stage : {kCounty, kCapital}) {
        // Services 9101 and 9102 only invite; admission waits for CConfirmKeju. The palace, 9103,
        // admits at once.
        server.onService[kExamMenu + stage] = [stage](Player& player, int64_t) {
            npc::SAttendKeju invitation;
            invitation.examtype = stage;
            player.send(invitation);
        };
    }
    server.onService[kExamMenu + kPalace] = [](Player& player, int64_t) { admit(player, kPalace); };
    server.onService[kSchooling] = [](Player& player, int64_t) {
        // Experience is given only when raising fails, and then raising is tried again, until
        // level 30 is reached.
        while (attributeOf(player, AttrType::LEVEL) < kSchooledLevel)
            if (!raiseLevel(player))
                giveExperience(player, 5'000);
    };

    server.on<npc::CConfirmKeju>([](Player& player, const npc::CConfirmKeju& answer) {
        if (answer.giveup)
            player.state<Candidate>().stage = 0;
        else
            admit(player, std::clamp(answer.examtype, kCounty, kPalace));
    });
    server.on<npc::CApplyKeju>([](Player& player, const npc::CApplyKeju&) { beginExam(player); });
    server.on<npc::CSendKejuAnswer>(judge);
    server.onTick.push_back(passExamTime);
}

} // namespace sample
