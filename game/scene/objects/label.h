#pragma once

#include "engine/base/color.h"
#include "engine/base/geometry.h"

#include <string>

/// Red is in the lowest byte: see `rules::tintOf`.
struct LabelColours {
    uint32_t text = 0xFFFFFFFF;
    uint32_t shadow = 0xFF000000;
};

/// A label's colour from "alpha,red,green,blue" in decimal; white unless there are four parts.
uint32_t GetABGRColorByStringNew(const std::wstring& text);

/// A line of text in the world's font, such as a name or a title. It owns its text block.
class Label {
public:
    Label() = default;
    Label(const Label&) = delete;
    ~Label() { release(); }

    /// An empty text leaves none.
    void set(const std::wstring& text);
    /// Takes over a text block of the font manager.
    void adopt(int block);
    void release();
    explicit operator bool() const { return m_block != 0; }

    Lorivane::CPOINT size() const { return m_size; }
    /// Draws nothing outside the view.
    void draw(Lorivane::FPOINT topLeft, LabelColours colours) const;
    void drawCentred(Lorivane::FPOINT topCentre, LabelColours colours) const;

private:
    int m_block = 0;
    Lorivane::CPOINT m_size;
};
