/*
 * Sets up tab buttons and gives push buttons their size types. The property "SizeType" and direct
 * calls both end in `SetSizeType`, which corrects the type and then fixes or frees the size
 * through the window's minimum and maximum.
 */
#include "gui/widgets/buttons.h"

#include <algorithm>

namespace gui {
namespace {

// In the order of `PushButtonSizeType`, whose values serve as indices here.
constexpr const char* kSizeTypeNames[] = {"Small", "Normal", "Big", "Image", "Auto"};
constexpr float kFixedWidths[] = {40, 80, 120};
constexpr float kFixedHeight = 22;
constexpr char kImageProperty[] = "NormalImage";

String sizeTypeName(const Window& button)
{
    return kSizeTypeNames[static_cast<size_t>(static_cast<const PushButton&>(button).GetSizeType())];
}

void setSizeTypeName(Window& button, const String& name)
{
    // An unknown name gives index 5, one past Auto, which `SetSizeType` turns into Auto.
    const auto index = std::find(std::begin(kSizeTypeNames), std::end(kSizeTypeNames), name) - kSizeTypeNames;
    static_cast<PushButton&>(button).SetSizeType(static_cast<PushButtonSizeType>(index));
}

} // namespace

TabButton::TabButton(const String& type, const String& name) : Button(type, name)
{
    d_targetWindow = nullptr; // which the library leaves to chance
}

PushButton::PushButton(const String& type, const String& name) : Button(type, name)
{
    // One property object serves all push buttons, so the accessors get the button as an argument.
    static WindowProperty sizeType("SizeType", "Normal", sizeTypeName, setSizeTypeName);
    addProperty(&sizeType);
}

void PushButton::SetSizeType(PushButtonSizeType type)
{
    using enum PushButtonSizeType;
    if (type > Auto || (type == Image && !isPropertyPresent(kImageProperty)))
        type = Auto;
    if (std::exchange(m_sizeType, type) == type)
        return;

    if (type == Auto) {
        setMinSize({{0, 0}, {0, 0}});
        setMaxSize({{1, 0}, {1, 0}});
    } else if (type != Image) {
        // Only Small, Normal and Big get here, the three that have a width: Normal becomes 80 ×
        // 22.
        fixSize({kFixedWidths[static_cast<size_t>(type)], kFixedHeight});
    } else if (const CEGUI::Image* image = getProperty<CEGUI::Image*>(kImageProperty)) {
        fixSize(image->getRenderedSize());
    }
}

void PushButton::fixSize(const Sizef& size)
{
    // With minimum and maximum equal, no other size can take effect.
    const CEGUI::USize fixed({0, size.d_width}, {0, size.d_height});
    setMinSize(fixed);
    setMaxSize(fixed);
}

} // namespace gui
