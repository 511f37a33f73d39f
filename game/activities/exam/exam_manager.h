#pragma once

#include "base/events.h"
#include "base/singleton.h"
#include "game/activities/count_down.h"

#include <array>
#include <string>
#include <vector>

class ExamDialog;
namespace kestal::gsp::npc {
struct KeJuBean;
struct SSendKejuDS;
struct SSendKejuHS;
struct SSendKejuStart;
struct SSendKejuXS;
} // namespace kestal::gsp::npc

namespace exam {

enum Stage { kCounty = 1, kCapital, kPalace };
/// While it is `ready` or `answering` the player cannot walk, and nobody else's request comes up.
enum class State { idle, ready, answering, finished };

inline constexpr int kMostOptions = 4;
inline constexpr int kPapers = 4;

struct Option {
    int number; ///< its place in the table's row, from 1
    std::wstring text;
};

/// All that the dialogs show.
struct Sheet {
    std::wstring question;
    std::vector<Option> options; ///< in the order shown
    int questionNumber = 0;
    int rightAnswers = 0;
    int scoreGained = 0;
    int experienceGained = 0;
    int totalScore = 0;
    int recordScore = 0;

    // In the capital.
    int paper = 0;
    std::array<int, kPapers> paperScores{};
    std::wstring verdict;

    // In the palace.
    int recordTime = 0;
    int usedSeconds = 0;
    int questionSeconds = 0;
};

/// "01:02:05", "02:05" or "59".
std::wstring timeText(int seconds);

} // namespace exam

/// The player's side of the three exams: the server asks and judges, this keeps the figures and the clocks.
class CKeJuManager : public CSingleton<CKeJuManager> {
public:
    // Neither attending nor applying is sent for a player who is in a team, or too young.
    enum Choice { kAttend, kGiveUp };
    void SendConfirm(int stage, Choice choice);
    void ApplyKeju(int first, int second);
    /// Only the first answer to a question is sent.
    void SendAnswer(int option, int stage);

    void ConfirmAttand(int stage);
    void StartKeju(const kestal::gsp::npc::SSendKejuStart& message);
    void AnswerXS(const kestal::gsp::npc::SSendKejuXS& message);
    void AnswerHS(const kestal::gsp::npc::SSendKejuHS& message);
    void AnswerDS(const kestal::gsp::npc::SSendKejuDS& message);
    /// Whether there is time left, for `Run` to count down.
    bool IsActive() const { return m_timeLeft.isRunning(); }
    void Run(int now, int delta);

    exam::State GetState() const { return m_state; }
    int GetStage() const { return m_stage; }
    /// The exam goes on at the server, and its next question opens the dialog again.
    void OnDialogClosed() { m_state = exam::State::idle; }

    // The literary score that the role owns.
    int getTotalWenCai() const { return m_ownedScore; }
    void RequestWenCai();
    void OnWencaiChange(int score);
    void openStore();
    CBroadcastEvent EventWencaiChange;

private:
    ExamDialog& beginQuestion(exam::Stage stage, const kestal::gsp::npc::KeJuBean& record);
    void takeGains(const kestal::gsp::npc::KeJuBean& record);
    void ask(ExamDialog& dialog, const kestal::gsp::npc::KeJuBean& record);
    void finish(ExamDialog& dialog);
    void runPalaceClocks(ExamDialog& dialog, int delta);

    exam::State m_state = exam::State::idle;
    int m_stage = 0;
    exam::Sheet m_sheet;
    bool m_isAnswered = false;
    CountDown m_timeLeft;
    CountDown m_questionTime;
    int64_t m_usedTime = 0;
    int m_ownedScore = 0;
};

inline base::Maybe<CKeJuManager> GetKeJuManager()
{
    return CKeJuManager::GetInstance();
}

/// An exam holds the player. False outside the world.
bool isInExam();
