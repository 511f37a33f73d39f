#pragma once

#include "engine/render/render_types.h"
#include "engine/world/map/background_read.h"
#include "engine/world/map/streamed.h"

#include <optional>

namespace plat {
class Image;
}

namespace Lorivane {

class EngineBase;

/// Writes the line that tells which file of a map is missing or damaged.
void reportBadMapFile(const std::wstring& path);

/// A tile, or a block of a larger picture.
class MapPicture final : public Streamed {
public:
    MapPicture(EngineBase& engine, std::wstring path) : m_engine(engine), m_path(std::move(path)) {}
    ~MapPicture() { unload(); }

    /// 0 while there is nothing to draw.
    PictureHandle handle() const { return m_handle; }
    bool isLoading() const override { return m_read.isRunning(); }

private:
    void load(bool async) override;
    void unload() override;
    void create(const XBuffer& file, const std::optional<plat::Image>& image);

    EngineBase& m_engine;
    std::wstring m_path;
    PictureHandle m_handle = 0;
    BackgroundRead m_read;
};

/// One picture for each path, shared by the maps that are there.
class PictureRegistry {
public:
    explicit PictureRegistry(EngineBase& engine) : m_engine(engine) {}

    std::shared_ptr<MapPicture> get(const std::wstring& path);
    /// Forgets the pictures that no map has any more.
    void prune();
    size_t textureCount() const;

private:
    EngineBase& m_engine;
    std::unordered_map<std::wstring, std::shared_ptr<MapPicture>> m_pictures;
};

} // namespace Lorivane
