#pragma once

#include "base/life.h"
#include "engine/base/geometry.h"
#include "engine/base/renderable.h"

namespace Lorivane {

class EntitativeObj;

enum QZMOUSE_TEST_MODE : int32_t;
enum QZTITLE_ALIGN : int32_t { QZTA_ABOVE, QZTA_BELOW };

/// Where a piece of an entity was drawn, in map pixels.
struct DrawElement {
    EntitativeObj* entity = nullptr;
    CRECT rect;
};

/// What a frame has drawn, in that order, for finding what lies under a touch.
class Canvas {
public:
    std::vector<DrawElement> elements;
};

/// Draws the captions that entities know by number. Without one they are neither drawn nor hit.
class EntitativeTitleManager {
public:
    virtual void RenderTitle(uint32_t title, CPOINT onScreen) = 0;
    virtual bool TestTitle(uint32_t title, CPOINT onMap, int tolerance) const = 0;

protected:
    ~EntitativeTitleManager() = default;
};

/// What a touch can find in the world.
class ISelectableObj : public base::Life {
public:
    virtual ~ISelectableObj() = default;
};

/// Something that the player sees and may pick, with a caption if it is given one.
class EntitativeObj : public ISelectableObj, public Renderable {
public:
    using Renderable::Renderable;

    /// Switches body and title off together, whatever their own switches say.
    void SetVisible(bool visible) { m_visible = visible; }
    bool IsVisiable() const { return m_visible; }
    void SetEntityVisible(bool visible) { m_entityVisible = visible; }
    bool IsEntityVisible() const { return m_entityVisible; }
    void SetTitleVisible(bool visible) { m_titleVisible = visible; }
    bool IsTitleVisible() const { return m_titleVisible; }
    /// Kept for the game; the renderer has no way to show it.
    void SetHighlight(bool highlight) { m_highlight = highlight; }
    bool IsHighlight() const { return m_highlight; }
    void SetMouseTestMode(QZMOUSE_TEST_MODE mode) { m_mouseTestMode = mode; }
    QZMOUSE_TEST_MODE GetMouseTestMode() const { return m_mouseTestMode; }

    /// 0 is none. The size has to be set anew.
    void SetTitle(uint32_t title, QZTITLE_ALIGN alignment) { m_title = {title, alignment}; }
    void UnsetTitle() { m_title = {}; }
    uint32_t GetTitle() const { return m_title.id; }
    void SetTitleSize(int width, int height) { m_title.size = {width, height}; }
    int GetTitleWidth() const { return m_title.size.x; }
    int GetTitleHeight() const { return m_title.size.y; }
    virtual CPOINT GetTitleLocation() const = 0;

    bool Render(Canvas* canvas) override;
    /// Whether a map point that lies in one of its draw elements hits it: see `XAni::TestPoint`.
    virtual bool TestPoint(CPOINT point, int tolerance, float alpha) = 0;

protected:
    virtual void RenderEntity(Canvas* canvas) = 0;

    bool isHitEverywhere() const { return m_mouseTestMode == QZMOUSE_TEST_MODE{}; }
    bool TestTitleAlpha(CPOINT point, int tolerance) const;
    bool isTitleAbove() const { return m_title.alignment == QZTA_ABOVE; }
    CRECT titleRect() const;

private:
    struct Title {
        uint32_t id = 0;
        QZTITLE_ALIGN alignment = QZTA_ABOVE;
        CPOINT size;
    };

    void RenderTitle(Canvas* canvas);
    /// Null without a title.
    EntitativeTitleManager* titleManager() const;

    Title m_title;
    QZMOUSE_TEST_MODE m_mouseTestMode{};
    bool m_visible = true;
    bool m_entityVisible = true;
    bool m_titleVisible = true;
    bool m_highlight = false;
};

} // namespace Lorivane
