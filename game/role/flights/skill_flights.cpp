/*
 * Moves two kinds of marks over the screen for CRoleSkillManager: skill icons, which are GUI
 * windows, and the lights of used items, which have to be drawn in DrawEffect. The two Add methods
 * find the target and read its position once, so a target that moves later isn't followed. Run
 * advances both lists and erases what has finished, and with an erased icon its window goes too.
 */
#include "game/role/flights/skill_flights.h"

#include "config/effect.h"
#include "config/texts.h"
#include "game/panels/character/portraits.h"
#include "game/role/skills/skill_manager.h"
#include "game/ui/cells/skill_box_control.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/skill_box.h"
#include "ui/effects/ui_effects.h"

#include <cstdlib>

namespace {

/// So that a slow frame doesn't swallow the flight.
constexpr int kLongestStep = 50;

constexpr int kSkillHomeTip = 144957;
constexpr int kSkillGlow = 10075;
constexpr int kSkillFlightTimes[] = {600, 1000, 1500};
constexpr int kAimedSkillFlightTime = 1000;

constexpr int kUsedItemLight = 10210;
constexpr int kLightAcrossTime = 1600, kLightDownTime = 2000, kLightLifeTime = 3000;

} // namespace

stSkillIconFly::stSkillIconFly(int skill, const Flight& way, bool isAimed)
    : skill(skill), isAimed(isAimed), way(way), box("TaharezLook/SkillBox", {}, way.start)
{
    if (auto* icon = dynamic_cast<gui::SkillBox*>(box.get())) {
        CSkillBoxControl::SetSkillInfo(icon, skill);
        ui::playEffect(*icon, kSkillGlow, {.loops = true});
    }
}

bool stSkillIconFly::Run(int delta)
{
    flown += std::min(delta, kLongestStep);
    box.moveTo(way.placeAfter(flown));
    // Both axes of a skill's flight have the same duration, so looking at one is enough.
    const bool hasArrived = flown > way.acrossTime;
    if (CPetAndUserIcon* portraits = CPetAndUserIcon::GetSingleton(); portraits && hasArrived && isAimed)
        portraits->AddPetIconEffect(skill);
    return !hasArrived;
}

bool stUseItemEffectFly::Run(int delta)
{
    flown += std::min(delta, kLongestStep);
    // The life counts the full time, the flight only its capped steps. With frames of up to 50 ms
    // the light arrives after 2000 ms and stays at its target for the last 1000.
    lived += delta;
    return effect && lived < kLightLifeTime;
}

void stUseItemEffectFly::DrawEffect() const
{
    if (!effect)
        return;
    // The way across ends after 1600 ms and the way down after 2000, so the last stretch is purely
    // vertical.
    const gui::Vector2f place = way.placeAfter(flown);
    effect->SetLocation({static_cast<int>(place.d_x), static_cast<int>(place.d_y)});
    effect.draw();
}

CRoleSkillManager::CRoleSkillManager() = default;
CRoleSkillManager::~CRoleSkillManager() = default;

void CRoleSkillManager::AddSkillFlyEffect(int skill, float x, float y, CEGUI::Window* target)
{
    const bool isAimed = target != nullptr;
    // Without a given target the duration is drawn at random from the three, so icons that start
    // together can arrive apart.
    const int time = isAimed ? kAimedSkillFlightTime : kSkillFlightTimes[lrand48() % std::size(kSkillFlightTimes)];
    // isAimed is settled before this, so a target found here doesn't light the pet's portrait. A
    // skill of another type without a target doesn't fly.
    if (!target && GetSkillTypeByID(skill) == eSkillTypeZaxue)
        target = windowNamedByTip(kSkillHomeTip);
    if (!target)
        return;
    // The target carries the skill's id from the start of the flight, not from the arrival.
    target->setID(skill);
    m_flyingSkills.push_back(
        std::make_unique<stSkillIconFly>(skill, Flight{{x, y}, target->getPixelPosition(), time, time}, isAimed));
}

void CRoleSkillManager::AddUseItemEffect(int itemId, float x, float y)
{
    const auto& row = kestal::gsp::effect::GetCUseItemEffectTableInstance().getRecorder(itemId);
    // The config row names the target window. An item without a row, or whose window isn't there,
    // gets no light.
    const gui::Window* target = row.id == XMLCONFIG::kNoId ? nullptr : gui::findWindow(gui::fromWide(row.destWindow));
    if (!target)
        return;
    auto light = std::make_unique<stUseItemEffectFly>();
    light->way = {{x, y}, target->getPixelPosition(), kLightAcrossTime, kLightDownTime};
    // Kept only if the effect has started; otherwise the light is dropped here.
    if (light->effect.start(VARQ_UTILS::GetEffectPath(kUsedItemLight)))
        m_flyingLights.push_back(std::move(light));
}

void CRoleSkillManager::Run(int, int delta)
{
    std::erase_if(m_flyingSkills, [delta](const auto& icon) { return !icon->Run(delta); });
    // The lights' places change here only in numbers; DrawEffect reads them when it draws.
    std::erase_if(m_flyingLights, [delta](const auto& light) { return !light->Run(delta); });
}

void CRoleSkillManager::DrawEffect()
{
    for (const auto& light : m_flyingLights)
        light->DrawEffect();
}
