// A battler's frame, and the labels around it.

#include "config/title.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/social/chat/chat.h"
#include "ui/kit/bars.h"

#include <algorithm>

namespace {

/// True in the one frame in which a running countdown ends.
bool runsOut(int& countdown, int delta)
{
    // A negative countdown is idle and is left alone. One of 100 with deltas of 40 goes 60, 20,
    // -20 and returns true on that third call; later calls return false until it is set again.
    return countdown >= 0 && (countdown -= delta) < 0;
}

} // namespace

void CBattler::Run(int now, int delta)
{
    runStagger(delta);
    // Scales real time by the battler's rate: 16 ms at a rate of 2 play as 32. The cap keeps the
    // cast within an int. The stagger above takes the unscaled delta.
    const int played = static_cast<int>(std::min(static_cast<float>(delta) * m_rate, 1e6f));
    if (runsOut(m_knockBack, played))
        ContinueHitBack();
    if (runsOut(m_appearsIn, played))
        appear();
    CComponentsObject::Run(now, played);
    if (m_flownOut)
        RunRollAction(played);
    runAlpha(played);
    if (m_shrinking)
        runCapture(played);
    if (!m_hitDone && runsOut(m_hitsIn, played))
        OnHitTarget(false);
    runReaction(played);
    RefreshHpBar();
}

void CBattler::appear()
{
    m_appearsIn = -1;
    SetVisible(m_hasPlace);
}

// Shows a blow as two steps back and a return. The place is worked out from `m_staggersFrom` each
// frame, not from the current place, so the offsets don't add up: 15 on both axes while more than
// 150 ms are left, then 30.
void CBattler::runStagger(int delta)
{
    constexpr int kSecondStepAt = 150, kStep = 15;

    if (m_stagger < 0)
        return;
    m_stagger -= delta;
    if (m_stagger <= 0 || m_action != eActionOnHit1) {
        m_stagger = -1;
        // A battler that travels, dodges or flies out is being moved by something else, and
        // putting it back here would undo that.
        if (!m_travelling && !m_dodging && !m_flownOut)
            place(m_staggersFrom);
        return;
    }
    const int way = m_stagger > kSecondStepAt ? kStep : 2 * kStep;
    place(m_staggersFrom + backwards({way, way}));
}

void CBattler::runAlpha(int delta)
{
    const int alpha = GetAlpha(), step = std::max(delta / 4, 1);
    // One who has just been struck falls first.
    const bool blinks = m_vanishing && m_action == eActionDying && !isActing();
    // Out, in and out again.
    const int aim = !blinks ? m_targetAlpha : m_blinksLeft % 2 == 1 ? 0 : 255;
    // Lands exactly on the aim, which the test for a finished blink needs: from 10 towards 0 in
    // steps of 4 gives 6, 2, 0.
    const int next = std::clamp(aim, alpha - step, alpha + step);
    if (next != alpha)
        SetAlpha(static_cast<uint8_t>(next));
    // A count of 3 fades out at 3, in at 2 and out at 1, and then the battler is gone.
    if (blinks && next == aim && --m_blinksLeft <= 0)
        m_gone = true;
}

void CBattler::runCapture(int delta)
{
    constexpr float kShrinking = 0.0002f, kGrowing = 0.0003f;
    constexpr float kBreaksFreeAt = 0.6f, kCaughtAt = 0.45f, kSmallest = 0.4f;
    constexpr int kCaughtTip = 141172, kBrokeFreeTip = 141173;

    m_size += static_cast<float>(delta) * (m_growingBack ? kGrowing : -kShrinking);
    // An escape can't shrink past 0.6, so the turning test below comes true exactly there. At
    // 0.0002 per ms that takes 2000 ms from full size; a capture runs on to 0.45, after about 2750
    // ms.
    m_size = std::clamp(m_size, m_escapesCapture ? kBreaksFreeAt : kSmallest, 1.0f);
    SetScale(m_size * m_baseScale);
    if (m_escapesCapture && m_size <= kBreaksFreeAt)
        m_growingBack = true;
    if (m_escapesCapture ? !m_growingBack || m_size < 1 : m_size > kCaughtAt)
        return;

    const bool caught = !m_escapesCapture;
    m_shrinking = m_growingBack = m_escapesCapture = false;
    m_gone = m_gone || caught;
    if (m_seizedByPlayer)
        ChatTip(caught ? kCaughtTip : kBrokeFreeTip);
}

/// Tells the demonstration's magics when a result has been shown to its end.
void CBattler::runReaction(int delta)
{
    constexpr int kLyingTime = 900;

    // Finishes what the end of the reaction below put off: a battler that is to rise lies for 900
    // ms first, and its waiting magic is released here instead of there.
    if (runsOut(m_risesIn, delta)) {
        revive();
        report(eEventRiseEnd);
        releaseWaitingMagic();
    }

    const bool recoils = (m_action == eActionOnHit1 || m_action == eActionDefence) && isActing();
    if (!m_reacting || recoils || m_dodging || m_shrinking || m_stagger >= 0)
        return;
    m_reacting = false;
    if (m_willRise)
        m_risesIn = kLyingTime;
    if (!report(eEventOnHitEnd) && m_waitingMagic)
        ProcessSpecialAction();
    if (!m_flownOut && !m_willRise)
        releaseWaitingMagic();
}

void CBattler::OnBeforeRender(int)
{
    if (m_action == eActionJump)
        SetBattleDirection();
    // The sprite has moved since `Run`.
    UpdateHpBarLocation();
}

// Labels

void CBattler::Draw(int)
{
    if (!IsVisiable())
        return;
    const CPOINT feet = GetScreenPosition();
    if (m_badge) {
        // Badge and name are centred as one strip: widths of 20 and 60 start it 40 left of the
        // feet, with the name from 20 left.
        const CPOINT corner = feet + CPOINT(-(m_name.size().x + m_badge.size().x) / 2, kNameDistance);
        m_badge.draw(corner);
        m_name.draw(corner + CPOINT(m_badge.size().x, 0), {GetNameColour()});
        return;
    }
    m_name.drawCentred(feet, {GetNameColour()});
    if (m_title && m_data.bGM == 0)
        m_title.drawCentred(feet + CPOINT(0, kLineHeight + kNameDistance), m_titleColours);
}

void CBattler::UpdataTitleTexture()
{
    const auto& row = kestal::gsp::title::GetCTitleConfigTableInstance().getRecorder(m_data.TitleID);
    if (row.id == XMLCONFIG::kNoId)
        return m_title.release();
    m_title.set(m_data.strTitle.empty() ? row.titlename : m_data.strTitle);
    m_titleColours = {GetABGRColorByStringNew(row.fontcolor)};
}

void CBattler::ReleaseNameTexture()
{
    CComponentsObject::ReleaseNameTexture();
    m_title.release();
}

void CBattler::ReloadNameTexture()
{
    CComponentsObject::ReloadNameTexture();
    UpdataTitleTexture();
}

void CBattler::AddHpBar()
{
    m_bar.add(ui::ratio(m_data.Hp, m_data.MaxHp), ui::ratio(m_data.MaxHp - m_data.UpLimitHp, m_data.MaxHp));
    UpdateHpBarLocation();
}

void CBattler::UpdateHpBarLocation()
{
    // The height follows the scale, so the bar comes down with a battler that shrinks in a
    // capture.
    m_bar.moveTo(GetScreenPosition() - CPOINT(0, static_cast<int>(static_cast<float>(headHeight()) * GetScale())));
}

void CBattler::RefreshHpBar()
{
    // Wounds are what the upper limit lacks of the maximum: a limit of 800 out of 1000 gives a
    // share of 0.2.
    const int wounds = GetBattlerType() == eBattlerCharacter ? m_data.MaxHp - m_data.UpLimitHp : 0;
    m_bar.approach(ui::ratio(m_data.Hp, m_data.MaxHp), ui::ratio(wounds, m_data.MaxHp));
}
