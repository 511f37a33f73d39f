#pragma once

#include "gui/window/extended.h"

namespace gui {

/// Its tabs may also stand below one another at the left. The property "TabPanePosition" names their side.
class TabControl : public Extended<CEGUI::TabControl> {
public:
    TabControl(const String& type, const String& name);

    /// "Top", "Bottom" or "Left".
    const char* sideOfTabs() const;
    void setSideOfTabs(const String& side);

    void initialiseComponents() override;

protected:
    void performChildWindowLayout(bool nonClientSized, bool clientSized) override;
    void selectTab_impl(Window* page) override;
    void removeButtonForTabContent(Window* page) override;

private:
    /// Those of `removed` and of pages that are gone.
    void dropLostTabs(const CEGUI::Element* removed = nullptr);
    void standTabsAtLeft();

    bool m_hasTabsAtLeft = false; ///< The library has no such position.
};

} // namespace gui
