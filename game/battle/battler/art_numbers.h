#pragma once

#include "base/singleton.h"

#include <map>

class CSceneObject;

enum enumHPMPChangeType : int { eAddHP, eSubHP, eAddMP, eSubMP, eCriticalAddHP, eCriticalSubHP, eAddExp, eCountSubHP };

/// The numbers that float over battlers. Each digit is an effect, which brings its own motion.
class CArtTextManager : public CSingleton<CArtTextManager> {
public:
    /// While it is set, each further gain or loss of HP over one object stands above the last.
    bool stacksNumbers = false;

    /// `value` is without its sign. A loss of HP also leaves digits on the battler with that index.
    void AddHPMPNumber(CSceneObject* object, enumHPMPChangeType kind, int value, int battleIndex);
    /// Ends the stacking.
    void ClearTempBattlerHpOffsetMap();

    /// Keeps the commonest digits loaded.
    static void HoldNumberEffect();
    static void ReleaseNumberEffect();

    // Scripts call these; they have no effect.
    void ClearContinueHitNum() {}
    void SetBeginContinueHpUp() {}

private:
    int heightOf(CSceneObject& object, enumHPMPChangeType kind);

    std::map<std::pair<const CSceneObject*, enumHPMPChangeType>, int> m_stacked;
};

inline base::Maybe<CArtTextManager> GetArtTextManager()
{
    return CArtTextManager::GetInstance();
}
