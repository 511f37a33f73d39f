#pragma once

#include "engine/particle/emitter_path.h"
#include "engine/particle/format/object_files.h"
#include "engine/particle/format/psl.h"
#include "engine/particle/particle_pictures.h"

#include <map>

namespace Lorivane {

class IFileIO;
class ParticleLog;

/// The files of the particle systems, each read once and shared. What fails answers null, and is tried again the
/// next time. Dropping a record never harms a system that holds it.
class ParticleLibrary {
public:
    /// Without `files` no description is found, and so nothing asks for the renderer either.
    ParticleLibrary(IBaseRenderer* renderer, IFileIO* files, const ParticleLog& log)
        : m_renderer(renderer), m_files(files), m_log(log)
    {
    }

    void setFolder(const std::wstring& folder);
    std::wstring texturePath(const std::wstring& name) const { return pathOf(L"texture/", name); }

    std::optional<PSL> LoadPSLFromMem(const XBuffer& file, std::string* fault = nullptr) const;
    XHardRef<PSL> description(const std::wstring& fileName);
    // Valid until `clear`.
    const SampledPath* path(const PSL& description);
    const std::vector<SHAPE>* shapes(const std::wstring& name);

    bool hasTexture(const std::wstring& name) const { return m_textures.contains(name); }
    XHardRef<PSPICHANDLESTRUCT> texture(const std::wstring& name);
    /// The same from a file that was read in the background.
    XHardRef<PSPICHANDLESTRUCT> SaveAsyncReadTextureResource(const XBuffer& file, const std::wstring& name);

    /// What the systems of that file draw from, made of `textures` the first time.
    XHardRef<PSTEXTUREINFOSTRUCT> InsertPslTexture(const ParticlePictures& textures, const std::wstring& fileName,
                                                   const PSL& description);

    float megabytesInUse() const;
    /// Drops what no system holds: descriptions at once, pictures when they have been idle for that long.
    void collect(float idleSeconds);
    void clear();

private:
    template <class Record>
    using Cache = std::map<std::wstring, XHardRef<Record>>;

    std::wstring pathOf(const wchar_t* subfolder, const std::wstring& name) const;
    /// `reader` names the caller in the log.
    bool read(const char* reader, const wchar_t* subfolder, const std::wstring& name, XBuffer& file);
    bool read(const char* reader, const wchar_t* subfolder, const std::wstring& name, PObject& object);
    std::optional<PSL> LoadPSLFromFile(const std::wstring& fileName);
    std::optional<SampledPath> LoadPathFromFile(const std::wstring& name, int spacing);
    XHardRef<PSTEXTUREINFOSTRUCT> makeAtlas(const ParticlePictures& textures, const PSL& description);

    IBaseRenderer* m_renderer;
    IFileIO* m_files;
    const ParticleLog& m_log;
    std::wstring m_folder;

    Cache<PSL> m_descriptions;
    Cache<PSPICHANDLESTRUCT> m_textures;
    Cache<PSTEXTUREINFOSTRUCT> m_atlases;
    std::map<std::pair<std::wstring, int>, SampledPath> m_paths; ///< By name and spacing.
    std::map<std::wstring, std::vector<SHAPE>> m_shapes;
};

} // namespace Lorivane
