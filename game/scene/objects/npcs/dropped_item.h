#pragma once

#include "game/scene/objects/scene_object.h"

namespace kestal::gsp::move {
struct PickUpItem;
}

/// Something on the ground to pick up. A row of CNPCConfig gives it its model and name.
class CDroptItem : public CSceneObject {
public:
    /// False for an unknown row or model.
    bool SetAttribute(const kestal::gsp::move::PickUpItem& item);
    int GetBaseID() const { return m_baseId; }
    std::wstring GetName() const override { return m_itemName; }
    bool IsQingGongHuiItem() const { return m_baseId >= 11456 && m_baseId <= 11459; }
    bool CanPickedUp() const override { return true; }
    void Run(int, int) override {}
    /// It shows no name.
    void ReloadNameTexture() override {}

private:
    int m_baseId = 0;
    std::wstring m_itemName;
};
