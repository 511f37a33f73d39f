#pragma once

#include "engine/base/geometry.h"

#include <string>
#include <utility>

namespace game {

/// A picture of the renderer that is freed with this. It may be empty, and then draws nothing.
class ScreenPicture {
public:
    ScreenPicture() = default;
    ScreenPicture(ScreenPicture&& other) noexcept : ScreenPicture(std::exchange(other.m_handle, 0), other.m_captured) {}
    ScreenPicture& operator=(ScreenPicture other) noexcept;
    ~ScreenPicture();

    /// A missing file is logged.
    static ScreenPicture load(const std::wstring& path);
    /// What the world shows now; empty in the background and without a map.
    static ScreenPicture ofWorld();
    static ScreenPicture adoptCapture(int handle) { return {handle, true}; }

    explicit operator bool() const { return m_handle != 0; }
    /// `alpha` from 0 to 1.
    void coverScreen(float alpha) const;
    /// At its own size.
    void drawAt(Lorivane::CPOINT topLeft, float alpha) const;

private:
    ScreenPicture(int handle, bool captured) : m_handle(handle), m_captured(captured) {}
    void draw(const Lorivane::CRECT& rect, float alpha) const;

    int m_handle = 0;
    bool m_captured = false;
};

} // namespace game
