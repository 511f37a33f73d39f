#pragma once

#include "gui/window/extended.h"

namespace gui {

class RichEditboxComponent;

/// A tooltip for a component of rich text. It fades in at the pointer, and hides itself after ten seconds.
class CompnentTip : public Extended<CEGUI::Window> {
public:
    static const String WidgetTypeName;
    static const String EventNamespace;

    CompnentTip(const String& type, const String& name);

    void SetTipsText(const String& text) { setText(text); }
    /// Null hides the tip. In a chat it stays in the parent that it has, and stands above the pointer.
    void SetTargetCompnent(const RichEditboxComponent* component, bool inChat = false);
    /// With the look's frame.
    Sizef getTextSize() const;
    Sizef getTextSize_impl() const;
    void sizeSelf();
    void positionSelf();

protected:
    void updateSelf(float elapsed) override;

private:
    const RichEditboxComponent* m_target = nullptr; ///< only compared: it may be gone
    float m_elapsed = 0;
    bool m_isInChat = false;
};

class FalagardCompnenttip : public CEGUI::WindowRenderer {
public:
    explicit FalagardCompnenttip(const String& type) : WindowRenderer(type, CompnentTip::EventNamespace) {}

    void render() override;
    /// What the look adds around its "TextArea".
    Sizef frameSize() const;
};

/// Hides the system's component tip, if it has one.
void hideDefaultComponentTip();

} // namespace gui
