/*
 * Turns a row of the item tables into the data object of its kind, and later fills that object
 * from the server's tips. makeItemObject picks the class, and the tables supply what they know at
 * once; bNeedRequireData then says whether the server still has to be asked. MakeTips runs the
 * kind's read, which may stop anywhere by an exception, and afterwards derive, which works from
 * whatever was read. Several read methods choose their fields by data.id, so the id must be in
 * place before any tips are decoded.
 */
#include "game/role/items/item_objects.h"

#include "base/string_builder.h"
#include "config/item.h"
#include "config/rules/items.h"
#include "game/role/data/attributes.h"
#include "game/role/items/item_cells.h"
#include "game/role/items/item_type.h"

using namespace kestal::gsp;
using GNET::OctetsStream;

namespace {

bool isPetSoul(const item::CItemAttr& row)
{
    // The three listed types end in the digit 7, so by their first type alone they would become
    // EquipRelativeObject. That is why makeItemObject asks this before it looks at the kind.
    return isUntypedPetSoul(row.id) || row.itemtypeid == 0x177 || row.itemtypeid == 0x277 || row.itemtypeid == 0x377;
}

const item::CFoodAndDrugEffect& consumableRow(int baseId)
{
    return item::GetCFoodAndDrugEffectTableInstance().getRecorder(baseId);
}

bool isFoodWithQuality(int baseId)
{
    // The same test decides in objectByKind whether to ask for data and in FoodObject::read
    // whether to decode it, so the two must stay in step.
    return baseId <= 32013 && baseId != 32000;
}

bool isDrugWithQuality(int baseId)
{
    return consumableRow(baseId).level >= 3 && baseId != 33040;
}

/// In tips data a character takes four bytes, the lowest first.
std::wstring readText(const OctetsStream& tips)
{
    GNET::Octets bytes;
    tips >> bytes;
    std::wstring text;
    // Bytes 41 00 00 00 give the letter A. A tail shorter than four bytes is dropped: ten bytes
    // hold two characters. Zero, surrogates and codes above 0x10FFFF are skipped without ending
    // the text.
    for (base::ByteView rest = bytes.view(); rest.size() >= 4; rest = rest.subspan(4)) {
        const auto code = base::loadLE<uint32_t>(rest.data());
        if (code != 0 && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF))
            text += static_cast<wchar_t>(code);
    }
    return text;
}

template <class Object, class Row>
std::unique_ptr<tObject> withNamedEffects(const Row& row)
{
    auto object = std::make_unique<Object>();
    // The tables hold all that these kinds show, so there is nothing to ask the server for.
    object->bNeedRequireData = false;
    object->effects = row.effect;
    for (const int type : row.effecttype)
        object->effectNames.push_back(item::GetCEffectTypeTableInstance().getRecorder(type).effectname);
    return object;
}

template <class Object>
std::unique_ptr<Object> consumable(int baseId, bool needsData)
{
    auto object = std::make_unique<Object>();
    object->bNeedRequireData = needsData;
    object->effects = consumableRow(baseId).effect;
    return object;
}

std::unique_ptr<tObject> objectByKind(int id, int itemType, int tableType)
{
    // Only the lowest hexadecimal digit chooses the kind: 0x143 is a drug, and its second digit,
    // 4, then makes it a ResumeObject, while 0x133 becomes a plain DrugObject.
    switch (firstTypeOf(itemType)) {
    case eItemTypePet: return withNamedEffects<PetItemObject>(item::GetCPetItemEffectTableInstance().getRecorder(id));
    case eItemTypeGem: return withNamedEffects<GemObject>(item::GetCGemEffectTableInstance().getRecorder(id));
    case eItemTypeFood: {
        auto food = consumable<FoodObject>(id, isFoodWithQuality(id));
        // Food with a quality gets its description in readQuality, together with the quality.
        if (!food->bNeedRequireData)
            food->description = consumableRow(id).effectdescribe;
        return food;
    }
    case eItemTypeDrug:
        if (isResumeDrug(itemType))
            return consumable<ResumeObject>(id, true);
        // The table type only decides whether to ask. DrugObject::read goes by the id alone, so
        // tips that do arrive are still decoded with their quality.
        return consumable<DrugObject>(id, isDrugWithQuality(id) && tableType != TableType::kPlainDrugs);
    case eItemTypeDimarm: {
        auto dimarm = std::make_unique<DimarmObiect>();
        dimarm->effect = item::GetCDimarmEffectTableInstance().getRecorder(id).effect;
        return dimarm;
    }
    case eItemTypeGrocery: {
        auto grocery = std::make_unique<GroceryObject>();
        grocery->description = item::GetCGroceryEffectTableInstance().getRecorder(id).effect;
        // These are the groceries for which GroceryObject::read has fields to decode; a new branch
        // there needs its ids here as well.
        grocery->bNeedRequireData = kTreasureMaps.has(id) || kFlyFlags.has(id) || id == kDiggingSpade ||
                                    kCountedGoods.has(id) || kFeastDishes.has(id) || isAntiqueItem(itemType);
        return grocery;
    }
    case eItemTypeEquipRelative: {
        auto material = std::make_unique<EquipRelativeObject>();
        material->bNeedRequireData = false;
        material->equiptype = item::GetCEquipRelativeTableInstance().getRecorder(id).equiptype;
        return material;
    }
    case eItemTypeEquip: {
        auto equipment = std::make_unique<EquipObject>();
        equipment->LoadEffects(id);
        return equipment;
    }
    case eItemTypeTask: {
        const auto& row = item::GetCTaskRelativeTableInstance().getRecorder(id);
        auto task = std::make_unique<TaskObject>();
        task->bNeedRequireData = false;
        task->progressText = row.readtext;
        task->progressTime = row.readtime;
        task->description = row.task;
        return task;
    }
    }
    // Reached for the first types 0 and 0xA to 0xF, which have no object; makeItemObject passes
    // the null on.
    return nullptr;
}

} // namespace

std::unique_ptr<tObject> makeItemObject(const item::CItemAttr& row, int tableType)
{
    // The special ids and pet souls must come before the kind, which would give them another
    // class.
    std::unique_ptr<tObject> object = row.id == kPetStarItem ? std::make_unique<PetStarObject>()
                                      : isPetSoul(row)       ? std::make_unique<PetSoulObject>()
                                                             : objectByKind(row.id, row.itemtypeid, tableType);
    if (!object)
        return nullptr;
    object->data.id = row.id;
    // This can only switch the request off; it never turns it on for a kind that needs none.
    if (TableType::showsNoInstances(tableType))
        object->bNeedRequireData = false;
    return object;
}

void tObject::MakeTips(const OctetsStream& tips)
{
    try {
        read(tips);
    } catch (const GNET::Marshal::Exception&) {
        // Servers leave out the fields at the end that they have nothing for.
    }
    // Outside the try, so that sums and bonuses also match data that ended early.
    derive();
}

void ConsumableObject::readQuality(const OctetsStream& tips)
{
    // If the data ends here, the exception skips the rest: the description stays as it was and the
    // item still counts as needing data.
    tips >> quality;
    description = STRB::CStringBuilder<wchar_t>().GetString(consumableRow(data.id).effectdescribe);
    bNeedRequireData = false;
}

std::unique_ptr<tObject> FoodObject::Clone() const
{
    auto copy = std::make_unique<FoodObject>(*this);
    copy->bNeedRequireData = false;
    return copy;
}

void FoodObject::read(const OctetsStream& tips)
{
    if (isFoodWithQuality(data.id))
        readQuality(tips);
}

void DrugObject::read(const OctetsStream& tips)
{
    if (isDrugWithQuality(data.id))
        return readQuality(tips);
    // Nothing is taken from the tips here, since such a drug carries no quality.
    quality = 0;
    description = consumableRow(data.id).effectdescribe;
}

void DimarmObiect::read(const OctetsStream& tips)
{
    // Cleared before reading, so even empty tips settle the matter and the value stays as it was,
    // 100 in a new object.
    bNeedRequireData = false;
    tips >> value;
}

void GroceryObject::read(const OctetsStream& tips)
{
    if (kCountedGoods.has(data.id) || kFlyFlags.has(data.id)) {
        tips >> usesLeft >> suppliesLeft;
    } else if (kTreasureMaps.has(data.id)) {
        tips >> mapid >> x >> y;
    } else if (data.id == kDiggingSpade) {
        tips >> mapid >> x >> y >> npcid;
    } else if (kFeastDishes.has(data.id)) {
        name = readText(tips);
        tips >> time;
    }
    // The type comes from the item table because the object keeps only the id. The grade is read
    // after the fields of the branches above, so it must follow them in the data.
    if (isAntiqueItem(item::GetCItemAttrTableInstance().getRecorder(data.id).itemtypeid))
        tips >> grade;
}

void TaskObject::read(const OctetsStream& tips)
{
    if (data.id == kGuideNotesItem)
        tips >> mapid >> x >> y;
}

void PetSoulObject::read(const OctetsStream& tips)
{
    bNeedRequireData = false;
    // Decoded into a local first: a record that breaks off throws before the assignment and leaves
    // the old data whole.
    Item whole;
    tips >> whole;
    data = whole;
}

void EquipObject::LoadEffects(int baseId)
{
    const auto& row = item::GetCEquipEffectTableInstance().getRecorder(baseId);
    // An id without a row leaves the requirements and attributes as they were.
    if (row.id == XMLCONFIG::kNoId)
        return;
    sexNeed = row.sexNeed;
    roleNeed = row.roleNeed;
    // CRoleItem::SetObjectID calls this again on an existing object, so attributes of the former
    // id must go.
    baseAttributes.clear();
    for (int i = 0; i < std::ssize(row.baseEffectType); ++i)
        baseAttributes[row.baseEffectType[i]] = XMLCONFIG::itemOr(row.baseEffect, i);
}

void EquipObject::read(const OctetsStream& tips)
{
    bNeedRequireData = false;
    // Emptied before anything is read, so data that ends early leaves no properties, while plain
    // fields not reached keep their values.
    extendedProperties.clear();
    tips >> identified >> repairFailures >> skill >> specialType >> secondSkill;
    producer = readText(tips);
    tips >> storedValue;

    // The keys are the order of arrival, from 0. A count of 0 or less reads none, and a property
    // that breaks off halfway is not stored.
    for (int index = 0, count = tips.unmarshal_int32(); index < count; ++index) {
        plusEffect property;
        tips >> property.attribute >> property.value >> property.level;
        extendedProperties[index] = property;
    }
    const int gemCount = tips.unmarshal_int32();
    // Cleared only once the count has been read, so data that ends before it leaves the former
    // gems in place.
    gems.clear();
    while (std::ssize(gems) < gemCount)
        gems.push_back(tips.unmarshal_int32());
    tips >> crystalnum >> crystalprogress >> blesslv;
}

void EquipObject::derive()
{
    // The sums start from nothing each time; otherwise a second MakeTips would count the same gems
    // twice. Two gems that give 20 each of one type make 40.
    gemAttributes.clear();
    for (const int gem : gems) {
        const auto& row = item::GetCGemEffectTableInstance().getRecorder(gem);
        for (int i = 0; i < std::ssize(row.effecttype); ++i) {
            int& sum = gemAttributes[row.effecttype[i]];
            sum = boundedSum(sum, XMLCONFIG::itemOr(row.effect, i));
        }
    }

    starAttributes.clear();
    // No stars, or more than the item can have, means no star bonus at all.
    if (crystalnum < 1 || crystalnum > rules::mostStarsOf(data.id))
        return;
    starRate = rules::starValueOf(data.id, crystalnum);
    for (const auto& [type, value] : baseAttributes) {
        // At a rate of 5 percent, a value of 130 gives 6.5 and so 6; a value of 10 gives 0.5,
        // which becomes 0 and is raised to 1. The product is a double, so large values don't
        // overflow an int.
        const int bonus = truncated(static_cast<double>(starRate) * value / 100);
        starAttributes[type] = bonus == 0 ? 1 : bonus;
    }
}
