#pragma once

#include "engine/base/geometry.h"

#include <string>

/// A picture title or an icon beside a name. All characters share them, until the world is left.
struct CharacterPicture {
    /// Read once. Empty when the file is missing.
    static CharacterPicture named(const std::wstring& path);

    explicit operator bool() const { return handle != 0; }
    /// Only while it is in memory.
    Lorivane::CPOINT size() const;
    void draw(Lorivane::CPOINT topLeft) const;

    int handle = 0;
};

namespace game {

void registerCharacterPictures();

} // namespace game
