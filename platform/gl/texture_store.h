#pragma once

#include "platform/gl/texture.h"

#include <functional>
#include <map>
#include <unordered_set>

namespace plat {

/// Knows every living texture, to bring it back after a lost context. GL thread only.
class TextureStore {
public:
    /// Answers the package file at a texture's path, empty when it can't be read.
    std::function<base::Bytes(const std::string& path)> read_package = [](const std::string&) { return base::Bytes(); };

    /// The texture of a native file, shared while anyone holds it; null when it can't be read.
    TexturePtr load(const std::string& native_path);

    /// Reloads the textures that are still lost.
    void reload_all() const;

private:
    friend class Texture;

    base::Bytes file_at(const std::string& path) const;

    std::unordered_set<Texture*> m_living;
    std::map<std::string, std::weak_ptr<Texture>> m_native;
};

TextureStore& texture_store();

} // namespace plat
