#pragma once

#include "base/life.h"
#include "protocol/common_records.h"

#include <list>
#include <map>
#include <memory>
#include <vector>

// What an item knows besides its row: the server's record, and by its kind the data that its tips show.

namespace kestal::gsp::item {
struct CItemAttr;
}

/// A cell's address. The table type is a bag type, or the number of a dialog's table that mirrors a bag.
struct stObjLocation {
    int position = 0;
    int tableType = 0;

    auto operator<=>(const stObjLocation&) const = default;
};

struct tObject : base::Life {
    virtual ~tObject() = default;
    virtual std::unique_ptr<tObject> Clone() const = 0;

    /// Decodes the server's tips data. What lies beyond the end of the data keeps its value.
    void MakeTips(const GNET::OctetsStream& tips);
    bool IsNeedRequireData() const { return bNeedRequireData; }
    void SetNeedRequireData(bool needed) { bNeedRequireData = needed; }

    kestal::gsp::Item data;
    stObjLocation loc;
    bool bNeedRequireData = true;

protected:
    /// Throws where the data ends.
    virtual void read(const GNET::OctetsStream&) {}
    /// Works out what follows from the values, however many were read.
    virtual void derive() {}
};

/// The data object for an item of that row, filled from the tables; null for a kind that has none.
std::unique_ptr<tObject> makeItemObject(const kestal::gsp::item::CItemAttr& row, int tableType);

template <class Self, class Base = tObject>
struct ItemObject : Base {
    std::unique_ptr<tObject> Clone() const override { return std::make_unique<Self>(static_cast<const Self&>(*this)); }
};

struct NamedEffects {
    std::vector<int> effects;
    std::vector<std::wstring> effectNames;
};

struct PetItemObject : ItemObject<PetItemObject>, NamedEffects {};
struct GemObject : ItemObject<GemObject>, NamedEffects {};

/// What food and drugs share.
struct ConsumableObject : tObject {
    std::wstring description;
    std::vector<int> effects;
    int quality = 0;

protected:
    void readQuality(const GNET::OctetsStream& tips);
};

struct FoodObject : ConsumableObject {
    /// The copy never asks for data.
    std::unique_ptr<tObject> Clone() const override;

protected:
    void read(const GNET::OctetsStream& tips) override;
};

struct DrugObject : ItemObject<DrugObject, ConsumableObject> {
protected:
    void read(const GNET::OctetsStream& tips) override;
};

/// A drug that is a store to draw from.
struct ResumeObject : ItemObject<ResumeObject, DrugObject> {
    int value = 0;

protected:
    void read(const GNET::OctetsStream& tips) override { tips >> value; }
};

struct DimarmObiect : ItemObject<DimarmObiect> {
    int value = 100;
    int effect = 0;

protected:
    void read(const GNET::OctetsStream& tips) override;
};

struct GroceryObject : ItemObject<GroceryObject> {
    std::wstring description;
    // Of a fly flag and its like.
    int usesLeft = 0;
    int suppliesLeft = 0;
    // Where a treasure lies.
    int mapid = 0;
    int x = 0;
    int y = 0;
    int npcid = 0;
    // Of a feast's dish.
    std::wstring name;
    int64_t time = 0;
    // Of an antique; 0 until the data has come.
    int grade = 0;

protected:
    void read(const GNET::OctetsStream& tips) override;
};

struct EquipRelativeObject : ItemObject<EquipRelativeObject> {
    int equiptype = 0; ///< what a drawing makes
    std::wstring description;
};

struct TaskObject : ItemObject<TaskObject> {
    std::wstring progressText;
    int progressTime = 0; ///< seconds
    std::wstring description;
    // Where the guide's notes lead.
    int mapid = 0;
    int x = 0;
    int y = 0;

protected:
    void read(const GNET::OctetsStream& tips) override;
};

struct PetStarObject : ItemObject<PetStarObject> {
protected:
    void read(const GNET::OctetsStream&) override { bNeedRequireData = false; }
};

struct PetSoulObject : ItemObject<PetSoulObject> {
protected:
    void read(const GNET::OctetsStream& tips) override;
};

struct plusEffect {
    int attribute = 0;
    int value = 0;
    int level = 0;
};

struct EquipObject : ItemObject<EquipObject> {
    // Values of `specialType`.
    static constexpr int kForAnyBeginner = 410005;
    static constexpr int kFlawless = 410006;
    static constexpr int kExtraHole = 410007;
    static constexpr int kPrecious = 410012;

    /// Takes the requirements and base attributes from the tables.
    void LoadEffects(int baseId);
    const std::map<int, int>& GetBaseEffec() const { return baseAttributes; }
    const std::list<int>& GetGemlist() const { return gems; }
    const std::map<int, int>& GetGemAttributeMap() const { return gemAttributes; }

    int identified = 0;
    int repairFailures = 0;
    int skill = 0;
    int specialType = 0;
    int secondSkill = 0;
    std::wstring producer;
    int storedValue = 0;
    int sexNeed = 0;           ///< 0: any
    std::vector<int> roleNeed; ///< creation shapes; empty: any
    std::map<int, plusEffect> extendedProperties;
    std::list<int> gems; ///< base ids
    int crystalnum = 0;  ///< stars
    int crystalprogress = 0;
    int starRate = 0; ///< percent
    int blesslv = 0;
    // By effect type.
    std::map<int, int> baseAttributes;
    std::map<int, int> gemAttributes;
    std::map<int, int> starAttributes;

protected:
    void read(const GNET::OctetsStream& tips) override;
    void derive() override;
};
