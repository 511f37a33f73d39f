/*
 * Reads a clip's key tables from XML and carries out the operations that name a table by its
 * `KeyType`. Both go through `withTable`, which turns the type into the member, while
 * `forEachTableElement` turns element names into types. Editor points are read in a second pass,
 * and only when the flags ask for them.
 */
#include "engine/effect/clip_keys.h"

#include "xmlio/node.h"

namespace Lorivane {
namespace {

using KeyType = AbstractEffectClip::KeyType;
using XMLIO::CINode;

// The tables differ in type, so the action must be generic and return the same type for each. A
// const clip hands it const tables. Any value without a case of its own ends up at `divideKeys`.
template <class Clip, class Action>
auto withTable(Clip& clip, KeyType type, Action action)
{
    switch (type) {
    case Clip::PosKey: return action(clip.posKeys);
    case Clip::ScaleKey: return action(clip.scaleKeys);
    case Clip::RotationKey: return action(clip.rotationKeys);
    case Clip::AlphaKey: return action(clip.alphaKeys);
    case Clip::ColorKey: return action(clip.colorKeys);
    default: return action(clip.divideKeys);
    }
}

/// Visits the children that are named after a key table.
template <class Visit>
void forEachTableElement(const CINode& parent, Visit visit)
{
    // The position in `KEY_NAMES` is the type: `alpha_keys` is found at index 3, which is
    // `AlphaKey`. Elements with other names are skipped.
    const auto& names = AbstractEffectClip::KEY_NAMES;
    for (const CINode child : parent.children())
        if (const auto name = std::ranges::find(names, child.name()); child.isElement() && name != names.end())
            visit(static_cast<KeyType>(name - names.begin()), child);
}

FPOINT pointOf(const CINode& element, std::wstring_view x, std::wstring_view y)
{
    return FPOINT(element.GetFloatAttribute(x), element.GetFloatAttribute(y));
}

} // namespace

int AbstractEffectClip::GetKeyCount(KeyType type) const
{
    return withTable(*this, type, [](const auto& table) { return table.count(); });
}

bool AbstractEffectClip::RemoveKey(KeyType type, int index)
{
    return withTable(*this, type, [index](auto& table) { return table.Remove(index); });
}

void AbstractEffectClip::RemoveKeys(KeyType type)
{
    withTable(*this, type, [](auto& table) { table.clear(); });
}

bool AbstractEffectClip::GetColorKeyValue(int index, float& frame, QZCOLOR& color) const
{
    // The table keeps colours as four factors, so they are converted on the way out. `color` stays
    // untouched if there is no such key.
    QZVECTOR4 factors;
    if (!colorKeys.get(index, frame, factors))
        return false;
    color = QZCOLOR(factors);
    return true;
}

void AbstractEffectClip::loadKeys(const CINode& clip, int flags)
{
    forEachTableElement(clip, [this](KeyType type, const CINode& element) {
        withTable(*this, type, [&element](auto& table) { table << element; });
    });
    if (!(flags & LoadEditorData))
        return;
    // The groups inside `TOOLS_DATA` bear the same names as the key tables, so the same visitor
    // finds their types.
    for (const CINode child : clip.children())
        if (child.name() == L"TOOLS_DATA")
            forEachTableElement(child, [this](KeyType type, const CINode& table) { loadEditorData(type, table); });
}

void AbstractEffectClip::loadEditorData(KeyType type, const CINode& table)
{
    // Points are appended in document order to those already there; `clearKeys` is what empties
    // the lists.
    for (const CINode point : table.children()) {
        if (!point.isElement())
            continue;
        if (point.name() == L"tools_key_point")
            m_keyPoints[type].push_back(
                {{pointOf(point, L"key_point_x0", L"key_point_y0"), pointOf(point, L"key_point_x1", L"key_point_y1"),
                  pointOf(point, L"key_point_x2", L"key_point_y2")},
                 point.GetIntAttribute(L"t")});
        else if (point.name() == L"tools_sample_point")
            m_samplePoints[type].push_back(
                {point.GetIntAttribute(L"id"), static_cast<float>(point.GetFloatAttribute(L"scalar"))});
    }
}

} // namespace Lorivane
