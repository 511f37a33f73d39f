/*
 * Shows a change of HP, MP or experience as a row of digit effects over a scene object.
 * AddHPMPNumber asks heightOf for the height, plays the digits on the object and, for damage, also
 * leaves them on the battler with the given index. The counts in m_stacked raise later numbers
 * until ClearTempBattlerHpOffsetMap drops them. HoldNumberEffect and ReleaseNumberEffect walk the
 * same names, so a release matches an earlier hold.
 */
#include "game/battle/battler/art_numbers.h"

#include "config/texts.h"
#include "engine/core/engine.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/magic_control.h"

#include <algorithm>

namespace {

constexpr int kCriticalMark = 10218;
constexpr int kDigitWidth = 20;
constexpr int kCriticalDigitWidth = 30;

std::wstring digitEffect(enumHPMPChangeType kind, wchar_t digit)
{
    // Indexed by the kind, so the order must follow enumHPMPChangeType; AddHPMPNumber turns away
    // kinds outside it before they reach here.
    constexpr const wchar_t* kFolders[] = {L"addhp/",      L"subhp/",      L"addmp/",  L"submp/",
                                           L"baojiaddhp/", L"baojisubhp/", L"addexp/", L"countsubhp/"};
    return std::wstring(L"geffect/number/") + kFolders[kind] + digit;
}

/// From the lowest digit, which stands at `x`, to the left.
void forEachDigit(const std::wstring& digits, enumHPMPChangeType kind, int x, int width, auto show)
{
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, x -= width)
        show(digitEffect(kind, *digit), x);
}

void forEachHeldDigit(auto visit)
{
    for (const enumHPMPChangeType kind : {eCountSubHP, eSubHP})
        for (wchar_t digit = L'0'; digit <= L'9'; ++digit)
            visit(digitEffect(kind, digit));
}

} // namespace

int CArtTextManager::heightOf(CSceneObject& object, enumHPMPChangeType kind)
{
    constexpr int kUsualHeight = 105, kGainOffset = 8, kStackStep = 13;

    const int offset = object.GetSprite() ? object.GetSprite()->GetBubbleItemOffset() : 0;
    int height = (offset != 0 ? offset : kUsualHeight) + (kind == eAddHP   ? kGainOffset
                                                          : kind == eAddMP ? -kGainOffset
                                                                           : 0);
    // The count rises after use: with stacking on, the first loss over an object adds 0, the
    // second 13, the third 26. Gains count apart from losses, and critical kinds stay out.
    if (stacksNumbers && (kind == eAddHP || kind == eSubHP))
        height += kStackStep * m_stacked[{&object, kind}]++;
    return height;
}

void CArtTextManager::AddHPMPNumber(CSceneObject* object, enumHPMPChangeType kind, int value, int battleIndex)
{
    constexpr int kMostCentredGaps = 5, kMarkAbove = 18;

    if (!object || kind < eAddHP || kind > eCountSubHP)
        return;
    const auto play = [object](const std::wstring& effect, int x, int y) {
        object->PlayEffect(effect, x, y, 1, false, true, true, true);
    };
    // A negative value shows as 0, so there is at least one digit and the number of gaps cannot
    // fall below zero.
    const std::wstring digits = std::to_wstring(std::max(value, 0));
    const int gaps = static_cast<int>(digits.size()) - 1;
    const bool critical = kind == eCriticalAddHP || kind == eCriticalSubHP;
    const int width = critical ? kCriticalDigitWidth : kDigitWidth;
    // Taken once for the whole number, because heightOf may advance the stacking count.
    const int y = -heightOf(*object, kind);

    if (critical)
        play(VARQ_UTILS::GetEffectPath(kCriticalMark), 0, y - kMarkAbove);
    const bool isDamage = kind == eSubHP || kind == eCriticalSubHP;
    if (CBattler* battler = isDamage ? CBattleMagicControl::FindBattlerByID(battleIndex) : nullptr) {
        battler->ClearHpEffect();
        // Starting at half the span centres the row: three digits of width 20 stand at 20, 0 and
        // -20.
        forEachDigit(digits, critical ? kind : eCountSubHP, gaps * width / 2, width,
                     [&](const std::wstring& effect, int x) { battler->AddlistHPContinueNum(effect, x, y); });
    }
    // The start moves right for five gaps at most: eight digits of an ordinary gain begin at 50
    // instead of 70, and the surplus runs out to the left.
    forEachDigit(digits, isDamage ? eSubHP : kind, std::min(gaps, kMostCentredGaps) * width / 2,
                 isDamage ? kDigitWidth : width, [&](const std::wstring& effect, int x) { play(effect, x, y); });
}

void CArtTextManager::ClearTempBattlerHpOffsetMap()
{
    m_stacked.clear();
    stacksNumbers = false;
}

void CArtTextManager::HoldNumberEffect()
{
    forEachHeldDigit([](const std::wstring& effect) { Lorivane::GetEngine()->HoldEffect(effect); });
}

void CArtTextManager::ReleaseNumberEffect()
{
    forEachHeldDigit([](const std::wstring& effect) { Lorivane::GetEngine()->ReleaseEffect(effect); });
}
