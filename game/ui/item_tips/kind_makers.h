/*
 * Declares a family of small makers that share the base constructor and differ in MakeTips. One is
 * created for a box, called once with the id and the object, which may be null, and then dropped,
 * so a maker needs no state beyond its box.
 */
#pragma once

#include "game/ui/item_tips/tips_maker.h"

// The makers of all kinds but equipment.
namespace Tip::Item {

struct CPetitemTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

struct CFoodTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

struct CDrugTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

struct CDimarmTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

struct CGemTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

// Needs a GroceryObject: without one it returns 0 and leaves the box as it is.
struct CGroceryTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;

private:
    void writeAntique(const Row& row, int grade);
    void writeCounters(const Row& row, const GroceryObject& data);
};

struct CEquipRelativeTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

struct CTaskitemTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

struct CPetsoulTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int itemId, tObject* data) override;
};

// Adds nothing of its own, so the tip consists of what CTipsMaker::MakeTips writes after the
// maker, such as the description.
struct CPetstarTipsMaker : CTipsMaker {
    using CTipsMaker::CTipsMaker;
    int MakeTips(int, tObject*) override { return 0; }
};

} // namespace Tip::Item
