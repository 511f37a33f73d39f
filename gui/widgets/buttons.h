#pragma once

#include "gui/system/system.h"
#include "gui/widgets/captioned.h"
#include "gui/widgets/click_animation.h"
#include "gui/window/window_extras.h"

#include <concepts>

namespace gui {

/// What all buttons share: a sound and an animation when they are pressed. A push button's "Clicked" comes when the
/// animation has ended, about 0.2 s after the release; the others act at the release. A button that has been disabled,
/// hidden or put under a modal window by then doesn't click.
template <class Base>
class Button : public Captioned<Base> {
public:
    using Captioned<Base>::Captioned;

    /// Off for a key that may be tapped faster than the animation runs: each release then clicks at once.
    bool d_clickAnimation = true;

    bool isDrawFlash() const { return !this->isHovering() && !this->isPushed() && !this->isEffectiveDisabled(); }

protected:
    void onMouseButtonDown(MouseEventArgs& e) override
    {
        if (e.button != CEGUI::LeftButton)
            return Base::onMouseButtonDown(e);

        this->OnPlayClickSound();
        // A press falls through disabled windows, but a button that one of them covers is not pushed by it.
        if (this->getGUIContext().getWindowContainingMouse() != this)
            return Window::onMouseButtonDown(e);
        Base::onMouseButtonDown(e);
        if (this->isPushed() && d_clickAnimation)
            m_animation.press();
    }

    void onMouseButtonUp(MouseEventArgs& e) override
    {
        if (e.button != CEGUI::LeftButton)
            return Base::onMouseButtonUp(e);

        const bool wasPushed = this->isPushed();
        CEGUI::ButtonBase::onMouseButtonUp(e); // past the library's own click
        if (this->gestureTookRelease() || isDying(*this) || !system().isTap(e))
            return;
        // The end of a drag takes the capture away before the release comes, but the animation is still running.
        if (kIsPushButton && m_animation.isRunning())
            m_animation.release(true);
        else if (wasPushed)
            click();
        if constexpr (kIsPushButton)
            system().UpdateKeyBoardTargetWnd();
    }

    void onCaptureLost(WindowEventArgs& e) override
    {
        Base::onCaptureLost(e);
        m_animation.release(false);
    }

    void updateSelf(float elapsed) override
    {
        Extended<Base>::updateSelf(elapsed);
        if (!m_animation.isRunning() || isDying(*this))
            return;
        if (this->isEffectiveDisabled() || !this->isEffectiveVisible() || this->isBlockedByModal())
            m_animation = {};
        const bool isClickDue = m_animation.isRunning() && m_animation.advance(elapsed);
        this->SetClickAniScale(m_animation.scale());
        if (isClickDue)
            click();
    }

private:
    static constexpr bool kIsPushButton = std::derived_from<Base, CEGUI::PushButton>;

    void click()
    {
        if constexpr (std::derived_from<Base, CEGUI::ToggleButton>) {
            this->setSelected(this->getPostClickSelectState());
        } else {
            WindowEventArgs args(this);
            this->onClicked(args);
        }
    }

    ClickAnimation m_animation;
};

using Checkbox = Button<CEGUI::ToggleButton>;
using RadioButton = Button<CEGUI::RadioButton>;
using Thumb = Button<CEGUI::Thumb>;

class TabButton : public Button<CEGUI::TabButton> {
public:
    TabButton(const String& type, const String& name);

    /// The tab control would read the name of a page that is gone.
    void fireEvent(const String& event, EventArgs& args, const String& eventNamespace = "") override
    {
        if (event != EventClicked || !d_targetWindow || isWindow(d_targetWindow))
            Button::fireEvent(event, args, eventNamespace);
    }
};

enum class PushButtonSizeType { Small, Normal, Big, Image, Auto };

class PushButton : public Button<CEGUI::PushButton> {
public:
    PushButton(const String& type, const String& name);

    /// Fixes the size: to one of three, or to that of the picture in the property "NormalImage". Auto frees it.
    void SetSizeType(PushButtonSizeType type);
    PushButtonSizeType GetSizeType() const { return m_sizeType; }

private:
    void fixSize(const Sizef& size);

    PushButtonSizeType m_sizeType = PushButtonSizeType::Auto;
};

} // namespace gui
