#pragma once

#include "base/events.h"
#include "base/singleton.h"

#include <map>
#include <string>
#include <vector>

namespace CEGUI {
class Image;
}
namespace gui {
class RichEditbox;
}

/// The animated faces of the chat, and the packs of them that the player may use. Made while the GUI runs.
class CEmotionManager : public CSingleton<CEmotionManager> {
public:
    static constexpr int64_t kForEver = -1;

    CEmotionManager();

    /// These ids are no emotions, whatever the tables say.
    static bool isReserved(int id) { return id >= 150 && id <= 199; }

    // An unknown emotion answers 0 or nothing.
    int GetEmotionTotalFrame(int id) const { return find(id).frameCount; }
    /// Seconds of one loop.
    float GetEmotionDuration(int id) const { return find(id).duration; }
    const std::wstring& GetEmotionTips(int id) const { return find(id).tips; }
    int GetFrameByElapseTime(int id, float seconds) const;
    /// Cheap enough for every frame.
    const CEGUI::Image* GetImageByElapseTime(int id, float seconds) const;
    /// The name of a frame's picture, and the number of the imageset that has it.
    static int GetImageNumber(int id, int frame) { return 10000 + id * 100 + frame; }
    int GetImageSetIndexByIDAndFrame(int id, int frame) const;

    bool isEmotionExist(int id) const { return !isReserved(id) && m_emotions.contains(id); }
    /// Whether one more digit can make an emotion of a typed code.
    bool isNextCharEmotionExist(int code) const;

    static bool isEmotionPackFree(int pack);
    /// Milliseconds left of a pack that was bought.
    int64_t GetEmotionPackTime(int pack) const;
    bool isEmotionPackCanUse(int pack) const;
    /// -1 when no pack holds it.
    static int GetPackIDByEmotionID(int id);
    bool isEmotionCanUse(int id) const;
    bool CheckRichEditBoxEmotionCanUse(const gui::RichEditbox* box) const;
    void RefreshEmotionPackInf(int pack, int64_t time);
    void RefreshEmotionPackTime(int elapsedMs);
    void ClearEmotionPackInf();

    /// A pack was bought, or has run out.
    CBroadcastEvent EventPacksChange;

private:
    struct EmotionInf {
        int frameCount = 0;
        float duration = 0;
        std::wstring tips;
        std::vector<const CEGUI::Image*> frames;
    };

    struct ImageRange {
        int imageset;
        int first;
        int last;
    };

    void LoadAllEmotionInf();
    void InitEmitionImagesetIdxInf();
    const EmotionInf& find(int id) const;

    std::map<int, EmotionInf> m_emotions;
    int m_highestId = 0;
    std::vector<ImageRange> m_ranges;
    std::map<int, int64_t> m_packTimes;
};

/// Null until the world is first entered.
inline base::Maybe<CEmotionManager> GetEmotionManager()
{
    return CEmotionManager::GetInstance();
}
