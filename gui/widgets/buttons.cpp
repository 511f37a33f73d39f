#include "gui/widgets/buttons.h"

#include <algorithm>

namespace gui {
namespace {

constexpr const char* SIZE_TYPE_NAMES[] = {"Small", "Normal", "Big", "Image", "Auto"};
constexpr float FIXED_WIDTHS[] = {40, 80, 120};
constexpr float FIXED_HEIGHT = 22;
constexpr char IMAGE_PROPERTY[] = "NormalImage";

String sizeTypeName(const Window& button)
{
    return SIZE_TYPE_NAMES[static_cast<size_t>(static_cast<const PushButton&>(button).GetSizeType())];
}

void setSizeTypeName(Window& button, const String& name)
{
    const auto index = std::find(std::begin(SIZE_TYPE_NAMES), std::end(SIZE_TYPE_NAMES), name) - SIZE_TYPE_NAMES;
    static_cast<PushButton&>(button).SetSizeType(static_cast<PushButtonSizeType>(index));
}

} // namespace

PushButton::PushButton(const String& type, const String& name) : Button(type, name)
{
    static WindowProperty sizeType("SizeType", "Normal", sizeTypeName, setSizeTypeName);
    addProperty(&sizeType);
}

void PushButton::SetSizeType(PushButtonSizeType type)
{
    using enum PushButtonSizeType;
    if (type > Auto || (type == Image && !isPropertyPresent(IMAGE_PROPERTY)))
        type = Auto;
    if (std::exchange(m_sizeType, type) == type)
        return;

    if (type == Auto) {
        setMinSize({{0, 0}, {0, 0}});
        setMaxSize({{1, 0}, {1, 0}});
    } else if (type != Image) {
        fixSize({FIXED_WIDTHS[static_cast<size_t>(type)], FIXED_HEIGHT});
    } else if (const CEGUI::Image* image = getProperty<CEGUI::Image*>(IMAGE_PROPERTY)) {
        fixSize(image->getRenderedSize());
    }
}

void PushButton::fixSize(const Sizef& size)
{
    const CEGUI::USize fixed({0, size.d_width}, {0, size.d_height});
    setMinSize(fixed);
    setMaxSize(fixed);
}

} // namespace gui
