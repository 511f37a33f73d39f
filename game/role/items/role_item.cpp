/*
 * Fills an item and answers the basic questions about it. An item joins a row, which the
 * constructor sets so that getters can read it unchecked, and a data object, which is null until
 * filled and has to be checked. SetItemData builds on SetItemBaseData, then adds the server's
 * record and the location, and updates the cells last. Rows are held as const, so a change makes a
 * copy and swaps it in.
 */
#include "game/role/items/role_item.h"

#include "config/item.h"
#include "config/npc.h"
#include "config/rules/text_fields.h"
#include "protocol/item_records.h"

using namespace kestal::gsp;
using XMLCONFIG::kNoId;

namespace {

/// Keeps the colour of its row, whatever its quality.
constexpr int kFashionType = 0xB8;

std::shared_ptr<const item::CItemAttr> copyOfRow(int baseId)
{
    return std::make_shared<item::CItemAttr>(item::GetCItemAttrTableInstance().getRecorder(baseId));
}

} // namespace

CRoleItem::CRoleItem()
{
    // All unfilled items share this one row, so nothing may write to it in place.
    static const auto blank = std::make_shared<item::CItemAttr>();
    m_row = blank;
}

bool CRoleItem::SetItemBaseData(int baseId, int tableType)
{
    // Both parts are built in locals and stored only when both exist, so a failed fill leaves the
    // former item intact.
    auto row = copyOfRow(baseId);
    auto object = row->id == kNoId ? nullptr : makeItemObject(*row, tableType);
    if (!object)
        return false;
    m_row = std::move(row);
    m_object = std::move(object);
    return true;
}

bool CRoleItem::SetItemData(int tableType, const Item& item)
{
    if (!SetItemBaseData(item.id, tableType))
        return false;
    // Replaces the whole record of the new object. The location must follow before the cells are
    // updated, as it tells where the item is.
    m_object->data = item;
    m_object->loc = {item.position, tableType};
    if (tableType != item::BagTypes::REPURCHASE)
        updateAllCells(kEverything);
    return true;
}

void CRoleItem::SetObjectID(int baseId)
{
    // Unlike SetItemBaseData, this takes the row even when no object can be made for it.
    m_row = copyOfRow(baseId);
    if (!m_object)
        m_object = makeItemObject(*m_row, 0);
    if (m_object)
        m_object->data.id = baseId;
    // Equipment keeps requirements and base attributes from its row, so they are loaded again for
    // the new id. Other kinds keep the table values they were made with.
    if (auto* equipment = GetObjectAs<EquipObject>())
        equipment->LoadEffects(baseId);
}

void CRoleItem::SetPrice(int price)
{
    auto row = std::make_shared<item::CItemAttr>(*m_row);
    row->price = price;
    m_row = std::move(row);
}

const Item& CRoleItem::GetData() const
{
    static const Item none;
    // A caller must not hold the reference across a refill, which destroys the object that it
    // points into.
    return m_object ? m_object->data : none;
}

int CRoleItem::GetBaseID() const
{
    return std::max(m_row->id, 0);
}

int CRoleItem::GetIcon() const
{
    return m_row->icon;
}

int CRoleItem::GetLevel() const
{
    return m_row->level;
}

int CRoleItem::GetItemTypeID() const
{
    return m_row->itemtypeid;
}

const std::wstring& CRoleItem::GetName() const
{
    return m_row->name;
}

const std::wstring& CRoleItem::GetDestribe() const
{
    return m_row->destribe;
}

const std::wstring& CRoleItem::GetUseMethod() const
{
    return m_row->usemethod;
}

bool CRoleItem::SetBind(bool bound)
{
    // Clears the bit before setting it, so the other flags, such as the lock, survive.
    if (m_object)
        m_object->data.flags = (m_object->data.flags & ~Item::BIND) | (bound ? Item::BIND : 0);
    return m_object != nullptr;
}

uint32_t CRoleItem::GetNameColour() const
{
    if (isAntique()) {
        const int grade = GetAntiqueGrade();
        // An antique never falls back to its row's colour: until its grade is known the answer is
        // 0.
        return grade < 1 ? 0 : rules::colourIn(npc::GetCAntiquePriceTableInstance().getRecorder(grade).color);
    }
    // Unidentified equipment, fashion and colours without a row in the table go on to the colour
    // of the item's own row.
    if (IsEquip() && GetItemTypeID() != kFashionType && IsIdentified()) {
        if (const auto& row = item::GetCEquipColorConfigTableInstance().getRecorder(GetEquipColor()); row.id != kNoId)
            return rules::colourIn(row.colorvalue);
    }
    return GetBaseID() == kPetStarItem ? 0 : rules::colourIn(m_row->colour);
}

uint32_t CRoleItem::GetLinkTipsColor() const
{
    return GetNameColour();
}

bool comparewithItemPosition(const CRoleItem* a, const CRoleItem* b)
{
    // Two items at the same place compare false both ways, as sorting requires. Neither pointer
    // may be null; an unfilled item counts as bag 0, position 0.
    return a->GetBag() != b->GetBag() ? a->GetBag() > b->GetBag() : a->GetPosition() < b->GetPosition();
}
