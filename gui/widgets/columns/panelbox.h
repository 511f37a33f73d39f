#pragma once

#include "gui/widgets/columns/column.h"
#include "gui/widgets/columns/panel_items.h"

#include <memory>

namespace gui {

struct PanelboxEventArgs : WindowEventArgs {
    PanelboxEventArgs(Window* box, PanelItem* opened) : WindowEventArgs(box), item(opened) {}

    PanelItem* item;
};

/// A sorted column of tall entries. A tap opens one and closes the other; EventSelectionChanged tells which is open.
class Panelbox : public Column {
public:
    static inline const String WidgetTypeName{"CEGUI/Panelbox"}, EventNamespace{"Panelbox"};

    /// What the open entry carries.
    enum Helper { WithProgressBar = 1, WithButton = 2, WithComboboxAndButton = 3 };

    Panelbox(const String& type, const String& name) : Column(type, name, "Panelbox") {}

    void addItem(std::shared_ptr<PanelItem> item);
    // Scripts add them so. The details and the tips show only while the entry is open.
    void addAchievement(const String& name, const String& intro, const String& tips, unsigned id,
                        int64_t finishTime = 0, bool hasProgress = false, const String& details = {});
    void addTitle(const String& name, const String& intro, const String& details, const String& tips, unsigned id);
    void addAdventure(const String& name, const String& intro, const String& details, const String& tips, unsigned id,
                      int value);
    void removeItem(const PanelItem* item);
    void resetList();
    void resortList();
    // Null when there is none.
    PanelItem* findFirstItemWithID(unsigned id) const;
    PanelItem* getOpenedItem() const { return m_opened.get(); }
    std::shared_ptr<PanelItem> getItemAtPoint(const Vector2f& point) const;
    float getTotalItemsHeight() const;

    void setShowVertScrollbar(bool always);
    void setHelper(Helper helper) { setAndRedraw(*this, m_helper, helper); }
    // Null when the skin lacks their types.
    Window* progressBar() const { return helperWindow(kProgressBar); }
    Window* combobox() const { return helperWindow(kCombobox); }
    Window* button() const { return helperWindow(kButton); }

    void initialiseComponents() override;
    void onTap(MouseEventArgs& e) override;

protected:
    void configureScrollbars(bool clamp) override;
    void drawItemList(const Painter& painter, const Rectf& area) override;
    void onMouseMove(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;

private:
    static constexpr char kProgressBar[] = "__auto_progress__", kCombobox[] = "__auto_combobox__",
                          kButton[] = "__auto_button__";

    Window* helperWindow(const char* name) const { return isChild(name) ? getChild(name) : nullptr; }
    /// On the open entry, whose corner that is; none when it is out of view.
    void placeHelpers(std::optional<Vector2f> corner);

    std::vector<std::shared_ptr<PanelItem>> m_items;
    std::shared_ptr<PanelItem> m_opened, m_hovered;
    Helper m_helper = WithProgressBar;
    bool m_alwaysShowsBar = true;
};

} // namespace gui
