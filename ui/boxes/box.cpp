/*
 * Builds a box's window from a layout, fills in its text and buttons, and destroys the window
 * along with the box. Load has to succeed before part or setButton is used, because part
 * dereferences whatever window it finds. Button handlers are tied to the box's life, while cancel
 * calls the stored callback itself, with arguments marked as handled so that it can be told from a
 * click.
 */
#include "ui/boxes/box.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/kit/rich_text.h"

namespace ui {
namespace {

gui::String uniquePrefix()
{
    static unsigned boxCount = 0;
    return "box" + std::to_string(++boxCount) + "/";
}

} // namespace

gui::Window* layoutChild(const gui::Window& parent, int index)
{
    // Auto windows don't use up the index: with the children auto, A, B, index 1 gives B.
    for (size_t place = 0; place < parent.getChildCount(); ++place) {
        gui::Window* child = parent.getChildAtIdx(place);
        if (!child->isAutoWindow() && index-- == 0)
            return child;
    }
    return nullptr;
}

Box::~Box()
{
    // Life ends first, so handlers guarded by whileAlive are already dead while the window is
    // destroyed.
    endLife();
    destroyWindow(GetWindow());
}

bool Box::load(const gui::String& layout, int partCount, const std::wstring& text)
{
    gui::Window* window = gui::isRunning() ? gui::system().loadWindowLayout(layout, uniquePrefix()) : nullptr;
    if (!window)
        return false;
    // Places count from zero, so with 3 parts, finding place 2 proves that 0 and 1 exist too.
    if (!layoutChild(*window, partCount - 1)) {
        gui::logError("The layout '" + layout + "' lacks some of a box's windows.");
        destroyWindow(window);
        return false;
    }
    m_window = window;
    m_isLoaded = true;
    if (auto* rich = dynamic_cast<gui::RichEditbox*>(&part(textWindow)))
        setRichText(*rich, text);
    else
        part(textWindow).setText(gui::fromWide(text));
    return true;
}

gui::Window& Box::part(int index) const
{
    return *layoutChild(*GetWindow(), index);
}

void Box::setButton(Part button, const std::wstring& caption, const gui::String& event, BoxHandler handler)
{
    part(button).setText(gui::fromWide(caption));
    part(button).subscribeEvent(event, BoxHandler(base::whileAlive(*this, std::move(handler))));
}

void Box::cancel() const
{
    gui::WindowEventArgs args(GetWindow() ? layoutChild(*GetWindow(), cancelButton) : nullptr);
    args.handled = 1;
    if (callback && owner.alive())
        base::survive([&] { callback(args); });
}

} // namespace ui
