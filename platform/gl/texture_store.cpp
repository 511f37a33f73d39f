#include "platform/gl/texture_store.h"

#include "base/log.h"

#include <fstream>

namespace plat {
namespace {

base::Bytes read_native(const std::string& path)
{
    base::Bytes bytes;
    std::ifstream file(path, std::ios::binary);
    for (char chunk[16384]; file.read(chunk, sizeof chunk).gcount() > 0;)
        bytes.insert(bytes.end(), chunk, chunk + file.gcount());
    return bytes;
}

} // namespace

TexturePtr TextureStore::load(const std::string& native_path)
{
    std::erase_if(m_native, [](const auto& entry) { return entry.second.expired(); });
    if (const auto known = m_native.find(native_path); known != m_native.end())
        return known->second.lock();

    TexturePtr texture = Texture::from_file(read_native(native_path), native_path);
    if (texture)
        m_native.emplace(native_path, texture);
    return texture;
}

void TextureStore::reload_all(const Reader& reader)
{
    for (Texture* texture : m_living) {
        const std::string& path = texture->path();
        if (texture->gl_name() || path.empty())
            continue;
        if (!texture->reload(m_native.contains(path) ? read_native(path) : reader(path)))
            base::log(base::LogPriority::Warning, "main", "reload texture error: " + path + " \n");
    }
}

void TextureStore::restore_pathless()
{
    for (Texture* texture : m_living)
        if (texture->path().empty())
            texture->restore();
}

TextureStore& texture_store()
{
    static auto& instance = *new TextureStore; // outlives textures that statics hold
    return instance;
}

} // namespace plat
