/*
 * Implements the timed and the touch-driven steps of a cut-scene. A step begins with `Start`, is
 * fed milliseconds through `Update`, and is over once `End` has set its finished flag; the timed
 * ones reach `End` from the base class's `Update`. Overrides call the base version first and then
 * pass their effect on to the manager or the speech dialog. `End` also zeroes the elapsed time, so
 * progress means nothing after it.
 */
#include "game/scene/movie/steps.h"

#include "game/npc/talk/speech_dialogs.h"
#include "game/scene/movie/movie_manager.h"
#include "game/scene/objects/surroundings.h"

#include <cmath>

namespace {

constexpr int kBarsMoveMs = 1500;
constexpr int kReturnMs = 500;
// What the bars leave free above and below the middle, as a share of the screen's height.
constexpr float kWithoutBars = 0.5f;
// Twice 0.35 leaves 70% of the height free, with a bar of 15% at the top and at the bottom.
constexpr float kBetweenBars = 0.35f;
constexpr int kPlayersHead = 0;

} // namespace

void CMovieSecion::Start()
{
    m_finished = false;
    m_elapsed = 0;
}

void CMovieSecion::End()
{
    m_finished = true;
    m_elapsed = 0;
}

void CMovieSecion::Update(int delta)
{
    // The finished flag is tested first, so further updates neither add time nor call `End` again.
    if (!m_finished && (m_elapsed += delta) >= m_total)
        End();
}

void CActionSection::Start()
{
    CMovieSecion::Start();
    // Runs after the base has started the step, so the step already counts as running during its
    // action.
    m_action();
}

CReTurnSection::CReTurnSection() : CActionSection([] { GetSceneMovieManager()->ReturnToScene(); }, kReturnMs) {}

CStartSetion::CStartSetion() : CMovieSecion(kBarsMoveMs) {}

void CStartSetion::Start()
{
    CMovieSecion::Start();
    CSceneMovieManager::OnStartSectionStart();
}

void CStartSetion::Update(int delta)
{
    CMovieSecion::Update(delta);
    // Halfway, at 750 ms, the opening is 0.425. In the update that ends the step, `End` has set
    // the final value and progress is back at 0, so drawing from it would open the bars fully
    // again.
    if (!IsFinished())
        GetSceneMovieManager()->SetPercent(std::lerp(kWithoutBars, kBetweenBars, progress()));
}

void CStartSetion::End()
{
    CMovieSecion::End();
    // Set outright, because the last update seldom lands exactly on the full time.
    GetSceneMovieManager()->SetPercent(kBetweenBars);
    GetSceneMovieManager()->ShowBreakMovieBtn(true);
}

CEndSetion::CEndSetion() : CMovieSecion(kBarsMoveMs) {}

void CEndSetion::Start()
{
    CMovieSecion::Start();
    // Raised for as long as the bars move out, and lowered again in `End`.
    GetSceneMovieManager()->setEnding(true);
    GetSceneMovieManager()->ExitMovieCloseWindow();
}

void CEndSetion::Update(int delta)
{
    CMovieSecion::Update(delta);
    if (!IsFinished())
        GetSceneMovieManager()->SetPercent(std::lerp(kBetweenBars, kWithoutBars, progress()));
}

void CEndSetion::End()
{
    CMovieSecion::End();
    GetSceneMovieManager()->SetPercent(0);
    GetSceneMovieManager()->setEnding(false);
}

CMoveCamSection::CMoveCamSection(Lorivane::CPOINT cell, int milliseconds)
    : CMovieSecion(milliseconds), m_to(movie::pixelOf(cell))
{
}

void CMoveCamSection::Start()
{
    CMovieSecion::Start();
    // Read at the start and not on construction, since earlier steps may have moved the view.
    const Lorivane::CRECT view = surroundings::viewport();
    m_from = {(view.left + view.right) / 2, (view.top + view.bottom) / 2};
}

void CMoveCamSection::Update(int delta)
{
    CMovieSecion::Update(delta);
    // Once finished, progress would be 0 and throw the view back to where it began. A glide
    // without time therefore jumps to its goal in the first update.
    const float share = IsFinished() ? 1 : progress();
    const auto between = [share](float from, float to) { return static_cast<int>(std::lerp(from, to, share)); };
    GetSceneMovieManager()->lookAt({between(m_from.x, m_to.x), between(m_from.y, m_to.y)}, false);
}

void CNpcSpeakWndSection::Start()
{
    CMovieSecion::Start();
    turnPage();
}

void CNpcSpeakWndSection::Update(int)
{
    const CMovieNpcSpeakDlg* speech = CMovieNpcSpeakDlg::GetSingleton();
    // Time plays no part here: the dialog says when a page has been up long enough. If the dialog
    // is gone, the next page opens it again.
    if (!IsFinished() && (!speech || speech->isTextWaitEnd()))
        turnPage();
}

void CNpcSpeakWndSection::OnMouseButtonDown()
{
    if (IsFinished())
        return;
    CMovieNpcSpeakDlg* speech = CMovieNpcSpeakDlg::GetSingleton();
    // The first touch completes a text that is still being written out, the next one turns the
    // page.
    speech && !speech->isCurTextEnd() ? speech->ShowAllText() : turnPage();
}

void CNpcSpeakWndSection::turnPage()
{
    // A speech without pages ends here as soon as it starts.
    if (m_nextPage == m_pages.size()) {
        End();
        CMovieNpcSpeakDlg::OnExit();
        return;
    }
    const int head = m_nextPage == 0 ? m_head : kPlayersHead;
    CMovieNpcSpeakDlg::GetSingletonDialogAndShowIt()->SetTalkContent(head, m_name, m_pages[m_nextPage++]);
}
