/*
 * Loads the GUI's schemes and sets the defaults that windows fall back on, such as cursor,
 * tooltips and font. The main scheme has to load before the lookups, since the pictures and the
 * font come from it. A failed lookup is logged and yields null or another font, so loading goes
 * on.
 */
#include "ui/framework/skin.h"

#include "gui/resources/fonts.h"
#include "gui/system/system.h"
#include "gui/system/window_types.h"

namespace ui {
namespace {

constexpr char kDefaultFont[] = "simhei-12";
constexpr char kTooltipType[] = "TaharezLook/Tooltip";

const CEGUI::Image* requiredImage(const gui::String& imageset, const gui::String& name)
{
    const CEGUI::Image* image = gui::system().imagesets().findImage(imageset, name);
    if (!image)
        gui::logError("The skin lacks the picture '" + imageset + "/" + name + "'.");
    return image;
}

/// Any font reads better than none.
CEGUI::Font* defaultFont()
{
    const auto& fonts = CEGUI::FontManager::getSingleton();
    if (fonts.isDefined(kDefaultFont))
        return &fonts.get(kDefaultFont);
    gui::logError(gui::String("The skin lacks the font '") + kDefaultFont + "'.");
    // Takes the first font the manager lists, whichever that is, and null only when it has none.
    return fonts.getIterator().isAtEnd() ? nullptr : fonts.getIterator().getCurrentValue();
}

} // namespace

void loadSkin()
{
    gui::System& system = gui::system();
    system.loadScheme("TaharezLook.scheme");

    system.context().getMouseCursor().setDefaultImage(requiredImage("component", "Mouse"));
    // Without a factory for this type, the context keeps the tooltip type it had.
    if (gui::canCreateWindow(kTooltipType))
        system.context().setDefaultTooltipType(kTooltipType);
    system.setDefaultCompnenttip("TaharezLook/CompnentTip");
    system.textBrushImage = requiredImage("component", "TextBrush");
    system.cellImage = requiredImage("BaseControl", "cell");
    system.context().setDefaultFont(defaultFont());
}

void loadRestOfSkin()
{
    gui::system().loadScheme("TaharezLook2.scheme");
    gui::standInForUndeclaredFonts();
}

} // namespace ui
