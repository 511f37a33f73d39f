/*
 * Reads a sprite model from the files in its folder and answers lookups in it. Loading takes
 * actions, layers and sounds in turn and stops at the first part that fails; each layer reads its
 * own component list on the way. Lookups of actions pass through the references first, and the
 * heights of mounts are read apart from the rest, on the first request.
 */
#include "engine/world/sprite/model.h"

#include "base/log.h"
#include "base/utf8.h"
#include "engine/base/bounded.h"
#include "engine/core/engine_base.h"
#include "engine/io/file_io_manager.h"
#include "engine/io/resource_document.h"

namespace Lorivane {
namespace {

using XMLIO::CINode;

ModelLayer readLayer(const CINode& element)
{
    constexpr int kRideBit = 1, kEffectBit = 2;

    // The type is a set of bits: 3 sets both flags, 2 only the effect. A mount layer can also be
    // marked by ride="true" alone.
    const int type = element.GetIntAttribute(L"type");
    return {element.GetAttribute(L"name"), element.GetAttribute(L"des"),
            (type & kRideBit) || element.attribute(L"ride") == L"true", (type & kEffectBit) != 0};
}

std::vector<SpriteSoundParam> readSounds(const CINode& action)
{
    constexpr int kMostSounds = 10;

    // A negative count gives no sounds and a count of 12 gives ten, so the attributes run from su0
    // to su9 at most.
    std::vector<SpriteSoundParam> sounds(std::clamp(action.GetIntAttribute(L"count"), 0, kMostSounds));
    for (size_t index = 0; index < sounds.size(); ++index) {
        const std::wstring digit = std::to_wstring(index);
        // An index without its "su" attribute keeps a default entry, so that the later sounds hold
        // their places.
        if (const auto name = action.findAttribute(L"su" + digit))
            sounds[index] = {std::wstring(*name), static_cast<uint8_t>(action.GetIntAttribute(L"vo" + digit)),
                             static_cast<uint8_t>(action.GetIntAttribute(L"fr" + digit))};
    }
    return sounds;
}

} // namespace

bool refuseSpriteFile(const std::wstring& path)
{
    base::log(base::LogPriority::Warning, "main", "The sprite file " + base::toUtf8(path) + " is missing or damaged.");
    return false;
}

bool XModel::load(EngineBase& engine)
{
    return loadActions(engine) && loadLayers(engine) && loadSounds(engine);
}

bool XModel::loadActions(EngineBase& engine)
{
    const std::wstring actionFolder = folder() + L"action/", path = actionFolder + L"action.lmx";
    const ResourceDocument list(engine, path);
    // A list that wasn't read leaves the model without actions; one that was read but has no root
    // fails the load.
    if (list.wasRead() && !list.root())
        return refuseSpriteFile(path);

    for (const CINode element : list.root().children()) {
        const std::wstring action = element.GetAttribute(L"name");
        if (element.name() != L"action" || action.empty())
            continue;
        if (const std::wstring_view ref = element.attribute(L"ref"); !ref.empty()) {
            // The last reference of a name wins, whereas the first definition that loads stays.
            // The target isn't checked here.
            actionRefs[action] = ref;
        } else if (const auto [entry, isNew] = actions.try_emplace(action); isNew) {
            const std::wstring file = actionFolder + action + L".act";
            if (!engine.GetFileIOManager()->LoadPObject(file, entry->second)) {
                refuseSpriteFile(file);
                // The action was read straight into the map, so a failed one has to be taken out
                // or findAction would return it.
                actions.erase(entry);
            }
        }
    }
    return true;
}

bool XModel::loadLayers(EngineBase& engine)
{
    constexpr int kHighestId = 7;

    const std::wstring path = folder() + L"layerdef.lmx";
    const ResourceDocument definition(engine, path);
    std::map<int, ModelLayer> byId;
    // Ids outside 1 to 7 are passed over, and of two layers with the same id the later one counts.
    for (const CINode element : definition.root().children())
        if (const int id = element.GetIntAttribute(L"id"); element.name() == L"layer" && id >= 1 && id <= kHighestId)
            byId[id] = readLayer(element);
    // The ids must run from 1 without a gap. As they are distinct and at least 1, it is enough
    // that the highest equals their number: 1, 2, 3 passes, while 1, 2, 4 has three entries and is
    // refused.
    if (byId.empty() || byId.rbegin()->first != std::ssize(byId))
        return refuseSpriteFile(path);

    components.resize(byId.size());
    for (auto& [id, layer] : byId) {
        // loadComponents takes the layer's name from `layers`, so the layer must be added before
        // the call. Id 1 becomes index 0.
        layers.push_back(std::move(layer));
        if (!loadComponents(engine, id - 1))
            return false;
    }
    return true;
}

bool XModel::loadComponents(EngineBase& engine, int layer)
{
    const std::wstring& layerName = layers[layer].name;
    const std::wstring layerFolder = folder() + layerName + L'/', path = layerFolder + layerName + L".lmx";
    const ResourceDocument list(engine, path);
    // Only elements whose tag is the layer's own name count, and the first of two components with
    // the same name stays.
    for (const CINode element : list.root().children())
        if (const std::wstring component = element.GetAttribute(L"name");
            element.name() == layerName && !component.empty())
            components[layer].try_emplace(component, engine, layer, layerFolder, component,
                                          element.GetAttribute(L"linkname"));
    // Unlike the list of actions, this one is required: without a root the whole model fails.
    return list.root() || refuseSpriteFile(path);
}

bool XModel::loadSounds(EngineBase& engine)
{
    const std::wstring path = folder() + L"sound.lmx";
    const ResourceDocument list(engine, path);
    // Sounds are optional: an unread file passes and leaves the key at -1.
    if (!list.root())
        return !list.wasRead() || refuseSpriteFile(path);

    soundParam.key = list.root().GetIntAttribute(L"key");
    for (const CINode component : list.root().children()) {
        if (!component.findAttribute(L"name"))
            continue;
        auto& byAction = soundParam.sounds[component.GetAttribute(L"name")];
        for (const CINode action : component.children())
            if (auto sounds = readSounds(action); action.findAttribute(L"an") && !sounds.empty())
                byAction[action.GetAttribute(L"an")] = std::move(sounds);
    }
    return true;
}

std::map<std::wstring, int>& XModel::horseHeights(EngineBase& engine)
{
    if (!m_horseHeights) {
        // Put in place before the file is read, so that a file without usable entries gives an
        // empty table and isn't read again.
        m_horseHeights.emplace();
        const ResourceDocument table(engine, folder() + L"horseheight.lmx");
        for (const CINode mount : table.root().children())
            if (mount.findAttribute(L"name"))
                (*m_horseHeights)[mount.GetAttribute(L"name")] = toInt(mount.GetIntAttribute(L"height"));
    }
    return *m_horseHeights;
}

void XModel::tellMissing(const std::string& kind, const std::wstring& asked)
{
    const std::string missing = kind + " '" + base::toUtf8(asked) + "'";
    // The kind is part of the stored text, so an action and a component of the same name are
    // logged separately.
    if (!asked.empty() && m_told.insert(missing).second)
        base::log(base::LogPriority::Warning, "main", "The sprite " + base::toUtf8(name) + " has no " + missing + ".");
}

// Follows one reference only, not a chain of them. An unknown name comes back as the argument
// itself, so the result must not outlive the string passed in.
const std::wstring& XModel::resolve(const std::wstring& action) const
{
    const auto ref = actionRefs.find(action);
    return ref == actionRefs.end() ? action : ref->second;
}

// The pair lies in the map, so its first member is the defined name and not the one asked for.
const NamedAction* XModel::findAction(const std::wstring& action) const
{
    const auto found = actions.find(resolve(action));
    return found == actions.end() ? nullptr : &*found;
}

Component* XModel::findComponent(int layer, const std::wstring& component)
{
    if (!hasLayer(layer))
        return nullptr;
    const auto found = components[layer].find(component);
    return found == components[layer].end() ? nullptr : &found->second;
}

} // namespace Lorivane
