#pragma once

#include "game/role/items/role_item.h"
#include "game/ui/tooltips/tips_text.h"

namespace Tip::Item {

/// Writes what an item's tooltip says. There is a maker for each kind of item; the static functions choose it.
class CTipsMaker : protected TipsText {
public:
    using Row = kestal::gsp::item::CItemAttr;

    /// Replaces the box's content; `data` may be null. Without the description the box is left to be refreshed.
    /// False, with the box as it was, for an unknown id.
    static bool MakeTips(int itemId, gui::RichEditbox& box, tObject* data, bool withDescription);
    /// The same for an item, with its time limit, unless the scripts write its tips. Data that it lacks is asked for.
    static bool MakeTips(const CRoleItem& item, gui::RichEditbox& box, bool withDescription);
    /// Writes those boxes anew that waited for data, while they show and their items exist.
    static void RefreshVisibleTipsData();
    /// Appends how long the item lasts, without ending the line; false when it has no limit.
    static bool MakeTimelimit(const CRoleItem& item, gui::RichEditbox& box);

    explicit CTipsMaker(gui::RichEditbox& box) : TipsText(box) {}
    virtual ~CTipsMaker() = default;

    /// Appends the lines of its kind; 0 when there are none.
    virtual int MakeTips(int itemId, tObject* data) = 0;

protected:
    static constexpr int kLevelText = 152, kEffectText = 154, kTypeText = 155;

    TipsText& head() { return blank().separator(); }
    /// Nothing for an item that has none.
    TipsText& effect(const std::wstring& text, uint32_t colour = kGreen)
    {
        return text.empty() ? *this : line(kEffectText, text, colour);
    }
    static Row rowOf(int itemId);
    static std::wstring typeNameOf(const Row& row);

    friend void writeKindOfItem(gui::RichEditbox&, const Row&, int);
};

/// Appends the effect and the description of a row, for an item that doesn't exist yet.
void writeKindOfItem(gui::RichEditbox& box, const CTipsMaker::Row& row, int parameter);

} // namespace Tip::Item

int GetAntiqueStarNum(int itemId, int grade);
