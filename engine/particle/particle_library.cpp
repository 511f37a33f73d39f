/*
 * Reads descriptions, emitter paths, shape lists and pictures from the package folder and keeps
 * what was read in maps. A request looks in its map first, reads and parses on a miss, and stores
 * only what succeeded. Descriptions, pictures and atlases go out as shared references, whose use
 * counts tell `collect` what is still held. Paths and shapes go out as plain pointers into their
 * maps and therefore stay until `clear`. The folder must be set before the first read, as it is
 * part of each path but not of the keys.
 */
#include "engine/particle/particle_library.h"

#include "base/repeats.h"
#include "base/utf8.h"
#include "engine/base/milliseconds.h"
#include "engine/io/file_io.h"
#include "engine/particle/particle_log.h"
#include "engine/render/ibase_renderer.h"

namespace Lorivane {
namespace {

// What things count for, in bytes.
constexpr size_t kDescriptionWeight = 440;
constexpr size_t kPathPointWeight = 8;
constexpr size_t kShapeWeight = 40;

/// The record of that name, made by `make` when there is none yet.
template <class Cache, class Make>
auto findOrMake(Cache& cache, const std::wstring& name, Make make)
{
    // `known` is compared again after `make` has run, so `make` must not change this cache. A null
    // record isn't stored, which is why the next request tries again.
    const auto known = cache.find(name);
    const auto record = known != cache.end() ? known->second : make();
    if (record && known == cache.end())
        cache.emplace(name, record);
    return record;
}

/// Of what keeps an effect from playing. The particle log is for those who work on the effects' code.
void tellAuthor(const std::wstring& path, const std::string& fault)
{
    base::logCounted(base::LogPriority::Warning, "main", "The particle file " + base::toUtf8(path) + " " + fault + ".");
}

// Stamps a record each time it is handed out, and `collect` measures idleness from that. Null
// passes through.
template <class Record>
XHardRef<Record> usedNow(XHardRef<Record> record)
{
    if (record)
        record->lastUse = GetMilliSeconds();
    return record;
}

} // namespace

void ParticleLibrary::setFolder(const std::wstring& folder)
{
    m_folder = folder.ends_with(L'/') ? folder : folder + L'/';
}

std::wstring ParticleLibrary::pathOf(const wchar_t* subfolder, const std::wstring& name) const
{
    return m_folder + subfolder + packageName(name);
}

// Having no file reader counts as a missing file. Both logs are written here, so callers needn't
// report a failed read again.
bool ParticleLibrary::read(const char* reader, const wchar_t* subfolder, const std::wstring& name, XBuffer& file)
{
    if (m_files && m_files->GetFileImage(pathOf(subfolder, name), file))
        return true;
    tellAuthor(pathOf(subfolder, name), "is missing");
    m_log.write(L"ParticleManager::%s()--ReadPFSFile failed, fileName: %ls\n", reader, name);
    return false;
}

XHardRef<PSL> ParticleLibrary::description(const std::wstring& fileName)
{
    return findOrMake(m_descriptions, fileName, [&] {
        auto psl = LoadPSLFromFile(fileName);
        return psl ? std::make_shared<PSL>(std::move(*psl)) : nullptr;
    });
}

std::optional<PSL> ParticleLibrary::LoadPSLFromFile(const std::wstring& fileName)
{
    XBuffer file;
    if (!read(__func__, L"psl/", fileName, file))
        return std::nullopt;
    // The parser's own words for what is wrong go to the author's log, while the particle log gets
    // only the file name.
    std::string fault;
    auto psl = LoadPSLFromMem(file, &fault);
    if (!psl)
        tellAuthor(pathOf(L"psl/", fileName), fault);
    if (!psl)
        m_log.write(L"ParticleManager::LoadPSLFromFile()--LoadPSLFromMem failed, fileName: %ls\n", fileName);
    return psl;
}

std::optional<PSL> ParticleLibrary::LoadPSLFromMem(const XBuffer& file, std::string* fault) const
{
    int version = 0;
    auto psl = PSL::parse(file.bytes(), &version, fault);
    // The version is logged even when parsing fails, provided the parser got far enough to set it.
    if (version)
        m_log.write(L"ParticleManager::LoadPSLFromMem()--%d.00 \n", version);
    if (!psl)
        m_log.write(L"ParticleManager::LoadPSLFromMem()--\n");
    return psl;
}

const SampledPath* ParticleLibrary::path(const PSL& description)
{
    // The spacing is part of the key because the points are sampled with it: one file used with
    // two spacings makes two records.
    const std::pair key(description.strFullPathFile, SampledPath::spacingFor(description));
    if (const auto known = m_paths.find(key); known != m_paths.end())
        return &known->second;
    auto path = LoadPathFromFile(key.first, key.second);
    // The address stays good while other paths are added, since a `std::map` doesn't move its
    // elements. Only `clear` ends it.
    return path ? &(m_paths[key] = std::move(*path)) : nullptr;
}

bool ParticleLibrary::read(const char* reader, const wchar_t* subfolder, const std::wstring& name, PObject& object)
{
    XBuffer file;
    if (!read(reader, subfolder, name, file))
        return false;
    // A missing file has been reported by the inner `read` already, so only a file that came but
    // couldn't be parsed is told here.
    const bool isSound = object.LoadFromMem(file);
    if (!isSound)
        tellAuthor(pathOf(subfolder, name), "is damaged");
    return isSound;
}

std::optional<SampledPath> ParticleLibrary::LoadPathFromFile(const std::wstring& name, int spacing)
{
    CPslPathObject object;
    if (!read(__func__, L"path/", name, object))
        return std::nullopt;
    return SampledPath::of(object, spacing);
}

const std::vector<SHAPE>* ParticleLibrary::shapes(const std::wstring& name)
{
    if (const auto known = m_shapes.find(name); known != m_shapes.end())
        return &known->second;
    PSVertexsObject object;
    if (!read("LoadShapeListFromFile", L"vertex/", name, object))
        return nullptr;
    return &(m_shapes[name] = std::move(object.shapes));
}

// For a cached picture the buffer stays empty, which does no harm because the record is found and
// nothing is decoded. The result of the read isn't checked: the decoding that follows decides, and
// reports the failure.
XHardRef<PSPICHANDLESTRUCT> ParticleLibrary::texture(const std::wstring& name)
{
    XBuffer file;
    if (!hasTexture(name))
        m_files->GetFileImage(texturePath(name), file);
    return SaveAsyncReadTextureResource(file, name);
}

// Direct and background reads both end here. Whichever comes first makes the record, and the later
// buffer is ignored.
XHardRef<PSPICHANDLESTRUCT> ParticleLibrary::SaveAsyncReadTextureResource(const XBuffer& file, const std::wstring& name)
{
    return usedNow(findOrMake(m_textures, name, [&] {
        auto picture = PSPICHANDLESTRUCT::decode(*m_renderer, file.bytes(), texturePath(name));
        if (!picture)
            tellAuthor(texturePath(name), "is missing or damaged");
        return picture;
    }));
}

XHardRef<PSTEXTUREINFOSTRUCT> ParticleLibrary::InsertPslTexture(const ParticlePictures& textures,
                                                                const std::wstring& fileName, const PSL& description)
{
    // The key is the description's file name, so `textures` matter only when the atlas is first
    // made. Later systems of that file share it.
    auto atlas = usedNow(findOrMake(m_atlases, fileName, [&] { return makeAtlas(textures, description); }));
    if (!atlas)
        tellAuthor(pathOf(L"psl/", fileName),
                   textures.empty() ? "names no texture" : "names textures that don't go together");
    return atlas;
}

XHardRef<PSTEXTUREINFOSTRUCT> ParticleLibrary::makeAtlas(const ParticlePictures& textures, const PSL& description)
{
    if (textures.empty())
        return nullptr;
    // A single picture is treated as a sheet laid out by the description. Several pictures are
    // joined into one atlas at the display's colour depth, except for descriptions of the sheet
    // version, which fail.
    if (textures.size() == 1)
        return PSTEXTUREINFOSTRUCT::ofSheet(textures.front(), description);
    if (description.version == PSL::kSheetVersion) {
        m_log.write(L"ParticleManager::InsertPslTexture(textureNum:%d, nVesion:%d)--Failed\n", textures.size(),
                    description.version);
        return nullptr;
    }
    auto atlas = PSTEXTUREINFOSTRUCT::GenPSTextureInfo(textures, m_renderer->GetDisplayMode().bitsPerPixel);
    if (!atlas)
        m_log.write(L"ParticleManager::EnsureParticleSystemResouce()-- GenPSTextureInfo()-FAILED \n");
    return atlas;
}

// An estimate from fixed weights for descriptions, paths and shapes; 1000 path points count as
// 8000 bytes. Pictures and atlases bring their own figures.
float ParticleLibrary::megabytesInUse() const
{
    float megabytes = megabytesOf(m_descriptions.size() * kDescriptionWeight);
    for (const auto& [name, texture] : m_textures)
        megabytes += texture->megabytes;
    for (const auto& [name, atlas] : m_atlases)
        megabytes += atlas->megabytes;
    for (const auto& [key, path] : m_paths)
        megabytes += megabytesOf(path.points.size() * kPathPointWeight);
    for (const auto& [name, shapes] : m_shapes)
        megabytes += megabytesOf(shapes.size() * kShapeWeight);
    return megabytes;
}

void ParticleLibrary::collect(float idleSeconds)
{
    // A count of 1 is the cache's own reference, so no system or atlas holds the record.
    const auto isUnheld = [](const auto& entry) { return entry.second.use_count() == 1; };
    const auto isIdle = [&, now = GetMilliSeconds()](const auto& entry) {
        // The clock runs in milliseconds and the limit is in seconds. With a limit of 120, a
        // picture last handed out 130000 ms ago goes if nothing holds it, and one from 110000 ms
        // ago stays.
        return isUnheld(entry) && elapsedBetween(entry.second->lastUse, now) / 1000 > idleSeconds;
    };
    std::erase_if(m_atlases, isIdle); // first, as they hold textures
    std::erase_if(m_textures, isIdle);
    // Descriptions go without any idle time, and are read again when next asked for. Paths and
    // shapes aren't collected at all.
    std::erase_if(m_descriptions, isUnheld);
}

void ParticleLibrary::clear()
{
    const auto drop = [this](auto& cache, const char* kind) {
        // Logs each use count before dropping the cache's reference: 1 means nobody else holds the
        // record, and more means it lives on with its holders.
        for (const auto& [name, record] : cache)
            m_log.write(L"ParticleManager::Destroy()--%sHardRef: %d\n", kind, record.use_count());
        cache.clear();
    };
    drop(m_descriptions, "PSL-");
    // Atlases go before the pictures they hold, so the counts logged for the pictures no longer
    // include atlases that only the cache kept.
    drop(m_atlases, "TEXTURESTRUCT--");
    drop(m_textures, "PSPICHANDLESTRUCT--");
    m_paths.clear();
    m_shapes.clear();
}

} // namespace Lorivane
