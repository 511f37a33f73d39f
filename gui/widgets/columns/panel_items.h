#pragma once

#include "base/life.h"
#include "gui/widgets/painter.h"

namespace gui {

/// An entry of a Panelbox: a plate with a name and an introduction, and more lines while it is open.
class PanelItem : public base::Life {
public:
    struct Texts {
        String name, intro, tips, details;
    };

    virtual ~PanelItem() = default;

    unsigned getID() const { return m_id; }
    void* getUserData() const { return m_userData; }
    bool getIsOpen() const { return m_isOpen; }
    void toggleIsOpen() { m_isOpen = !m_isOpen; }
    /// That of its plate; nothing while it is hidden.
    Sizef getSize() const;
    virtual bool operator<(const PanelItem& other) const { return m_id < other.m_id; }

    /// Whether the box's progress bar belongs on it.
    virtual bool wantsProgressBar() const { return false; }
    virtual int getValue() const { return 0; }
    virtual void draw(const Painter& painter, const Rectf& area, const Rectf& clip, bool isHovered) const;

    const CEGUI::Image* icon = nullptr;
    bool isHidden = false;

protected:
    struct Line {
        const String& text;
        float top;
        ColourRect colours;
        CEGUI::argb_t outline; ///< 0 for none
    };

    PanelItem(Texts texts, unsigned id, void* userData) : m_texts(std::move(texts)), m_id(id), m_userData(userData) {}

    virtual bool isAchieved() const { return true; }
    /// The first two are always shown.
    virtual std::vector<Line> lines() const = 0;
    const CEGUI::Image* plate(const char* look) const;

    Texts m_texts;

private:
    const CEGUI::Image* background() const { return plate(isAchieved() ? "Normal" : "Disable"); }

    unsigned m_id;
    void* m_userData;
    bool m_isOpen = false;
};

/// An achievement. The finished ones come first, the latest of them at the top.
class PanelChengJiuItem : public PanelItem {
public:
    PanelChengJiuItem(Texts texts, bool hasProgress, int value, int64_t finishTime, unsigned id,
                      void* userData = nullptr);

    /// Above 0 once it is finished.
    void SetFinishTime(int64_t time) { m_finishTime = time; }

    bool operator<(const PanelItem& other) const override;
    bool wantsProgressBar() const override { return m_hasProgress && !isAchieved(); }
    int getValue() const override { return m_value; }
    void draw(const Painter& painter, const Rectf& area, const Rectf& clip, bool isHovered) const override;

    /// Shown at the right, in the size of the icon.
    const CEGUI::Image* badge = nullptr;

private:
    bool isAchieved() const override { return m_finishTime > 0; }
    std::vector<Line> lines() const override;

    bool m_hasProgress;
    int m_value;
    int64_t m_finishTime;
};

/// A title.
class PanelChengWeiItem : public PanelItem {
public:
    PanelChengWeiItem(Texts texts, unsigned id, void* userData = nullptr) : PanelItem(std::move(texts), id, userData) {}

private:
    std::vector<Line> lines() const override;
};

/// An adventure; its value is 0 until it is achieved.
class PanelQiYuanItem : public PanelItem {
public:
    PanelQiYuanItem(Texts texts, int value, unsigned id, void* userData = nullptr)
        : PanelItem(std::move(texts), id, userData), m_value(value)
    {
    }

    int getValue() const override { return m_value; }

private:
    bool isAchieved() const override { return m_value != 0; }
    std::vector<Line> lines() const override;

    int m_value;
};

} // namespace gui
