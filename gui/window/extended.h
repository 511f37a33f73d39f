#pragma once

#include "gui/system/errors.h"
#include "gui/text/markup.h"
#include "gui/window/destruction.h"
#include "gui/window/handlers_wait.h"
#include "gui/window/parts.h"
#include "gui/window/properties.h"
#include "gui/window/property_access.h"
#include "gui/window/subscribers.h"
#include "gui/window/window_extras.h"

namespace gui {

// The library's own `addChild_impl`, where it is private: only the symbol's name leads there.
void addToList(CEGUI::ItemListBase& list,
               CEGUI::Element* child) asm("_ZN5CEGUI12ItemListBase13addChild_implEPNS_7ElementE");
void addToMenuItem(CEGUI::MenuItem& item, CEGUI::Element* child) asm("_ZN5CEGUI8MenuItem13addChild_implEPNS_7ElementE");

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

    void setLookNFeel(const String& look) override
    {
        const StandInsAside untilItIsThere(*this);
        Base::setLookNFeel(look);
    }

    void update(float elapsed) override
    {
        if (growOlder(elapsed))
            survive([&] { Base::update(elapsed); });
    }

    bool isHit(const Vector2f& position, bool allowDisabled = false) const override
    {
        return Base::isHit(position, allowDisabled) && !isBlockedByModal();
    }

    void notifyScreenAreaChanged(bool recursive = true) override
    {
        beforeScreenAreaChange();
        Base::notifyScreenAreaChanged(recursive);
        afterScreenAreaChange();
    }

    CEGUI::RenderedStringParser& getRenderedStringParser() const override
    {
        return this->isTextParsingEnabled() ? Base::getRenderedStringParser() : plainTextParser();
    }

protected:
    void addChild_impl(CEGUI::Element* child) override
    {
        const HandlersWait untilItIsInside;
        if constexpr (std::derived_from<Base, CEGUI::ItemListBase>)
            addToList(*this, child);
        else if constexpr (std::derived_from<Base, CEGUI::MenuItem>)
            addToMenuItem(*this, child);
        else
            Base::addChild_impl(child);
    }

    void onChildAdded(CEGUI::ElementEventArgs& args) override
    {
        const HandlersWait untilAllIsDone;
        if (holds(*this, *args.element)) // or a handler has taken it away again
            Base::onChildAdded(args);
    }

    void onWindowRendererAttached(WindowEventArgs& args) override
    {
        const StandInsAside untilItIsThere(*this);
        Base::onWindowRendererAttached(args);
    }

    // A widget that lacks a part fails in these, on which others wait that open, close or are laid out.
    void onActivated(CEGUI::ActivationEventArgs& args) override
    {
        survive([&] { Base::onActivated(args); });
    }

    void onDeactivated(CEGUI::ActivationEventArgs& args) override
    {
        survive([&] { Base::onDeactivated(args); });
    }

    void onSized(CEGUI::ElementEventArgs& args) override
    {
        survive([&] { Base::onSized(args); });
    }

    void onParentSized(CEGUI::ElementEventArgs& args) override
    {
        survive([&] { Base::onParentSized(args); });
    }

    void onFontChanged(WindowEventArgs& args) override
    {
        survive([&] { Base::onFontChanged(args); });
    }

    void updateSelf(float elapsed) override
    {
        Base::updateSelf(elapsed);
        advanceEffects(elapsed);
    }

    void drawSelf(const CEGUI::RenderingContext& context) override
    {
        beforeDraw(context);
        if (!survive([&] { Base::drawSelf(context); }))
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

/// For a class of the library that acts at a press, which may be the beginning of a scroll: this acts at the tap.
template <class Base>
class ActingAtTaps : public Extended<Base> {
public:
    using Extended<Base>::Extended;

    void onTap(MouseEventArgs& e) override { Base::onMouseButtonDown(e); }

protected:
    void onMouseButtonDown(MouseEventArgs& e) override { Window::onMouseButtonDown(e); }
};

} // namespace gui
