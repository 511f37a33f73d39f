#pragma once

#include "gui/window/extended.h"

namespace gui {

/// Stands above and to the left of the pointer, where the finger doesn't hide it.
class Tooltip : public Extended<CEGUI::Tooltip> {
public:
    Tooltip(const String& type, const String& name);

    void positionSelf();
    void destroy() override;

protected:
    void updateSelf(float elapsed) override;
    void onShown(WindowEventArgs& e) override;
    void onTextChanged(WindowEventArgs& e) override;
};

} // namespace gui
