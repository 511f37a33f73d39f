/*
 * Keeps the keys that animate a clip, one table for each property, beside the points from which an
 * editor drew them. A `KeyType` selects the table and also indexes the editor's lists. Derived
 * clips fill everything through `loadKeys` and empty it through `clearKeys`.
 */
#pragma once

#include "engine/base/color.h"
#include "engine/effect/key_table.h"

#include <array>
#include <string_view>

namespace Lorivane {

/// Bits of the flags with which clips are loaded.
enum ClipLoadFlag : int { LoadEditorData = 1 };

/// The key tables of a clip. Their frames count from the clip's start.
class AbstractEffectClip {
public:
    // The order must match `KEY_NAMES`, whose positions are cast to this type on loading.
    // `KeyTypeCount` stays last, as it sizes the arrays.
    enum KeyType { PosKey, ScaleKey, RotationKey, AlphaKey, ColorKey, DivideKey, KeyTypeCount };

    static constexpr std::array<std::wstring_view, KeyTypeCount> KEY_NAMES = {
        L"pos_keys", L"scale_keys", L"rotation_keys", L"alpha_keys", L"color_keys", L"divide_keys"};

    CPosKeyTable posKeys;
    CScaleKeyTable scaleKeys;
    CRotationKeyTable rotationKeys;
    CAlphaKeyTable alphaKeys;
    CColorKeyTable colorKeys;
    CDivideKeyTable divideKeys;

    int GetKeyCount(KeyType type) const;
    bool RemoveKey(KeyType type, int index);
    void RemoveKeys(KeyType type);
    bool GetColorKeyValue(int index, float& frame, QZCOLOR& color) const;
    // Stores the colour as four factors, the form that `GetColorKeyValue` turns back.
    bool SetColorKeyValue(int index, QZCOLOR color) { return colorKeys.set(index, color.ToQZVECTOR4()); }

    // The curves from which an editor made the keys. They have no say in playing.

    struct ToolsKeyPoint {
        std::array<FPOINT, 3> points;
        int t = 0;
    };
    struct ToolsSamplePoint {
        int id = 0;
        float scalar = 0;
    };
    using KeyPoints = std::vector<ToolsKeyPoint>;
    using SamplePoints = std::vector<ToolsSamplePoint>;

    // The type indexes the array unchecked here and in the functions below, so it must be less
    // than `KeyTypeCount`.
    const KeyPoints& GetToolsKeyPoints(KeyType type) const { return m_keyPoints[type]; }
    const SamplePoints& GetToolsSamplePoints(KeyType type) const { return m_samplePoints[type]; }
    void SetToolsKeyPoints(KeyType type, KeyPoints points) { m_keyPoints[type] = std::move(points); }
    void SetToolsSamplePoints(KeyType type, SamplePoints points) { m_samplePoints[type] = std::move(points); }
    void ClearToolsKeyPoints(KeyType type) { m_keyPoints[type].clear(); }
    void ClearSamplePoints(KeyType type) { m_samplePoints[type].clear(); }

protected:
    void loadKeys(const XMLIO::CINode& clip, int flags);
    // Assigns a fresh object over this part of the clip, which empties the tables and the editor's
    // points alike; members of a derived class keep their values.
    void clearKeys() { *this = {}; }

private:
    void loadEditorData(KeyType type, const XMLIO::CINode& table);

    std::array<KeyPoints, KeyTypeCount> m_keyPoints;
    std::array<SamplePoints, KeyTypeCount> m_samplePoints;
};

} // namespace Lorivane
