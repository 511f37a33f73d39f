#pragma once

#include "gui/library.h"

#include <CEGUI/WindowRendererSets/Core/ListHeader.h>
#include <CEGUI/WindowRendererSets/Core/MultiColumnList.h>
#include <CEGUI/WindowRendererSets/Core/ProgressBar.h>
#include <CEGUI/WindowRendererSets/Core/StaticImage.h>
#include <CEGUI/WindowRendererSets/Core/TabControl.h>

// The renderers that differ from the library's in a point or two.

namespace gui {

/// Shows as much of its picture, from the left, as the window's width clip says.
class FalagardStaticImage : public CEGUI::FalagardStaticImage {
public:
    explicit FalagardStaticImage(const String& type);

    /// Turning it off fixes the window at the size of the picture that it has then.
    void SetImageSizeEnable(bool on);
    void render() override;

private:
    bool m_isSizeFree = true;
};

/// Draws the caption itself, outlined and in two tones.
class FalagardTabButton : public CEGUI::WindowRenderer {
public:
    explicit FalagardTabButton(const String& type) : WindowRenderer(type) {}

    void render() override;
};

/// Knows no hover state, and draws the caption of a group button.
class FalagardToggleButton : public CEGUI::WindowRenderer {
public:
    explicit FalagardToggleButton(const String& type) : WindowRenderer(type) {}

    void render() override;
};

class FalagardProgressBar : public CEGUI::FalagardProgressBar {
public:
    using CEGUI::FalagardProgressBar::FalagardProgressBar;

    void render() override;
};

class FalagardMultiColumnList : public CEGUI::FalagardMultiColumnList {
public:
    using CEGUI::FalagardMultiColumnList::FalagardMultiColumnList;

    void render() override;
};

// A property of the look names the type of the windows that these make. The library would take any type.

class FalagardListHeader : public CEGUI::FalagardListHeader {
public:
    using CEGUI::FalagardListHeader::FalagardListHeader;

    CEGUI::ListHeaderSegment* createNewSegment(const String& name) const override;
};

class FalagardTabControl : public CEGUI::FalagardTabControl {
public:
    using CEGUI::FalagardTabControl::FalagardTabControl;

    CEGUI::TabButton* createTabButton(const String& name) const override;
};

} // namespace gui
