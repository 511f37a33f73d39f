#pragma once

#include "engine/world/map/background_read.h"
#include "engine/world/map/map.h"
#include "engine/world/map/streaming.h"

namespace Lorivane {

/// A map that is read in the background: first its files, then the pictures around a point.
struct MapPrefetch {
    /// For another place on the map that is there.
    MapPrefetch() = default;
    MapPrefetch(FileIOManager& io, const std::wstring& name, const std::wstring& mazeName)
        : name(name), files(std::in_place, name, mazeName)
    {
        for (size_t kind = 0; kind < reads.size(); ++kind)
            reads[kind].start(io, files->paths[kind],
                              [this, kind](const auto& read) { files->bytes[kind] = read.buffer; });
    }

    size_t finishedReads() const { return std::ranges::count(reads, false, &BackgroundRead::isRunning); }

    std::wstring name;
    CPOINT centre;
    bool switchWhenDone = false;

    std::optional<MapFiles> files; ///< Until the map is made of them.
    std::array<BackgroundRead, MapFiles::Count> reads;
    std::unique_ptr<Map> map;
    std::optional<Streaming> streaming;

    int firstPercent = 0;
    size_t pictureCount = 0;
    size_t reported = 0; ///< Files at first, then pictures.
};

} // namespace Lorivane
