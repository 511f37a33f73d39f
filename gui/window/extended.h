#pragma once

#include "gui/system/errors.h"
#include "gui/text/markup.h"
#include "gui/window/destruction.h"
#include "gui/window/properties.h"
#include "gui/window/subscribers.h"
#include "gui/window/window_extras.h"

namespace gui {

/// A window class of the library together with our additions. Every window is one, so a new widget derives from
/// Extended<some library class>. This only forwards: the code lies in WindowExtras.
template <class Base>
class Extended : public Base, public WindowExtras {
public:
    Extended(const String& type, const String& name) : Base(type, name), WindowExtras(static_cast<Window&>(*this)) {}

    using Base::subscribeEvent;

    CEGUI::Event::Connection subscribeEvent(const String& event, CEGUI::Event::Subscriber handler) override
    {
        return Base::subscribeEvent(subscribedEvent(event), lasting(handler));
    }

    CEGUI::Event::Connection subscribeEvent(const String& event, CEGUI::Event::Group group,
                                            CEGUI::Event::Subscriber handler) override
    {
        return Base::subscribeEvent(subscribedEvent(event), group, lasting(handler));
    }

    void fireEvent(const String& event, EventArgs& args, const String& eventNamespace = "") override
    {
        dispatchEvent(event, args, eventNamespace);
    }

    void destroy() override
    {
        if (!putOffDestruction(*this))
            Base::destroy();
    }

    void update(float elapsed) override
    {
        if (growOlder(elapsed))
            guarded([&] { Base::update(elapsed); });
    }

    bool isHit(const Vector2f& position, bool allowDisabled = false) const override
    {
        return Base::isHit(position, allowDisabled) && !isBlockedByModal();
    }

    void notifyScreenAreaChanged(bool recursive = true) override
    {
        Window* const parent = this->getParent();
        Base::notifyScreenAreaChanged(recursive);
        afterScreenAreaChange();
        afterLayoutIn(parent);
    }

    CEGUI::RenderedStringParser& getRenderedStringParser() const override
    {
        return this->isTextParsingEnabled() ? Base::getRenderedStringParser() : plainTextParser();
    }

protected:
    // A widget that lacks a part fails in these, on which others wait that open, close or are laid out.
    void onActivated(CEGUI::ActivationEventArgs& args) override
    {
        guarded([&] { Base::onActivated(args); });
    }

    void onDeactivated(CEGUI::ActivationEventArgs& args) override
    {
        guarded([&] { Base::onDeactivated(args); });
    }

    void onSized(CEGUI::ElementEventArgs& args) override
    {
        guarded([&] { Base::onSized(args); });
    }

    void onParentSized(CEGUI::ElementEventArgs& args) override
    {
        Base::onParentSized(args);
        afterLayoutIn(static_cast<Window*>(args.element));
    }

    void onFontChanged(WindowEventArgs& args) override
    {
        guarded([&] { Base::onFontChanged(args); });
    }

    void updateSelf(float elapsed) override
    {
        Base::updateSelf(elapsed);
        advanceEffects(elapsed);
    }

    void drawSelf(const CEGUI::RenderingContext& context) override
    {
        beforeDraw(context);
        if (!guarded([&] { Base::drawSelf(context); }))
            setNeedRender(false); // or a faulty look would be reported every frame
    }

    void onZChange_impl() override { afterZChange(); }

    bool moveToFront_impl(bool wasClicked) override
    {
        const bool changed = Base::moveToFront_impl(wasClicked);
        afterMoveToFront(wasClicked);
        return changed;
    }

    // A scaled window is not where its area says, so its parent must not clip it there.
    Rectf getOuterRectClipper_impl() const override
    {
        return isScaled() ? this->getUnclippedOuterRect().get() : Base::getOuterRectClipper_impl();
    }

    Rectf getInnerRectClipper_impl() const override
    {
        return isScaled() ? this->getUnclippedInnerRect().get() : Base::getInnerRectClipper_impl();
    }

    void banPropertiesForAutoWindow() override
    {
        Base::banPropertiesForAutoWindow();
        banWindowPropertiesFromXml(*this);
    }
};

} // namespace gui
