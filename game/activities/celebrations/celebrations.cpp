/*
 * Plays short celebration effects over the GUI. Roses share five timed slots and a queue, so a
 * request without an idle slot waits until a timer frees one. The other kinds and the quest
 * banners have one ScreenEffect each, started through playOnce and released when it ends. The free
 * functions at the end choose the effects for a new level or a finished quest, and
 * registerCelebrations hooks both managers into the drawing over the GUI.
 */
#include "game/activities/celebrations/celebrations.h"

#include "app/frame/managers.h"
#include "config/effect_path.h"
#include "config/texts.h"
#include "engine/core/engine.h"
#include "game/activities/registration.h"
#include "game/battle/battle.h"

using Lorivane::CPOINT;
using Lorivane::GetEngine;
using VARQ_UTILS::GetEffectPath;

namespace {

constexpr int kRoseTime = 15'000;
/// These fall from the top edge.
constexpr int kPetalRain = 5207, kHeartRain = 5208;

constexpr int kHandshakeEffect = 10095;
constexpr int kFinishedQuestEffect = 10215;
constexpr int kFinishedQuestBanner = 10369, kTakenQuestBanner = 10370;
constexpr CPOINT kBannerOffset{0, -100};

constexpr int kUncelebratedLevel = 2;
constexpr int kLevelEffect = 10280, kLevel10Effect = 10281, kLevel20Effect = 10011;

CPOINT screenCentre()
{
    return {GetEngine()->GetScreenWidth() / 2, GetEngine()->GetScreenHeight() / 2};
}

// The end callback keeps a reference to the effect, which must therefore outlive its playing; the
// callers pass members of the singletons. The location is set only after a successful start. The
// default place is worked out anew at each call, so it follows the current screen size.
void playOnce(ui::ScreenEffect& effect, const std::wstring& path, CPOINT at = screenCentre())
{
    if (effect.start(path, [&effect] { effect.release(); }))
        effect->SetLocation(at);
}

} // namespace

void CPlayRoseEffecst::PlayRoseEffect(int effectId)
{
    const auto idle = std::ranges::find_if(m_roses, [](const auto& rose) { return !rose.effect; });
    if (idle == m_roses.end())
        m_waitingRoses.push_back(effectId);
    else
        InitEffect(*idle, effectId);
}

// A failed start leaves the slot idle and without a timer, which EndPlayRoseEffect relies on.
void CPlayRoseEffecst::InitEffect(CPlayRoseEffectTimer& rose, int effectId)
{
    if (!rose.effect.start(kestal::gsp::EffectPath::GetCEffectPathTableInstance().getRecorder(effectId).Patn))
        return;
    const bool falls = effectId == kPetalRain || effectId == kHeartRain;
    rose.effect->SetLocation(falls ? CPOINT(screenCentre().x, 0) : screenCentre());
    GetEngine()->ScheduleTimer(&rose, kRoseTime);
}

// The timer is cancelled first, because InitEffect schedules the same object again for the next
// rose. The loop goes on past queued effects that do not start, and stops at the first that does
// or when the queue is empty; otherwise one bad id would leave the slot idle while others wait.
void CPlayRoseEffecst::EndPlayRoseEffect(CPlayRoseEffectTimer& rose)
{
    GetEngine()->CancelTimer(&rose);
    rose.effect.release();
    for (; !rose.effect && !m_waitingRoses.empty(); m_waitingRoses.pop_front())
        InitEffect(rose, m_waitingRoses.front());
}

int CPlayRoseEffecst::playingRoses() const
{
    return static_cast<int>(std::ranges::count_if(m_roses, [](const auto& rose) { return !!rose.effect; }));
}

void CPlayRoseEffecst::PlayLevelUpEffect(int effectId, int)
{
    playOnce(m_effects[kLevelUp], GetEffectPath(effectId));
}

void CPlayRoseEffecst::PlayPetGrowUpEffect()
{
    playOnce(m_effects[kPetGrowth], L"geffect/pet/GrowUp");
}

void CPlayRoseEffecst::PlayFinishTaskEffect()
{
    playOnce(m_effects[kFinishedQuest], GetEffectPath(kFinishedQuestEffect));
}

// Three quarters down the screen: at a height of 720 that is 540.
void CPlayRoseEffecst::PlayShakeHandsEffect()
{
    playOnce(m_effects[kHandshake], GetEffectPath(kHandshakeEffect),
             {screenCentre().x, GetEngine()->GetScreenHeight() * 3 / 4});
}

void CPlayRoseEffecst::PlayCommonEffect(int effectId)
{
    playOnce(m_effects[kCommon], GetEffectPath(effectId));
}

void CPlayRoseEffecst::PlayLearnQingGongEffect(const std::wstring& path)
{
    playOnce(m_effects[kLearnedSkill], path);
}

// The place is in world coordinates, so the viewport's corner is taken off once, at the start:
// (500, 400) with the view at (200, 100) gives (300, 300) on the screen. The effect does not
// follow later scrolling.
void CPlayRoseEffecst::PlayMarriageEffect(const std::wstring& path, CPOINT place)
{
    const Lorivane::CRECT view = GetEngine()->GetViewport();
    playOnce(m_effects[kMarriage], path, place - CPOINT(view.left, view.top));
}

void CPlayRoseEffecst::DrawEffect() const
{
    for (const CPlayRoseEffectTimer& rose : m_roses)
        rose.effect.draw();
    if (!isInBattle())
        std::ranges::for_each(m_effects, &ui::ScreenEffect::draw);
}

void CPlayRoseEffecst::OnPlayLevelUpEffectEnd(const Lorivane::IEffect* effect)
{
    if (const auto slot = std::ranges::find(m_effects, effect, &ui::ScreenEffect::get); slot != m_effects.end())
        slot->release();
}

void TaskOnOffEffectManager::playOnEffect()
{
    playOnce(m_taken, GetEffectPath(kTakenQuestBanner), screenCentre() + kBannerOffset);
}

void TaskOnOffEffectManager::playOffEffect()
{
    playOnce(m_finished, GetEffectPath(kFinishedQuestBanner), screenCentre() + kBannerOffset);
}

void TaskOnOffEffectManager::DrawEffect() const
{
    m_taken.draw();
    m_finished.draw();
}

void celebrateLevel(int level)
{
    if (level == kUncelebratedLevel)
        return;
    // Level 10 has an id apart from the row that starts at level 20: 20 gives 10011 + 2 - 2 =
    // 10011, and 30 gives 10012. Levels between the tens, such as 15, use kLevelEffect.
    const int decadeEffect = level == 10 ? kLevel10Effect : kLevel20Effect + level / 10 - 2;
    GetPlayRoseEffecstManager()->PlayLevelUpEffect(level % 10 == 0 ? decadeEffect : kLevelEffect);
}

void celebrateFinishedQuest(bool fanfare)
{
    if (fanfare)
        GetPlayRoseEffecstManager()->PlayFinishTaskEffect();
    TaskOnOffEffectManager::GetInstance()->playOffEffect();
}

void game::registerCelebrations()
{
    app::managers().add<CPlayRoseEffecst>(app::Manager::roseEffects).drawOverGui = [](int) {
        CPlayRoseEffecst::GetInstance()->DrawEffect();
    };
    app::managers().add<TaskOnOffEffectManager>(app::Manager::taskOnOffEffect).drawOverGui = [](int) {
        TaskOnOffEffectManager::GetInstance()->DrawEffect();
    };
}
