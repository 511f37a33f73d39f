#pragma once

// The GUI library, and the few of its names that nearly every file here needs.

#include <CEGUI/CEGUI.h>

#undef DEBUG // the library defines it, which breaks every enumerator of that name

namespace gui {

using CEGUI::Colour;
using CEGUI::ColourRect;
using CEGUI::EventArgs;
using CEGUI::MouseEventArgs;
using CEGUI::Rectf;
using CEGUI::Sizef;
using CEGUI::String;
using CEGUI::Vector2f;
using CEGUI::Window;
using CEGUI::WindowEventArgs;

} // namespace gui
