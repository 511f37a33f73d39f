/*
 * Plays the reveal of a companion as a chain of timed phases. setXiaKeId() stores the id and
 * enters the first phase; each call of setImgScale() then advances the phase time and moves on by
 * at most one phase, until idle is reached again. The screen darkens, a glow starts, the card is
 * filled in under the turn effect, and at last it slides from the centre to its place in the
 * layout. The draw callbacks set up by layOutCard() paint the darkness and the effects from the
 * state that the phases leave behind.
 */
#include "config/npc.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "engine/render/renderer.h"
#include "game/activities/companions/companion_grid.h"
#include "game/activities/tavern/tavern_dialog.h"
#include "game/role/data/role_data.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "ui/effects/overlay.h"

#include <numbers>

namespace {

constexpr int kTurnEffect = 10296, kGlowEffect = 10371;
constexpr int kStrangerIcon = 9067;
constexpr float kCardLift = 100, kGlowDrop = 120;
/// A window without any alpha would not draw its effects.
constexpr float kFaintest = 0.01f;

// In seconds, each from the start of its phase.
constexpr float kDarkenTime = 0.8f, kTurnAfter = 2.0f / 3, kGlowTime = 1, kTurnTime = 1.2f, kSlideTime = 0.3f;

struct Grade {
    const char* cardBack;
    const char* nameBorder;
};

constexpr Grade kGrades[] = {
    {"set:MainControl12 image:NPCbackwhite", "FF1A2E4F"},  {"set:MainControl12 image:NPCbackgreen", "ff17211a"},
    {"set:MainControl12 image:NPCbackblue", "ff00222e"},   {"set:MainControl12 image:NPCbackpurple", "ff230023"},
    {"set:MainControl12 image:NPCbackorange", "ff2d1600"}, {"set:MainControl12 image:NPCbackgold", "FF280B03"},
};

// A quarter of a sine wave, fast at first and slow at the end: 0 gives 0, 0.5 gives about 0.71 and
// 1 gives 1. Beyond 1 it would fall again, so callers keep to 0 to 1.
float eased(float progress)
{
    return std::sin(progress * std::numbers::pi_v<float> / 2);
}

float easedAboveNothing(float progress)
{
    return std::clamp(eased(progress), kFaintest, 1.0f);
}

} // namespace

CXiaKeJiuGuanDlg::~CXiaKeJiuGuanDlg()
{
    // The dialog owns the picture that layOutCard() loaded; 0 means that there is none to free.
    if (m_blackPicture && Lorivane::GetEngine()->GetRenderer())
        Lorivane::GetEngine()->GetRenderer()->FreePicture(m_blackPicture);
}

void CXiaKeJiuGuanDlg::layOutCard()
{
    const gui::Sizef room = GetWindow()->getPixelSize(), card = m_card->getPixelSize();
    // Read before moveCard() below takes the card away from its place in the layout. Places are
    // kept relative to the dialog's corner, so they still hold after the dialog has moved.
    m_left = m_card->getPixelPosition() - GetWindow()->getPixelPosition();
    // In a dialog of 800 by 600, a card of 200 by 300 gets 300 and 150 - 100 = 50.
    m_centre = {(room.d_width - card.d_width) / 2, (room.d_height - card.d_height) / 2 - kCardLift};
    moveCard(0);
    // Must follow moveCard(0), because the effects play where the centred card is.
    m_effectPlace = gui::of(*m_cardBack).GetScreenPosOfCenter() - GetWindow()->getPixelPosition();

    m_skill->hide();
    m_storyBack->hide();
    m_hint->show();
    m_portrait->setClippedByParent(false);
    m_cardBack->setClippedByParent(false);
    m_portrait->setProperty("Image", GetIconManager()->GetImagePathByID(kStrangerIcon));

    m_blackPicture = Lorivane::GetEngine()->GetRenderer()->LoadPicture(L"/image/blackback.tga");
    ui::drawAfter(*m_card, *this, [this] { HandleDrawBlack(); });
    ui::drawAfter(*m_portrait, *this, [this] {
        m_turnEffect.draw();
        m_glow.draw();
    });
}

void CXiaKeJiuGuanDlg::setXiaKeId(int id)
{
    // Ends the wait for the server's answer. The phase entered below keeps isBusy() true, so the
    // meet buttons stay blocked through the reveal.
    GetMainRoleDataManager()->tavernMeeting.answered();
    m_revealed = id;
    enter(Phase::beginning);
}

void CXiaKeJiuGuanDlg::enter(Phase phase)
{
    m_phase = phase;
    m_phaseTime = 0;
}

void CXiaKeJiuGuanDlg::setImgScale(float seconds)
{
    if (m_phase == Phase::idle)
        return;
    // The pictures are drawn from the time before this step and the end is tested with the time
    // after it. A phase thus starts at exactly 0, and its progress stays within 1 even if a tick
    // is long. What a tick has left over is dropped by enter().
    const float before = std::exchange(m_phaseTime, m_phaseTime + seconds);
    switch (m_phase) {
    case Phase::beginning:
        // Resetting here lets a new id restart a reveal that is still under way.
        holdScreen(true);
        m_glow.release();
        m_turnEffect.release();
        m_isTurned = false;
        return enter(Phase::darkening);
    case Phase::darkening:
        m_darkness = eased(before / kDarkenTime);
        // Starts at half strength, as a third of the way gives sin(30°) = 0.5, and fades from
        // there: after 0.4 s it is about 0.26.
        m_cardBack->setAlpha(easedAboveNothing((1 - before / kDarkenTime) / 3));
        if (m_phaseTime <= kDarkenTime)
            return;
        m_darkness = 1;
        m_cardBack->setAlpha(kFaintest);
        startEffect(m_glow, kGlowEffect, kGlowDrop);
        return enter(Phase::glowing);
    case Phase::glowing:
        // The flag is touched once the time has come, so the card turns a single time. Tested
        // before the phase's end, it isn't missed if one long tick passes both.
        if (m_phaseTime > kTurnAfter && !std::exchange(m_isTurned, true))
            turnCard();
        if (m_phaseTime <= kGlowTime)
            return;
        m_glow.release();
        return enter(Phase::turning);
    case Phase::turning:
        if (m_phaseTime <= kTurnTime)
            return;
        // The turn effect began while the card still glowed, so it has had about 1.5 s by now.
        m_turnEffect.release();
        // For an id below 1 setXiaKeInfo() leaves the back faint, so it is made opaque here as
        // well.
        m_cardBack->setAlpha(1);
        return enter(Phase::sliding);
    case Phase::sliding:
        m_darkness = eased(1 - before / kSlideTime);
        return m_phaseTime <= kSlideTime ? moveCard(easedAboveNothing(before / kSlideTime)) : enter(Phase::ending);
    default:
        // The last sliding step stops a little short, so the final values are set exactly.
        m_darkness = 0;
        moveCard(1);
        holdScreen(false);
        return enter(Phase::idle);
    }
}

void CXiaKeJiuGuanDlg::holdScreen(bool held)
{
    m_card->setAlwaysOnTop(held);
    GetWindow()->setAlwaysOnTop(held);
}

void CXiaKeJiuGuanDlg::turnCard()
{
    startEffect(m_turnEffect, kTurnEffect, 0);
    // The back for a colour outside the table; setXiaKeInfo() replaces it for a known one.
    m_cardBack->setProperty("Image", kGrades[0].cardBack);
    m_portrait->setProperty("Image", "");
    ui::setText(*m_name, "");
    // An earlier reveal has left the card at the side. It jumps back while its back is almost
    // transparent.
    moveCard(0);
    setXiaKeInfo();
}

void CXiaKeJiuGuanDlg::setXiaKeInfo()
{
    if (m_revealed < 1)
        return;
    const auto& row = kestal::gsp::npc::GetCXiakexinxiTableInstance().getRecorder(m_revealed);
    // Keeps the index within the table: colour 9 takes the border of grade 6, but the test below
    // then leaves the card back as turnCard() set it.
    const int grade = std::clamp<int>(row.color, 1, std::size(kGrades));
    companions::show(m_revealed, companions::Portrait::ofModel, *m_portrait, *m_name);
    m_name->setProperty("BorderEnable", "True");
    m_name->setProperty("BorderColour", kGrades[grade - 1].nameBorder);
    if (grade == row.color)
        m_cardBack->setProperty("Image", kGrades[grade - 1].cardBack);
    m_story->Clear();
    m_story->AppendText(gui::fromWide(row.shengping));
    m_story->Refresh();

    for (gui::Window* window : {&*m_skill, &*m_storyBack, &*m_cardBack, &*m_name})
        window->show();
    m_hint->hide();
    m_cardBack->setAlpha(1);
}

void CXiaKeJiuGuanDlg::moveCard(float towardsLeft)
{
    // 0 is the centre and 1 the place on the left: between x 300 and x 50, 0.5 gives 175.
    const gui::Vector2f place = m_centre + (m_left - m_centre) * towardsLeft;
    ui::moveTo(*m_card, GetWindow()->getPixelPosition() + place);
}

void CXiaKeJiuGuanDlg::startEffect(ui::ScreenEffect& effect, int id, float below)
{
    const gui::Vector2f place = GetWindow()->getPixelPosition() + m_effectPlace;
    // The location is set on an effect that has started; a positive offset puts it lower on the
    // screen.
    if (effect.start(VARQ_UTILS::GetEffectPath(id)))
        effect->SetLocation({static_cast<int>(place.d_x), static_cast<int>(place.d_y + below)});
}

void CXiaKeJiuGuanDlg::HandleDrawBlack() const
{
    if (m_darkness <= 0 || !m_blackPicture)
        return;
    // The root's size, not the dialog's, so that the whole screen darkens.
    const gui::Sizef screen = GetWindow()->getRootContainerSize();
    Lorivane::GetEngine()->GetRenderer()->DrawPicture(
        m_blackPicture, {0, 0, screen.d_width, screen.d_height},
        Lorivane::QZCOLOR().withAlpha(static_cast<uint8_t>(m_darkness * 255)));
}
