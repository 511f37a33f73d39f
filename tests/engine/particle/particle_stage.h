/*
 * Stands in for the renderer and the file packages so that particle systems can run in plain
 * memory. The stage turns key text into a system file, stores it under a fresh name and lets the
 * manager load it. What the system then draws ends in the renderer's public records, where tests
 * read it. Quads are kept as views of the caller's vertices and fans as copies, which decides how
 * long each may be used.
 */
#pragma once

#include "base/random.h"
#include "engine/io/file_io_manager.h"
#include "engine/particle/particle_manager.h"
#include "engine/render/ibase_renderer.h"

#include <map>

namespace test {

/// `keys` are "key=value" with blanks between them.
inline std::string pslText(std::string keys, int version = 4)
{
    // Blanks separate the keys, so a value cannot contain one.
    std::ranges::replace(keys, ' ', '\n');
    return "[ParticleSystem " + std::to_string(version) + ".00]\n" + keys + "\n";
}

inline base::Bytes widened(std::string_view text)
{
    // The vector starts as zeros, so only the low byte of each two-byte unit is written. This
    // gives UTF-16 with the low byte first, for ASCII text.
    base::Bytes units(2 * text.size());
    for (size_t i = 0; i < text.size(); ++i)
        units[2 * i] = text[i];
    return units;
}

inline base::Bytes pslFile(const std::string& keys, int version = 4)
{
    return widened(pslText(keys, version));
}

/// Takes any file for a picture of 32 x 32, and draws nothing.
class PaperRenderer : public Lorivane::IBaseRenderer {
    using Handle = Lorivane::PictureHandle;
    using Info = Lorivane::PictureInfo;
    using Format = Lorivane::QZTEXTURE_FORMAT;
    using Factor = Lorivane::QZALPHABLEND_TYPE;
    using State = Lorivane::ParticleState;
    using Vertices = std::span<const Lorivane::TCT1VERTEX>;

public:
    std::map<Handle, Info> pictures;
    /// Of the last call; valid until the system draws again.
    Vertices quads;
    std::span<const Lorivane::UTCT1VERTEX> worldQuads;
    // Copies that pile up from call to call until the test clears them.
    std::vector<std::vector<Lorivane::TCT1VERTEX>> fans;

    Lorivane::XDisplayMode GetDisplayMode() const override { return {960, 640, 32}; }
    Handle LoadPictureFromMem(base::ByteView, Info* info, Format format, Lorivane::QZPOOL_TYPE, Handle) override
    {
        return NewPicture(32, 32, info, format);
    }
    Handle NewPicture(int width, int height, Info* info, Format) override
    {
        *info = pictures[++m_last] = {width, height};
        return m_last;
    }
    // Erase answers the number removed, so an unknown handle gives false.
    bool FreePicture(Handle handle) override { return pictures.erase(handle); }
    bool GetPictureInfo(Handle handle, Info& info) const override
    {
        // Throws std::out_of_range for a handle that was never given out or is already freed.
        info = pictures.at(handle);
        return true;
    }
    bool DrawParticles(Handle, Vertices drawn, State) override { return !(quads = drawn).empty(); }
    bool DrawParticles(Handle, decltype(worldQuads) drawn, State) override { return !(worldQuads = drawn).empty(); }
    bool DrawTriangleFan(Handle, Vertices fan, State) override
    {
        return !fans.emplace_back(fan.begin(), fan.end()).empty();
    }

    bool GetPictureInfo(Handle, int&, int&, int&) const override { return false; }
    bool GetPictureData(Handle, std::span<uint8_t>, const Lorivane::CRECT*) override { return true; }
    bool SetPictureData(Handle, base::ByteView, const Lorivane::CRECT*) override { return true; }
    bool CollectParticles(Handle, Lorivane::QZTEXCOLORBLEND_TYPE, Lorivane::PSL_RENDSTATE, Vertices) override
    {
        return false;
    }
    void BatchDrawParticles() override {}
    void SetAlphaBlendSrcType(Factor) override {}
    void SetAlphaBlendDstType(Factor) override {}
    Factor GetAlphaBlendSrcType() const override { return {}; }
    Factor GetAlphaBlendDstType() const override { return {}; }

private:
    // Raised before use, so the first handle is 1 and 0 is not given out.
    Handle m_last = 0;
};

struct FilesInMemory : Lorivane::FileIOManager {
    std::map<std::wstring, base::Bytes> contents;

    bool GetFileImage(const std::wstring& path, Lorivane::XBuffer& out) override
    {
        if (contents.contains(path))
            out = Lorivane::XBuffer(contents[path]);
        // A stored file without bytes counts as missing.
        return !out.empty();
    }
};

/// The particle manager without GL and packages, for looking at single vertices.
struct ParticleStage {
    ParticleStage()
    {
        // The same seed for each stage keeps random births and speeds the same from run to run.
        base::seedRandom(1);
        manager.SetParticlePath(L"");
        // One byte is enough, since the renderer takes any file for a picture, but an empty one
        // would count as missing.
        files.contents[L"/texture/dot"] = {1};
    }

    /// A loaded system of those keys and one texture.
    Lorivane::ParticleSystemHandle create(const std::string& keys, const Lorivane::PSParameter& parameters = {})
    {
        // Storing the file below raises the count, so the next system gets another name.
        const std::wstring name = std::to_wstring(files.contents.size());
        files.contents[L"/psl/" + name + L".psl"] = pslFile("TextureNum=1 Texture0=dot " + keys);
        return manager.CreateParticleSystem(name, parameters, true);
    }

    // Renderer and files come before the manager, which holds pointers to both and is destroyed
    // first.
    PaperRenderer renderer;
    FilesInMemory files;
    Lorivane::ParticleManager manager{&renderer, &files, true};
};

} // namespace test
