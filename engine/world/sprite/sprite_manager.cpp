/*
 * Turns the list of models into loaded ones and then answers questions about them by name.
 * `PreInit` reads the list into pending models, `Init` loads ranges of these and files the
 * successes under their names, and `PostInit` drops the rest and reads the action types; they must
 * run in this order. Afterwards the lookups go two ways: `findModel` gives null for an unknown
 * name and serves the changes, while `modelOrEmpty` gives a shared empty model, so that plain
 * questions need no test.
 */
#include "engine/world/sprite/sprite_manager.h"

#include "base/log.h"
#include "base/utf8.h"
#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/io/resource_document.h"

namespace Lorivane {
namespace {

using XMLIO::CINode;

template <class Map>
std::vector<std::wstring> namesIn(const Map& map)
{
    std::vector<std::wstring> names;
    for (const auto& entry : map)
        names.push_back(entry.first);
    return names;
}

// Takes over just what the list itself says; the remainder comes with `XModel::load` in `Init`.
std::unique_ptr<XModel> announcedModel(const CINode& element)
{
    const auto number = [&](std::wstring_view attribute, int fallback = 0) {
        return toInt(element.GetIntAttribute(attribute, fallback));
    };
    auto model = std::make_unique<XModel>();
    model->name = element.GetAttribute(L"name");
    model->description = element.GetAttribute(L"des");
    model->titlePos = number(L"titlepos");
    model->effectPos = {number(L"efctPosX"), number(L"efctPosY")};
    model->surfaceType = number(L"surfacetype");
    // Bound by reference, so the assignments below write into the model. Each x falls back to the
    // value that a new model has, read before it is overwritten; each y falls back to 0.
    auto& [left, right] = model->base;
    left = {number(L"blx", left.x), number(L"bly")};
    right = {number(L"brx", right.x), number(L"bry")};
    return model;
}

QZBase bounded(const QZBase& base)
{
    const auto& [a, b] = base;
    return {{toInt(a.x), toInt(a.y)}, {toInt(b.x), toInt(b.y)}};
}

// Takes the two points as opposite corners of a parallelogram whose sides run 1.60033 across for
// each 1 down or up, and picks its leftmost and rightmost corners. From (0, -40) and (0, 40) the
// other corners are (-64, 0) and (64, 0), and these become the line. A level line keeps its ends.
QZBase widestDiagonal(const QZBase& base)
{
    constexpr float kSlant = 1.60033f; // The tangent of 58 degrees.

    const auto [a, b] = base;
    // The two missing corners mirror each other through the midpoint: negating the slant flips
    // both offsets.
    const auto corner = [&](float slant) {
        return CPOINT((a.x + b.x) / 2 + toInt((a.y - b.y) * slant * 0.5f),
                      (a.y + b.y) / 2 + toInt((a.x - b.x) / (2 * slant)));
    };
    // Starting from the given line, the loop ends with the smallest x in `basePoint1` and the
    // largest in `basePoint2`, even if the ends came in the other order. On a tie the point found
    // earlier stays.
    QZBase widest = base;
    for (const CPOINT point : {a, corner(kSlant), b, corner(-kSlant)}) {
        if (point.x < widest.basePoint1.x)
            widest.basePoint1 = point;
        if (point.x > widest.basePoint2.x)
            widest.basePoint2 = point;
    }
    return widest;
}

} // namespace

bool ActionType::Load(EngineBase& engine)
{
    // As many types as `uint16_t` has bits. Descriptions are kept for ids outside 1 to 16 too, but
    // such types give their actions no bit.
    constexpr int kHighestId = 16;

    const ResourceDocument list(engine, L"/sprite/acttype.lmx");
    for (const CINode type : list.root().children()) {
        const auto id = static_cast<uint8_t>(type.GetIntAttribute(L"id"));
        if (type.findAttribute(L"des"))
            m_descriptions[id] = type.GetAttribute(L"des");
        // An action may stand under several types and gathers their bits: under 1 and 3 it gets 1
        // | 4 = 5.
        for (const CINode action : type.children())
            if (action.findAttribute(L"name") && id >= 1 && id <= kHighestId)
                m_types[action.GetAttribute(L"name")] |= 1 << (id - 1);
    }
    return bool(list.root());
}

// 0 means that the action belongs to no type or isn't listed.
uint16_t ActionType::GetActionType(const std::wstring& action) const
{
    const auto found = m_types.find(action);
    return found == m_types.end() ? 0 : found->second;
}

bool SpriteManager::PreInit()
{
    const std::wstring path = L"/sprite/models.lmx";
    const ResourceDocument list(m_engine, path);
    // A repeated call starts the pending list afresh, but models already loaded stay and make
    // their names count as taken.
    m_pending.clear();
    // `refuseSpriteFile` is called only if the list has no root, and its answer then becomes the
    // starting value.
    bool sound = list.root() || refuseSpriteFile(path);
    for (const CINode element : list.root().children()) {
        if (element.name() != L"model")
            continue;
        auto model = announcedModel(element);
        // The first test that applies names the fault, so an element with neither name nor
        // description is logged for its name. A faulty element is left out and the others still go
        // on to loading.
        const char* fault = model->name.empty()              ? "has no \"name\""
                            : model->description.empty()     ? "has no \"des\""
                            : m_models.contains(model->name) ? "is there already"
                                                             : nullptr;
        if (!fault) {
            m_pending.push_back(std::move(model));
            continue;
        }
        sound = false;
        base::log(base::LogPriority::Warning, "main",
                  "The model \"" + base::toUtf8(model->name) + "\" of " + base::toUtf8(path) + ' ' + fault + '.');
    }
    return sound;
}

// The answer has 64 bits, so ask for at most 64 models at a time. With 12 pending, `Init(10, 4)`
// tries 10 and 11; if just 11 fails, the answer is 2.
uint64_t SpriteManager::Init(unsigned first, unsigned count)
{
    uint64_t failed = 0, bit = 1;
    // Comparing the distance from `first` avoids the sum `first + count`, which could wrap around.
    for (size_t index = first; index < m_pending.size() && index - first < count; ++index, bit <<= 1) {
        // Moving out leaves a null in the slot, so the indices of the other models hold for later
        // batches. A slot that was used before counts as failed, and a model that doesn't load is
        // destroyed here.
        if (std::unique_ptr<XModel> model = std::move(m_pending[index]); model && model->load(m_engine))
            m_models[model->name].swap(model);
        else
            failed |= bit;
    }
    return failed;
}

bool SpriteManager::PostInit()
{
    m_pending.clear();
    m_actionTypes.Load(m_engine);
    return true;
}

XModel* SpriteManager::findModel(Name model)
{
    const auto found = m_models.find(model);
    return found == m_models.end() ? nullptr : found->second.get();
}

// The empty model is static, so references into the answer stay good even for an unknown name.
const XModel& SpriteManager::modelOrEmpty(Name model) const
{
    static const XModel kEmpty;
    const auto found = m_models.find(model);
    return found == m_models.end() ? kEmpty : *found->second;
}

const ModelLayer& SpriteManager::layerOrUnknown(Name model, int layer) const
{
    static const ModelLayer kUnknown{L"unknown", L"未知"};
    const XModel& found = modelOrEmpty(model);
    return found.hasLayer(layer) ? found.layers[layer] : kUnknown;
}

// Follows no references between actions: resolve the name by `GetActionRef` first. The pointer
// leads into the model's own map.
Action* SpriteManager::GetAction(Name model, Name action)
{
    XModel* found = findModel(model);
    return found && found->actions.contains(action) ? &found->actions.at(action) : nullptr;
}

std::wstring SpriteManager::GetActionRef(Name model, Name action) const
{
    // Tested first, so that an unknown model gives an empty name, not whatever an empty model
    // would make of the action.
    return m_models.contains(model) ? modelOrEmpty(model).resolve(action) : std::wstring();
}

Component* SpriteManager::GetComponent(Name model, int layer, Name component)
{
    XModel* found = findModel(model);
    return found ? found->findComponent(layer, component) : nullptr;
}

int SpriteManager::GetHorseHeight(Name model, Name mount)
{
    XModel* found = findModel(model);
    return found ? found->horseHeights(m_engine)[mount] : 0;
}

std::vector<std::wstring> SpriteManager::DumpModelNames() const
{
    return namesIn(m_models);
}

std::vector<std::wstring> SpriteManager::DumpAction(Name model) const
{
    return namesIn(modelOrEmpty(model).actions);
}

std::vector<std::wstring> SpriteManager::DumpComponent(Name model, int layer) const
{
    const XModel& found = modelOrEmpty(model);
    return found.hasLayer(layer) ? namesIn(found.components[layer]) : std::vector<std::wstring>();
}

std::map<std::wstring, int> SpriteManager::DumpBaseAction(Name model) const
{
    std::map<std::wstring, int> frameCounts;
    for (const auto& [name, action] : modelOrEmpty(model).actions)
        if (!action.IsInd())
            frameCounts[name] = action.GetFrameCount();
    return frameCounts;
}

bool SpriteManager::AddModel(Name model, Name description, const std::vector<ModelLayer>& layers)
{
    if (m_models.contains(model) || layers.empty())
        return false;
    // The model is entered before `SaveModels` is asked and stays whatever that answers. Use
    // `findModel` to learn whether it is there.
    XModel& added = *(m_models[model] = std::make_unique<XModel>());
    added.name = model;
    added.description = description;
    added.layers = layers;
    // One set of components per layer, as `DumpComponent` indexes them by layer once `hasLayer`
    // agrees.
    added.components.resize(layers.size());
    return SaveModels();
}

bool SpriteManager::AddAction(Name model, Name name, const Action& action)
{
    XModel* found = findModel(model);
    // `try_emplace` leaves an action that is already there untouched.
    return found && found->actions.try_emplace(name, action).second;
}

bool SpriteManager::SetAction(Name model, Name name, const Action& action)
{
    Action* found = GetAction(model, name);
    if (found)
        *found = action;
    return found;
}

bool SpriteManager::SetActionRefMap(Name model, const std::map<std::wstring, std::wstring>& refs)
{
    return set(model, &XModel::actionRefs, refs);
}

bool SpriteManager::SetBase(Name model, const QZBase& base, bool rotate)
{
    return set(model, &XModel::base, rotate ? bounded(widestDiagonal(bounded(base))) : bounded(base));
}

bool SpriteManager::SetHorseHeight(Name model, Name mount, int height)
{
    if (XModel* found = findModel(model))
        found->horseHeights(m_engine)[mount] = toInt(height);
    return false;
}

} // namespace Lorivane
