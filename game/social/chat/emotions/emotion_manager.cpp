/*
 * Holds the animated emotions and the time left on the player's packs. The constructor reads the
 * imagesets and the emotion table once; after that, pictures are found by id and elapsed time from
 * what was loaded. Pack times are set by `RefreshEmotionPackInf`, counted down by
 * `RefreshEmotionPackTime` and decide, along with the free packs, what may be used.
 * `EventPacksChange` is raised when a pack is set or runs out or all are cleared, not at every
 * countdown.
 */
#include "game/social/chat/emotions/emotion_manager.h"

#include "config/chat.h"
#include "config/rules/chat.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

#include <algorithm>
#include <cmath>
#include <ranges>

CEmotionManager::CEmotionManager()
{
    InitEmitionImagesetIdxInf();
    LoadAllEmotionInf();
}

void CEmotionManager::InitEmitionImagesetIdxInf()
{
    constexpr int kMostImagesets = 1000;
    for (int number = 0; number < kMostImagesets; ++number) {
        const gui::Imageset* set = gui::system().imagesets().find("emotionicon" + gui::int64_tToString(number));
        // The sets must be numbered from 0 without a gap, since the first missing one ends the
        // search.
        if (!set)
            return;
        const auto first = static_cast<int>(gui::stringToInt64(set->GetFirstImageName()));
        const auto last = static_cast<int>(gui::stringToInt64(set->GetEndImageName()));
        if (last >= first)
            m_ranges.push_back({number, first, last});
    }
}

void CEmotionManager::LoadAllEmotionInf()
{
    constexpr int kMostFrames = 100; // a frame has two digits in its picture's name
    for (const auto& row : kestal::gsp::chat::GetCbiaoqingTableInstance()) {
        EmotionInf& emotion = m_emotions[row.id] = {row.imagenum, static_cast<float>(row.time), row.tips, {}};
        // Frame 100 of emotion 3 would get the number 10400, which is frame 0 of emotion 4, so
        // frames stop at 99.
        for (int frame = 0; frame < std::min(row.imagenum, kMostFrames); ++frame)
            emotion.frames.push_back(GetIconManager()->GetEmotionImageByFrame(row.id, frame));
        m_highestId = std::max(m_highestId, row.id);
    }
    gui::system().emotionCount = m_highestId;
}

const CEmotionManager::EmotionInf& CEmotionManager::find(int id) const
{
    static const EmotionInf unknown;
    const auto found = m_emotions.find(id);
    return found == m_emotions.end() ? unknown : found->second;
}

int CEmotionManager::GetFrameByElapseTime(int id, float seconds) const
{
    const EmotionInf& emotion = find(id);
    // With 8 frames in 2 seconds, 4.5 seconds make 2.25 loops and so frame 2. A duration of 0
    // gives infinity or no number, which the next check turns into frame 0.
    const float loops = seconds / emotion.duration;
    if (emotion.frameCount <= 0 || !std::isfinite(loops) || loops < 0)
        return 0;
    // The upper bound is there in case float rounding reaches `frameCount`.
    return std::min(static_cast<int>((loops - std::trunc(loops)) * emotion.frameCount), emotion.frameCount - 1);
}

const CEGUI::Image* CEmotionManager::GetImageByElapseTime(int id, float seconds) const
{
    const auto& frames = find(id).frames;
    const int frame = GetFrameByElapseTime(id, seconds);
    return frame < std::ssize(frames) ? frames[frame] : nullptr;
}

int CEmotionManager::GetImageSetIndexByIDAndFrame(int id, int frame) const
{
    const int image = GetImageNumber(id, frame);
    const auto range =
        std::ranges::find_if(m_ranges, [image](auto& one) { return one.first <= image && image <= one.last; });
    return range == m_ranges.end() ? 0 : range->imageset;
}

bool CEmotionManager::isNextCharEmotionExist(int code) const
{
    // With a highest id of 134, code 14 is refused because 140 is too high, while 13 tries 130 to
    // 139.
    if (code < 0 || code >= m_highestId || code >= 100 || code > m_highestId / 10)
        return false;
    return std::ranges::any_of(std::views::iota(0, 10), [&](int digit) { return isEmotionExist(code * 10 + digit); });
}

bool CEmotionManager::isEmotionPackFree(int pack)
{
    return rules::isEmotionPackFree(pack);
}

int64_t CEmotionManager::GetEmotionPackTime(int pack) const
{
    const auto found = m_packTimes.find(pack);
    return found == m_packTimes.end() ? 0 : found->second;
}

bool CEmotionManager::isEmotionPackCanUse(int pack) const
{
    return isEmotionPackFree(pack) || GetEmotionPackTime(pack) == kForEver || GetEmotionPackTime(pack) > 0;
}

int CEmotionManager::GetPackIDByEmotionID(int id)
{
    return rules::emotionPackOf(id);
}

bool CEmotionManager::isEmotionCanUse(int id) const
{
    const int pack = GetPackIDByEmotionID(id);
    return id >= 0 && pack != XMLCONFIG::kNoId && isEmotionPackCanUse(pack);
}

bool CEmotionManager::CheckRichEditBoxEmotionCanUse(const gui::RichEditbox* box) const
{
    std::vector<int> ids;
    if (box)
        box->GetAllEmotionID(ids);
    // A null box or one without emotions passes, as there is nothing to refuse.
    return std::ranges::all_of(ids, [this](int id) { return isEmotionCanUse(id); });
}

void CEmotionManager::RefreshEmotionPackInf(int pack, int64_t time)
{
    // The new time replaces the old one and isn't added to it.
    m_packTimes[pack] = time;
    EventPacksChange.Bingo();
}

void CEmotionManager::RefreshEmotionPackTime(int elapsedMs)
{
    // Packs that run out are removed before the rest are counted down. Otherwise 49 ms less a tick
    // of 50 would give -1, which is `kForEver`, and the pack would never end.
    const auto runsOut = [=](const auto& pack) { return pack.second != kForEver && pack.second <= elapsedMs; };
    const bool anyRanOut = std::erase_if(m_packTimes, runsOut) > 0;
    for (int64_t& time : m_packTimes | std::views::values)
        if (time != kForEver)
            time -= elapsedMs;
    if (anyRanOut)
        EventPacksChange.Bingo();
}

void CEmotionManager::ClearEmotionPackInf()
{
    m_packTimes.clear();
    EventPacksChange.Bingo();
}
