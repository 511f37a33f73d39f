/*
 * Finds the bytes behind a texture's path and uses them to restore textures after a lost context.
 * `load` shares textures of native files through weak pointers, and its map also tells `file_at`
 * which paths are native and which belong to the package.
 */
#include "platform/gl/texture_store.h"

#include "base/log.h"

#include <fstream>

namespace plat {
namespace {

base::Bytes read_native(const std::string& path)
{
    base::Bytes bytes;
    std::ifstream file(path, std::ios::binary);
    // The last, partial read fails but still has a count: 20000 bytes come as 16384 and 3616. The
    // next count is 0, as it is for a file that didn't open.
    for (char chunk[16384]; file.read(chunk, sizeof chunk).gcount() > 0;)
        bytes.insert(bytes.end(), chunk, chunk + file.gcount());
    return bytes;
}

} // namespace

TexturePtr TextureStore::load(const std::string& native_path)
{
    // With expired entries gone, a match below can be locked, and no stale entry blocks `emplace`.
    std::erase_if(m_native, [](const auto& entry) { return entry.second.expired(); });
    if (const auto known = m_native.find(native_path); known != m_native.end())
        return known->second.lock();

    TexturePtr texture = Texture::from_file(read_native(native_path), native_path);
    if (texture)
        m_native.emplace(native_path, texture);
    return texture;
}

base::Bytes TextureStore::file_at(const std::string& path) const
{
    return m_native.contains(path) ? read_native(path) : read_package(path);
}

void TextureStore::reload_all() const
{
    for (Texture* texture : m_living)
        if (texture->is_lost() && !texture->reload(file_at(texture->path())))
            base::log(base::LogPriority::Warning, "main", "reload texture error: " + texture->path() + " \n");
}

TextureStore& texture_store()
{
    static auto& instance = *new TextureStore; // outlives textures that statics hold
    return instance;
}

} // namespace plat
