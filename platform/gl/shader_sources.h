#pragma once

#include "platform/gl/shaders.h"

#include <string>

namespace plat {

/// In the order of their locations.
inline constexpr std::array attribute_names = {"a_position", "a_color", "a_texCoord"};
/// In the order of `Uniform`.
inline constexpr std::array<const char*, size_t(Uniform::count)> uniform_names = {
    "u_matrix", "u_alpha_value", "u_color", "u_tss_color_op", "u_f_verticle", "u_f_red"};
inline constexpr const char* alpha_sampler_name = "u_texture_alpha";

std::string vertex_source();
std::string fragment_source(Program program);

} // namespace plat
