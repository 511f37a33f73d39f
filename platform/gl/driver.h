#pragma once

#include "platform/image/pixels.h"

#include <string>

namespace plat {

/// What the GL driver offers. It is asked once for each context, so that nobody needs one to know.
struct Driver {
    int largest_texture = max_picture_side;
    std::string extensions;

    void ask();
    /// Whether the current context is the one that was asked last, with all its objects.
    bool knows_context() const;

private:
    unsigned m_marker = 0; ///< a shader with a text that is found in no other context
    std::string m_mark;
};

/// GL thread only.
Driver& driver();

} // namespace plat
