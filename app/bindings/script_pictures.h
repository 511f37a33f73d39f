#pragma once

struct lua_State;

namespace Lorivane {
class Renderer;
struct DrawPictureParam;
} // namespace Lorivane

/// renderer:DrawPicture(param), where the rectangles and the colour stay objects of the script's: fields that it has
/// added to `param`.
bool drawPicture(Lorivane::Renderer* renderer, lua_State* state, const Lorivane::DrawPictureParam& param);
