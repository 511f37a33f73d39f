/*
 * Shows numbers that pop up at a character, each a row of small effects: a label, a sign and the
 * digits. New ones wait by priority, and OnUpdate draws those on show, drops the ended ones and
 * starts the next when its time has come. The effects are created only at that start, so a waiting
 * number can still grow.
 */
#include "game/scene/objects/characters/number_popups.h"

#include "config/effect.h"
#include "config/rules/looks.h"
#include "engine/base/milliseconds.h"
#include "game/role/data/attributes.h"

#include <algorithm>
#include <ranges>

using namespace Lorivane;

namespace {

constexpr int kPopupLife = 1000;
// Shorter than the life of a popup, so two can be on show together for about 200.
constexpr int kPopupInterval = 800;
constexpr int kDigitWidth = 15;
constexpr int kUsualLabelWidth = 60;

int labelWidth(int effectId)
{
    const auto& row = kestal::gsp::effect::GetCEffectConfigTableInstance().getRecorder(effectId);
    return row.id == XMLCONFIG::kNoId ? kUsualLabelWidth : row.width;
}

} // namespace

void PopoEffect::InitPopo(int now, CPOINT centre)
{
    std::vector<int> lefts;
    int total = 0;
    const auto append = [&](int id, int width) {
        // A piece that doesn't exist takes no room, and the others close up.
        if (EngineEffect piece{id}) {
            piece.stopAfterOnePass();
            m_pieces.push_back(std::move(piece));
            // Stores the width so far as the left edge and then adds this piece.
            lefts.push_back(std::exchange(total, total + width));
        }
    };

    const auto colour = static_cast<rules::NumberColour>(m_colour);
    append(effectId, labelWidth(effectId));
    append(rules::signEffect(colour), kDigitWidth);
    const std::vector<int> digits = rules::digitEffects(value, colour);
    for (const int digit : digits | std::views::reverse)
        append(digit, kDigitWidth);

    for (size_t i = 0; i < m_pieces.size(); ++i)
        m_pieces[i].place({centre.x - total / 2 + lefts[i], centre.y});
    m_endTime = now + kPopupLife;
}

void PopoEffect::Show() const
{
    // The label, first in the row, is drawn last and so lies on top where pieces overlap.
    for (const EngineEffect& piece : m_pieces | std::views::reverse)
        piece.draw();
}

bool PopoEffect::IsStop(int now) const
{
    return elapsedBetween(m_endTime, now) > 0;
}

void CCharacterInfoManager::add(int effectId, int value, int colour, int priority)
{
    if (value < 0)
        return;
    for (auto [waiting, end] = m_waiting.equal_range(priority); waiting != end; ++waiting) {
        // Same priority and same effect are merged while waiting: 120 and then 30 show as one 150,
        // in the colour of the first.
        if (PopoEffect& popup = waiting->second; popup.effectId == effectId) {
            popup.value = boundedSum(popup.value, value);
            return;
        }
    }
    m_waiting.emplace(priority, PopoEffect(effectId, value, colour));
}

void CCharacterInfoManager::OnUpdate(int now, CPOINT place)
{
    for (const PopoEffect& popup : m_shown)
        popup.Show();
    std::erase_if(m_shown, [now](const PopoEffect& popup) { return popup.IsStop(now); });

    // Without a start time, as before the first popup, nothing has to be waited for.
    if (m_waiting.empty() || (m_nextStart && elapsedBetween(*m_nextStart, now) < 0))
        return;
    // The popup is moved out of its node, because the effects it holds can't be copied.
    m_shown.push_back(std::move(m_waiting.extract(m_waiting.begin()).mapped()));
    m_shown.back().InitPopo(now, place);
    m_nextStart = now + kPopupInterval;
}
