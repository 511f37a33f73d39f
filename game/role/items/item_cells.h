#pragma once

/// The table types of dialogs that mirror a bag. A bag's own cells have its item::BagTypes.
struct TableType {
    static constexpr int kNone = 0;
    static constexpr int kBattleBag = 22;
    static constexpr int kBattleQuestBag = 23;
    static constexpr int kForPet = 24;
    static constexpr int kPlainDrugs = 25;
    static constexpr int kForStall = 29;
    static constexpr int kQuestMirror = 33;
    static constexpr int kFirstCounter = 34;
    static constexpr int kLastCounter = 43;
    static constexpr int kForSale = 44;
    static constexpr int kGoods = 45;
    static constexpr int kWornForRepair = 46;
    static constexpr int kForRepair = 48;
    static constexpr int kKeepsBackground = 50;
    static constexpr int kForAntiques = 53;
    static constexpr int kPreview = 54;

    static constexpr bool isCounter(int type) { return type >= kFirstCounter && type <= kLastCounter; }
    /// The server has no tips data for the items of such a table.
    static constexpr bool showsNoInstances(int type)
    {
        return type == kNone || isCounter(type) || type == kGoods || type == kPreview;
    }
};

inline constexpr int kCellsPerPage = 25;

/// The picture in "BaseControl" behind an empty equipment slot; empty for an unknown slot.
const char* GetEquipTabBackImage(int slot);
