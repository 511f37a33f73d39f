/*
 * Implements the components of rich text that show pictures: still images, buttons made of images,
 * and animated emotions. Each reports its size for the layout and draws itself at the position it
 * is given. Still images and buttons share one drawing routine, which asks the virtual shownImage
 * for the picture, while an emotion draws the frame that a hook of the game chose last. Tips,
 * button taps and emotion frames go to the game through the hooks of system(), beside the events
 * that listeners get.
 */
#include "gui/richtext/images.h"

#include "gui/richtext/markup_writer.h"
#include "gui/system/system.h"
#include "gui/widgets/tips/component_tip.h"

namespace gui {
namespace {

constexpr int kMostItems = 99;
constexpr int kLastButtonIndex = 11;
constexpr float kCellBorder = 6.5f;
constexpr float kNumberOffset = 40;

// Each side is decided on its own: a wanted size of 32 by 0 with a picture of 64 by 48 gives 32 by
// 48.
Sizef sizeOrOwn(const Sizef& wanted, const CEGUI::Image& image)
{
    const Sizef& own = image.getRenderedSize();
    return {wanted.d_width != 0 ? wanted.d_width : own.d_width, wanted.d_height != 0 ? wanted.d_height : own.d_height};
}

} // namespace

RichEditboxImageComponent::RichEditboxImageComponent(const CEGUI::Image* image, int number)
    : RichEditboxComponent(ComponentKind::Image), m_image(image), m_number(number)
{
}

// Leaves the number at 0, so a derived kind is never an item, and has a component tip only if it
// overrides hasComponentTip.
RichEditboxImageComponent::RichEditboxImageComponent(ComponentKind kind, const CEGUI::Image* image)
    : RichEditboxComponent(kind), m_image(image)
{
}

bool RichEditboxImageComponent::isItem() const
{
    return m_number > 0 && m_number <= kMostItems;
}

bool RichEditboxImageComponent::hasComponentTip() const
{
    return m_number > kMostItems;
}

Sizef RichEditboxImageComponent::getPixelSize() const
{
    // The scale applies to the picture alone; margins and line space are added unscaled.
    return m_image ? padded(sizeOrOwn(m_size, *m_image) * scale) : Sizef(0, 0);
}

void RichEditboxImageComponent::draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
                                     const Rectf* clip) const
{
    if (!m_image)
        return;
    // Kept for onMouseEnter, which gets no position of its own. Until the first drawing it is 0,
    // 0.
    m_lastPosition = position;
    const Rectf area(position + margins.d_min, sizeOrOwn(m_size, *m_image) * scale);
    const ColourRect colours = tinted(m_colours, tint);
    // The cell is drawn first so that it lies under the picture, and sticks out by the border on
    // every side: a picture of 40 by 40 gets a cell of 53 by 53.
    if (const Vector2f border(kCellBorder, kCellBorder); isItem() && system().cellImage)
        system().cellImage->render(buffer, Rectf(area.d_min - border, area.d_max + border), clip, colours);
    shownImage()->render(buffer, area, clip, colours);
    // A single item shows no number, so the numbers that appear run from 2 to 99.
    if (const CEGUI::Font* font = system().context().getDefaultFont(); font && isItem() && m_number > 1)
        font->drawText(buffer, std::to_string(m_number), position + Vector2f(kNumberOffset, kNumberOffset), clip,
                       colours);
}

void RichEditboxImageComponent::writeMarkup(std::wstring& out) const
{
    if (m_image)
        MarkupElement(out, L"I").image(L"s", L"i", *m_image);
}

void RichEditboxImageComponent::onMouseEnter()
{
    // A button always takes this first branch, since it overrides hasComponentTip.
    if (hasComponentTip())
        system().hooks.showComponentTips(this);
    else if (isItem())
        system().hooks.rewardItemTips(static_cast<int>(GetUserID()), m_lastPosition.d_x, m_lastPosition.d_y);
    RichEditboxComponent::onMouseEnter();
}

void RichEditboxImageComponent::onMouseLeave()
{
    // The number never changes after construction, so leaving takes the same branch as entering
    // did.
    if (hasComponentTip())
        hideDefaultComponentTip();
    else if (isItem())
        system().hooks.rewardItemTips(0, 0, 0);
    RichEditboxComponent::onMouseLeave();
}

RichEditboxButtonImageComponent::RichEditboxButtonImageComponent(const CEGUI::Image* normal, const CEGUI::Image* hover,
                                                                 const CEGUI::Image* pushed, int index)
    : RichEditboxImageComponent(ComponentKind::ButtonImage, normal), m_hoverImage(hover), m_pushedImage(pushed),
      m_index(index)
{
}

const CEGUI::Image* RichEditboxButtonImageComponent::shownImage() const
{
    if (m_isHovered && m_hoverImage)
        return m_hoverImage;
    return isPushed() && m_pushedImage ? m_pushedImage : getImage();
}

void RichEditboxButtonImageComponent::writeMarkup(std::wstring& out) const
{
    // The mark-up needs all three pictures, and each is dereferenced below, so a button that lacks
    // one writes nothing.
    if (getImage() && m_hoverImage && m_pushedImage)
        MarkupElement(out, L"BI")
            .image(L"s", L"i", *getImage())
            .image(L"hs", L"hi", *m_hoverImage)
            .image(L"ps", L"pi", *m_pushedImage);
}

void RichEditboxButtonImageComponent::onMouseButtonDown(MouseEventArgs& e)
{
    // The listeners hear of the tap before the game's hook does. For an index above 11 the event
    // is all that happens.
    RichEditboxComponent::onMouseButtonDown(e);
    if (e.button == CEGUI::LeftButton && m_index <= kLastButtonIndex)
        system().hooks.buttonImageClick(m_index);
}

RichEditboxEmotionComponent::RichEditboxEmotionComponent(int id, const Vector2f& scale)
    : RichEditboxComponent(ComponentKind::Emotion), scale(scale)
{
    SetAnimateID(id);
}

void RichEditboxEmotionComponent::SetAnimateID(int id)
{
    // A new id asks for its frame at once, so that the emotion has a size before its first updata.
    // Setting the same id again does nothing, and the elapsed time runs on across a change.
    if (std::exchange(m_id, id) != id)
        OnFrameChange();
}

void RichEditboxEmotionComponent::OnFrameChange()
{
    // When the hook has no picture to give, the last frame stays.
    if (const CEGUI::Image* frame = system().hooks.emotionFrameChange(m_id, m_elapsed))
        m_frame = frame;
    // This runs in every frame, and firing allocates even when nobody listens.
    if (static const String event = EventFrameChange; isEventPresent(event))
        fire(event, EventNamespace);
}

bool RichEditboxEmotionComponent::updata(float seconds)
{
    const CEGUI::Image* before = m_frame;
    m_elapsed += seconds;
    if (m_id != kNone)
        OnFrameChange();
    // Asks for a new drawing only when the hook chose a different picture, not each time that time
    // passes.
    return m_frame != before;
}

Sizef RichEditboxEmotionComponent::getPixelSize() const
{
    return m_frame ? padded(sizeOrOwn(m_size, *m_frame)) * scale : Sizef(0, 0);
}

void RichEditboxEmotionComponent::draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
                                       const Rectf* clip) const
{
    if (m_frame)
        m_frame->render(buffer, Rectf(position + margins.d_min, m_frame->getRenderedSize() * scale), clip, tint);
}

void RichEditboxEmotionComponent::writeMarkup(std::wstring& out) const
{
    if (m_id != kNone)
        MarkupElement(out, L"E").number(L"e", m_id);
}

String RichEditboxEmotionComponent::GeneratePureText() const
{
    // Gives the same form that findEmotionCode reads, such as "#12". An id outside 0 to
    // emotionCount gives an empty text.
    return m_id >= 0 && m_id <= system().emotionCount ? '#' + std::to_string(m_id) : std::string();
}

void RichEditboxEmotionComponent::onMouseButtonDown(MouseEventArgs& e)
{
    // The emotion's own click comes before the general tap event, and for any mouse button.
    fire(EventEmotionClick, EventNamespace);
    RichEditboxComponent::onMouseButtonDown(e);
}

} // namespace gui
