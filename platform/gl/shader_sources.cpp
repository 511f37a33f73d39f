/*
 * Composes the GLSL text of each program from a few parts. The vertex shader is the same for all;
 * a fragment shader consists of shared declarations, a function `shade` whose body is the
 * program's shading, and a `main` that passes it the program's texel expression. `recipe` chooses
 * those two strings. `Shaders` compiles the result and finds attributes and uniforms by name, so
 * the names here must match the lists in the header.
 */
#include "platform/gl/shader_sources.h"

namespace plat {
namespace {

// Every fragment shader gets all of these, used or not. A uniform that a program doesn't use gets
// location -1, and GL ignores values set there. GLSL ES has no default float precision in fragment
// shaders, so one must be declared before the first float.
constexpr const char* declarations = R"(
    #ifdef GL_FRAGMENT_PRECISION_HIGH
    precision highp float;
    #else
    precision mediump float;
    #endif
    varying vec4 v_color;
    varying vec2 v_texCoord;
    uniform sampler2D u_texture;
    uniform sampler2D u_texture_alpha;
    uniform float u_alpha_value;
    uniform vec4 u_color;
    uniform int u_tss_color_op;
    uniform float u_f_verticle;
    uniform float u_f_red;
)";

constexpr const char* whole_texel = "texture2D(u_texture, v_texCoord)";
constexpr const char* split_texel =
    "vec4(texture2D(u_texture, v_texCoord).rgb, texture2D(u_texture_alpha, v_texCoord).r)";

// Operations not tested for, 0 among them, keep the product of colour and texel. With 4 the vertex
// colour is taken from the texel: 0.8 and 0.3 give 0.5. The alpha is the product in every case.
constexpr const char* operation = R"(
    vec3 rgb = v_color.rgb * texel.rgb;
    if (u_tss_color_op == 1) rgb = texel.rgb;
    else if (u_tss_color_op == 2) rgb = v_color.rgb;
    else if (u_tss_color_op == 3 || u_tss_color_op == 5) rgb = v_color.rgb + texel.rgb;
    else if (u_tss_color_op == 4) rgb = texel.rgb - v_color.rgb;
    else if (u_tss_color_op == 6 || u_tss_color_op == 7) rgb *= 2.0;
    return vec4(rgb, texel.a * v_color.a);
)";

constexpr const char* grey = R"(
    if (v_texCoord.y >= u_f_verticle) return v_color * texel;
    vec4 result = v_color * vec4(vec3((texel.r + texel.g + texel.b) * 0.333), texel.a);
    return v_texCoord.y > u_f_red ? result * 0.5 + vec4(0.8, 0.08, 0.08, 1.0) * 0.5 : result;
)";

// Goes from RGB to hue, saturation and value and back. The small constants keep greys, whose
// chroma is 0, from dividing by zero. Pure green has sector.y = 1/3, which `pure` turns into (0,
// 1, 0) again. A vertex colour of (0, 0.5, 0.5, 1) changes nothing: red shifts the hue, alpha
// scales it, and green and blue count from 0.5.
constexpr const char* hue = R"(
    if (texel.a <= 0.01) return texel;
    float value = max(texel.r, max(texel.g, texel.b));
    float chroma = value - min(texel.r, min(texel.g, texel.b));
    vec3 sector = (texel.gbr - texel.brg) / (6.0 * chroma + 1.0e-5) + vec3(0.0, 1.0, 2.0) / 3.0;
    float hue = fract(value == texel.r ? sector.x : value == texel.g ? sector.y : sector.z);
    float saturation = chroma / (value + 1.0e-5);

    hue = v_color.a * hue + v_color.r;
    saturation = clamp(saturation + 2.0 * (v_color.g - 0.5), 0.0, 1.0);
    value = clamp(value + 2.0 * (v_color.b - 0.5), 0.0, 1.0);

    vec3 pure = clamp(abs(fract(hue + vec3(3.0, 2.0, 1.0) / 3.0) * 6.0 - 3.0) - 1.0, 0.0, 1.0);
    return vec4(value * mix(vec3(1.0), pure, saturation), texel.a * u_alpha_value);
)";

struct Recipe {
    const char* texel;
    const char* shading; ///< the body of a function from `texel` to the fragment's colour
};

Recipe recipe(Program program)
{
    constexpr const char* modulate = "return v_color * texel;";
    switch (program) {
    case Program::textured: break;
    case Program::textured_split_alpha: return {split_texel, modulate};
    case Program::alpha_test: return {whole_texel, "if (texel.a <= u_alpha_value) discard; return v_color * texel;"};
    // A white texel leaves just the vertex colour under `modulate`, without sampling a texture.
    case Program::colour: return {"vec4(1.0)", modulate};
    case Program::texel: return {whole_texel, "return texel;"};
    case Program::tinted_texel: return {whole_texel, "return u_color * texel;"};
    case Program::alpha_mask: return {whole_texel, "return vec4(v_color.rgb, v_color.a * texel.a);"};
    case Program::uniform_colour: return {"vec4(1.0)", "return u_color;"};
    case Program::operation: return {whole_texel, operation};
    case Program::operation_split_alpha: return {split_texel, operation};
    case Program::grey: return {whole_texel, grey};
    case Program::hue: return {whole_texel, hue};
    case Program::hue_split_alpha: return {split_texel, hue};
    }
    return {whole_texel, modulate};
}

} // namespace

std::string vertex_source()
{
    return R"(
        attribute vec4 a_position;
        attribute vec4 a_color;
        attribute vec2 a_texCoord;
        uniform mat4 u_matrix;
        varying vec4 v_color;
        varying vec2 v_texCoord;
        void main() {
            gl_Position = u_matrix * a_position;
            v_color = a_color;
            v_texCoord = a_texCoord;
        }
    )";
}

std::string fragment_source(Program program)
{
    const auto [texel, shading] = recipe(program);
    std::string source(declarations);
    // `shade` has to precede `main`, which calls it. For `Program::texel` this gives "vec4
    // shade(vec4 texel) {return texel;}" and a `main` that passes the texture lookup.
    source.append("vec4 shade(vec4 texel) {").append(shading).append("}\n");
    source.append("void main() { gl_FragColor = shade(").append(texel).append("); }\n");
    return source;
}

} // namespace plat
