/*
 * Asks the current GL context for its limits and leaves a marker shader in it, by whose source
 * text that context can be recognised later.
 */
#include "platform/gl/driver.h"

#include <GLES2/gl2.h>

namespace plat {

void Driver::ask()
{
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest_texture);
    if (const auto* offered = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS)))
        extensions = offered;

    // Counts up with each call, so the text differs between contexts even where shader names
    // repeat.
    static int asked = 0;
    m_mark = "// context " + std::to_string(++asked);
    const char* text = m_mark.c_str();
    m_marker = glCreateShader(GL_VERTEX_SHADER);
    glShaderSource(m_marker, 1, &text, nullptr);
}

bool Driver::knows_context() const
{
    char text[32] = "";
    if (glIsShader(m_marker))
        glGetShaderSource(m_marker, sizeof text, nullptr, text);
    return m_marker && text == m_mark;
}

Driver& driver()
{
    static auto& instance = *new Driver; // textures may still be made while the process ends
    return instance;
}

} // namespace plat
