#pragma once

#include "gui/richtext/component.h"

namespace gui {

/// A still picture. Without one it takes no room.
class RichEditboxImageComponent : public RichEditboxComponent {
public:
    /// A number from 1 to 99 makes it so many of the item that its user id names: it stands on a cell and has the
    /// item's tips. A larger one gives it a component tip.
    explicit RichEditboxImageComponent(const CEGUI::Image* image = nullptr, int number = 0);

    const CEGUI::Image* getImage() const { return m_image; }
    void setImage(const CEGUI::Image* image) { m_image = image; }
    const ColourRect& getColours() const { return m_colours; }
    void setColours(const ColourRect& colours) { m_colours = colours; }
    /// A zero stands for the picture's own width or height.
    const Sizef& getSize() const { return m_size; }
    void setSize(const Sizef& size) { m_size = size; }
    float scale = 1;

    Sizef getPixelSize() const override;
    void draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
              const Rectf* clip) const override;
    void writeMarkup(std::wstring& out) const override;
    void onMouseEnter() override;
    void onMouseLeave() override;

protected:
    RichEditboxImageComponent(ComponentKind kind, const CEGUI::Image* image);

    virtual const CEGUI::Image* shownImage() const { return m_image; }
    virtual bool hasComponentTip() const;

private:
    bool isItem() const;

    const CEGUI::Image* m_image;
    ColourRect m_colours{Colour(1, 1, 1)};
    Sizef m_size{0, 0};
    int m_number = 0;
    mutable Vector2f m_lastPosition{0, 0}; ///< in the box; the item's tips open there
};

class RichEditboxButtonImageComponent : public RichEditboxImageComponent {
public:
    /// The game hears of a tap with the index, if that is at most 11.
    RichEditboxButtonImageComponent(const CEGUI::Image* normal, const CEGUI::Image* hover, const CEGUI::Image* pushed,
                                    int index = 0);

    const CEGUI::Image* getHoverImage() const { return m_hoverImage; }
    void setHoverImage(const CEGUI::Image* image) { m_hoverImage = image; }
    const CEGUI::Image* getPushedImage() const { return m_pushedImage; }
    void setPushedImage(const CEGUI::Image* image) { m_pushedImage = image; }

    void writeMarkup(std::wstring& out) const override;
    void onMouseButtonDown(MouseEventArgs& e) override;
    bool isLink() const override { return true; }

private:
    const CEGUI::Image* shownImage() const override;
    bool hasComponentTip() const override { return true; }

    const CEGUI::Image* m_hoverImage;
    const CEGUI::Image* m_pushedImage;
    int m_index;
};

/// An animated face, whose frames the game picks. It moves while it is in view in a read-only box.
class RichEditboxEmotionComponent : public RichEditboxComponent {
public:
    static constexpr char EventNamespace[] = "RichEditboxEmotionComponent";
    static constexpr char EventFrameChange[] = "EmotionFrameChange";
    static constexpr char EventEmotionClick[] = "EmotionClick";
    static constexpr int kNone = -1;

    explicit RichEditboxEmotionComponent(int id = kNone, const Vector2f& scale = {1, 1});

    int GetAnimateID() const { return m_id; }
    void SetAnimateID(int id);
    const CEGUI::Image* getImage() const { return m_frame; }
    /// The room that it takes; a zero stands for the frame's own width or height.
    const Sizef& getSize() const { return m_size; }
    void setSize(const Sizef& size) { m_size = size; }
    Vector2f scale;

    Sizef getPixelSize() const override;
    void draw(CEGUI::GeometryBuffer& buffer, const Vector2f& position, const ColourRect& tint,
              const Rectf* clip) const override;
    bool updata(float seconds) override;
    void writeMarkup(std::wstring& out) const override;
    String GeneratePureText() const override;
    void onMouseButtonDown(MouseEventArgs& e) override;

private:
    void OnFrameChange();

    const CEGUI::Image* m_frame = nullptr;
    Sizef m_size{0, 0};
    int m_id = kNone;
    float m_elapsed = 0;
};

} // namespace gui
