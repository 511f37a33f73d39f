#pragma once

#include "engine/base/bounded.h"
#include "engine/world/sprite/model.h"

namespace Lorivane {

/// The types that actions belong to, by "/sprite/acttype.lmx".
class ActionType {
public:
    bool Load(EngineBase& engine);
    /// Bit n - 1 for each type n.
    uint16_t GetActionType(const std::wstring& action) const;
    const std::map<uint8_t, std::wstring>& descriptions() const { return m_descriptions; }

private:
    std::map<std::wstring, uint16_t> m_types;
    std::map<uint8_t, std::wstring> m_descriptions;
};

/// The models that "/sprite/models.lmx" lists. Asked about one it doesn't know, it answers as for an empty model;
/// told to change one, it answers false. Changes live in memory only. GL thread only.
class SpriteManager {
public:
    using Name = const std::wstring&;

    explicit SpriteManager(EngineBase* engine) : m_engine(*engine) {}

    // The engine has the models loaded in batches while it starts.
    /// Reads the list of models. Those it could make out are pending even when it answers false.
    bool PreInit();
    size_t pendingModelCount() const { return m_pending.size(); }
    /// Loads pending models; the range may reach past the last. Bit i is set when model `first` + i has failed.
    uint64_t Init(unsigned first, unsigned count);
    bool PostInit();

    /// Null when there is none. Good as long as the manager.
    XModel* findModel(Name model);
    const ActionType& actionTypes() const { return m_actionTypes; }

    /// By the name that it is defined under, which `GetActionRef` tells.
    Action* GetAction(Name model, Name action);
    std::wstring GetActionRef(Name model, Name action) const;
    Component* GetComponent(Name model, int layer, Name component);
    QZBase GetBase(Name model) const { return modelOrEmpty(model).base; }
    CPOINT GetEffectPos(Name model) const { return modelOrEmpty(model).effectPos; }
    int GetTitlePos(Name model) const { return modelOrEmpty(model).titlePos; }
    int GetWaterSurfaceType(Name model) const { return modelOrEmpty(model).surfaceType; }
    std::wstring GetModelDes(Name model) const { return modelOrEmpty(model).description; }
    const ModelSoundParam& GetSoundParam(Name model) const { return modelOrEmpty(model).soundParam; }
    int GetHorseHeight(Name model, Name mount);

    int GetLayerCount(Name model) const { return static_cast<int>(modelOrEmpty(model).layers.size()); }
    std::wstring GetLayerName(Name model, int layer) const { return layerOrUnknown(model, layer).name; }
    std::wstring GetLayerDes(Name model, int layer) const { return layerOrUnknown(model, layer).description; }
    bool GetLayerRideEnable(Name model, int layer) const { return layerOrUnknown(model, layer).rideEnabled; }
    bool GetLayerEffectEnable(Name model, int layer) const { return layerOrUnknown(model, layer).effectEnabled; }

    std::vector<std::wstring> DumpModelNames() const;
    std::vector<std::wstring> DumpAction(Name model) const;
    std::vector<std::wstring> DumpComponent(Name model, int layer) const;
    std::map<std::wstring, std::wstring> DumpActionRefMap(Name model) const { return modelOrEmpty(model).actionRefs; }
    /// The frame counts of the actions that have an animation of their own.
    std::map<std::wstring, int> DumpBaseAction(Name model) const;

    /// Takes no name twice and no model without layers. The answer is that of `SaveModels`.
    bool AddModel(Name model, Name description, const std::vector<ModelLayer>& layers);
    /// False when the name is taken.
    bool AddAction(Name model, Name name, const Action& action);
    /// False when it is not.
    bool SetAction(Name model, Name name, const Action& action);
    bool SetActionRefMap(Name model, const std::map<std::wstring, std::wstring>& refs);
    bool SetEffectPos(Name model, const CPOINT& position) { return set(model, &XModel::effectPos, position); }
    bool SetTitlePos(Name model, int position) { return set(model, &XModel::titlePos, toInt(position)); }
    bool SetWaterSurfaceType(Name model, int type) { return set(model, &XModel::surfaceType, type); }
    /// With `rotate` the foot line becomes the widest diagonal of the patch of ground that it spans.
    bool SetBase(Name model, const QZBase& base, bool rotate);
    /// Answers false, as it isn't saved.
    bool SetHorseHeight(Name model, Name mount, int height);

    // The packages cannot be written to.
    bool SaveModels() const { return false; }
    bool SaveActions(Name) const { return false; }
    bool SaveBase(Name model) const { return m_models.contains(model); }
    bool SaveSoundParam(Name model) const { return m_models.contains(model); }
    bool SaveLayerConfig(Name model) const { return m_models.contains(model); }

    /// The kind of sound that goes with an action; 0 unless set.
    std::map<std::wstring, unsigned char> actionSoundTypes;

private:
    const XModel& modelOrEmpty(Name model) const;
    const ModelLayer& layerOrUnknown(Name model, int layer) const;

    template <class Value>
    bool set(Name model, Value XModel::*field, const Value& value)
    {
        XModel* found = findModel(model);
        if (found)
            found->*field = value;
        return found;
    }

    EngineBase& m_engine;
    ActionType m_actionTypes;
    std::map<std::wstring, std::unique_ptr<XModel>> m_models;
    std::vector<std::unique_ptr<XModel>> m_pending;
};

} // namespace Lorivane
