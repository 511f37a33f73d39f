#pragma once

#include "platform/gl/gl_name.h"

#include <array>
#include <cstdint>

namespace plat {

/// "Colour" is the vertex colour. The `split_alpha` programs take the texel's alpha from the red of unit 1.
enum class Program {
    textured = 0, ///< colour x texel
    textured_split_alpha = 1,
    alpha_test = 2, ///< as `textured`, without the texels whose alpha is at most `Uniform::alpha_value`
    colour = 3,
    texel = 4,
    tinted_texel = 5, ///< texel x `Uniform::colour`
    alpha_mask = 6,   ///< colour x the texel's alpha
    uniform_colour = 7,
    operation = 8, ///< colour and texel combined by `Uniform::colour_operation`
    operation_split_alpha = 9,
    grey = 10, ///< grey above the texture row `Uniform::grey_until`, of that reddish below `Uniform::red_from`
    hue = 12,  ///< the colour adjusts hue, saturation and value; opacity is `Uniform::alpha_value`
    hue_split_alpha = 13,
};

enum class Uniform { matrix, alpha_value, colour, colour_operation, grey_until, red_from, count };

/// The shader programs, each built when it is first used. GL thread only.
class Shaders {
public:
    /// Makes the program current and gives it the present matrices. Throws `std::runtime_error` with the driver's
    /// message when it doesn't build.
    void use(Program program);
    GLuint program(Program program);
    /// Gives the present matrices to the current program, for drawing on without another `use`.
    void matrix_changed();

    // These set a uniform of the current program.
    void set(Uniform uniform, int value);
    void set(Uniform uniform, float value);
    void set(Uniform uniform, const std::array<float, 4>& value);

    /// Drops all programs, so that they are built anew.
    void rebuild();

private:
    struct Built {
        GlName name{GlName::Kind::program};
        std::array<GLint, size_t(Uniform::count)> uniforms{};
        uint64_t matrix_revision = 0;
    };

    Built& built(Program program);
    GLint location(Uniform uniform) const;

    std::array<Built, size_t(Program::hue_split_alpha) + 1> m_programs;
    Built* m_current = nullptr;
};

Shaders& shaders();

} // namespace plat
