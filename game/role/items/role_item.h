#pragma once

#include "game/role/items/item_objects.h"
#include "game/role/items/item_type.h"
#include "ui/framework/windows.h"

namespace gui {
class ItemCell;
}

/// One stack of items. Whoever owns one (the item manager those of the bags, a dialog those that it only shows) makes
/// it with `std::make_shared`; everybody else keeps an `ItemRef`, since the server may take an item at any moment.
/// Questions only answer: none shows a tip or starts anything. An item that was never filled answers 0 and false.
class CRoleItem : public base::Life, public std::enable_shared_from_this<CRoleItem> {
public:
    /// What a cell draws anew.
    enum Parts : int { kIcon = 1, kCount = 2, kEverything = -1 };

    CRoleItem();
    CRoleItem(const CRoleItem&) = delete;
    /// No cell points at it afterwards.
    ~CRoleItem();

    // Filling it: role_item.cpp. False for an unknown id, or a kind that cannot be held.
    bool SetItemBaseData(int baseId, int tableType);
    bool SetItemData(int tableType, const kestal::gsp::Item& item);
    /// Makes it an item of another row; its data object stays, if it has one.
    void SetObjectID(int baseId);
    void SetObject(std::unique_ptr<tObject> object) { m_object = std::move(object); }
    void SetPrice(int price);

    /// Null until it is filled.
    tObject* GetObject() const { return m_object.get(); }
    tObject* GetBaseObject() const { return GetObject(); }
    /// Null for an item of another kind.
    template <class Object>
    Object* GetObjectAs() const
    {
        return dynamic_cast<Object*>(GetObject());
    }
    /// Its own copy of its row.
    const kestal::gsp::item::CItemAttr& GetItemAttr() const { return *m_row; }
    const kestal::gsp::Item& GetData() const;
    stObjLocation GetLocation() const { return m_object ? m_object->loc : stObjLocation{}; }

    int GetBaseID() const;
    int GetKey() const { return GetData().key; }
    int GetBag() const { return GetLocation().tableType; }
    int GetPosition() const { return GetLocation().position; }
    int GetNum() const { return GetData().number; }
    int GetIcon() const;
    int GetLevel() const;
    int GetItemTypeID() const;
    int GetFirstType() const { return firstTypeOf(GetItemTypeID()); }
    int GetSecondType() const { return secondTypeOf(GetItemTypeID()); }
    const std::wstring& GetName() const;
    const std::wstring& GetDestribe() const;
    const std::wstring& GetUseMethod() const;
    bool IsNeedRequireData() const { return m_object && m_object->bNeedRequireData; }

    bool HasFlag(int flag) const { return GetData().flags & flag; }
    bool isBind() const { return HasFlag(kestal::gsp::Item::BIND); }
    bool isLock() const { return HasFlag(kestal::gsp::Item::LOCK); }
    bool isTimeLock() const { return isLock() && GetData().timeout > 0; }
    bool isOutofTime() const { return GetData().loseeffecttime == -1; }
    bool SetBind(bool bound);

    /// AARRGGBB.
    uint32_t GetNameColour() const;
    uint32_t GetLinkTipsColor() const;

    // What it is good for: item_questions.cpp.
    bool isUseInBattle() const;
    bool CanUseInBattle() const;
    bool CanUseToPet() const;
    /// False for an item that resets the points: that has a question of its own.
    bool CanUseToCharacter() const;
    bool IsResetPointItem() const;
    bool IsNeedSecondConfirmUse() const;
    bool CanAddHp() const;
    bool CanAddMp() const;
    bool CanResumeInjury() const;
    bool CanAddPetHp() const;
    bool CanAddPetMp() const;
    bool CanSupplyFly() const;
    bool CanStallSale() const;
    bool CanSellToNpc() const;
    /// The tip that says why no NPC buys it; 0 when there is none to show.
    int GetSellRefusalTip() const;
    int GetDrugLevel() const;
    int GetProgressBarTime() const;
    std::wstring GetProgressBarText() const;
    bool isAntique() const { return isAntiqueItem(GetItemTypeID()); }
    bool isWordPuzzleAntique() const { return kWordPuzzleAntiques.has(GetBaseID()); }
    /// An antique that is no word puzzle.
    bool isGradedAntique() const { return isAntique() && !isWordPuzzleAntique(); }
    int GetAntiqueGrade() const;

    // Resetting the attribute points, after a question where one is due: actions/item_use.cpp.
    void PrepareUseResetPointItem(int baseId);
    void PrepareUseResetPointItemNotFree(int baseId);

    // As equipment: equipment.cpp. Any other item answers 0, false or empty, but counts as identified.
    bool IsEquip() const { return GetFirstType() == eItemTypeEquip; }
    bool IsMainEquip() const { return isMainEquipment(GetItemTypeID()); }
    int GetEquipSlot() const { return slotOf(GetItemTypeID()); }
    bool IsIdentified() const;
    bool IsEquipRoleNeed() const;
    bool CanReplaceEquip() const;
    bool CanRepair() const { return IsMainEquip(); }
    bool CanInlayOrQuench() const { return IsMainEquip(); }
    bool CanRefineRecast() const;
    bool CanBeInlay(int gemId) const;
    bool IsBasicAttribute(int effectType) const;
    bool isSchoolMasterGiveEquip() const { return kSchoolMasterGifts.has(GetBaseID()); }
    bool isWuJueLingEquip() const { return false; }
    int GetGemHoleNum() const;
    int GetMaxStarNum() const;
    int GetUsingCrystalID() const;
    int GetRepairFailCount() const;
    void SetRepairFailCount(int count);
    int GetSellPrice() const;
    /// The scripts work it out.
    int GetEquipScore() const;
    static int GetScoreConfigIndex(int index);
    static int GetWeight(int scoreRow, int index, int part);
    int GetEquipColor() const;
    std::wstring GetEquipColorImageName() const;
    std::wstring GetEquipEffectPathByColor() const;

    // Its own cell, and the mirrors of it in other dialogs: item_cells.cpp. A location without a cell is skipped.
    /// Shows a kind of item, not an instance, in a cell that belongs to no bag.
    bool SetItemDataByCell(gui::ItemCell& cell, int baseId);
    /// Shows this very item in such a cell, as it is now.
    void ShowIn(gui::ItemCell& cell);
    /// Only makes it the cell's user data, until one of the two ends.
    void AttachTo(gui::Window& cell);
    void OnUpdate(stObjLocation location, int parts = kEverything);
    void UpdateAllMirrorItem(int parts);
    void CopyTo(stObjLocation mirror);
    void RemoveMirrorItemLoc(stObjLocation mirror);
    void RemoveAllMirrorItem();
    void ChangeMirrorItemLoc(int position);
    void ClearItemByLoc(stObjLocation location);
    void ChangeNum(int number);
    void ChangePos(int position);
    void SetFlag(int flags);
    /// Takes it out of every place that shows it. Its owner calls this before letting it go.
    void OnRemove();
    /// Grey, while some operation has it in hand.
    bool IsAshy() const { return m_ashy; }
    void SetAshy(bool ashy);
    void SetMirrorItemAshy(stObjLocation mirror, bool ashy);
    bool IsSelected() const;
    void SetSelected(bool selected);
    void ClearSelectedState();
    /// Its cell glows until it is tapped or emptied.
    void MarkAsNew();
    void UpdateEquipColor();
    void SetEquipColor(int colour);

    /// How far the player and the server have been told of its time limit.
    enum class Expiry : uint8_t { unmentioned, warned, warnedAgain, reported };
    Expiry expiry = Expiry::unmentioned;
    /// Whether its tooltip offers to use and destroy it, when it is shown in a cell of no bag.
    bool showsButtons = false;

private:
    void updateAllCells(int parts);
    void occupy(gui::ItemCell& cell);
    /// The cell of that location, if it shows this item.
    gui::ItemCell* cellAt(stObjLocation location) const;

    std::shared_ptr<const kestal::gsp::item::CItemAttr> m_row;
    std::unique_ptr<tObject> m_object;
    std::vector<stObjLocation> m_mirrors;
    std::vector<ui::WindowRef> m_occupiedCells;
    bool m_ashy = false;
};

/// `item.weak_from_this()`
using ItemRef = std::weak_ptr<CRoleItem>;

/// The item that a cell shows, or null. The cell's user data is the item's to set.
inline CRoleItem* itemIn(const gui::Window& cell)
{
    return static_cast<CRoleItem*>(cell.getUserData());
}

/// The greater bag type first, then by position.
bool comparewithItemPosition(const CRoleItem* a, const CRoleItem* b);
