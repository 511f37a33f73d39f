/*
 * Loads, shares and frees animations, keeping one per path in `m_anis`. A load has two stages,
 * first the pack and then its pictures, and `m_loads` holds the reads and listeners of each one
 * under way. Worker reads come back through `onPackRead` and `onPictureRead`, and `finish` tells
 * the listeners when the last is done. Synchronous calls can overtake a running load, so the
 * callbacks check the state again before they build anything. The collectors free what nobody
 * outside the cache holds.
 */
#include "engine/anim/ani_manager.h"

#include "base/log.h"
#include "base/memory.h"
#include "base/utf8.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine_base.h"
#include "engine/io/file_io_manager.h"
#include "engine/render/renderer.h"
#include "platform/image/compressed.h"
#include "platform/image/image.h"

#include <utility>

namespace Lorivane {
namespace {

constexpr const wchar_t* kStandInPack = L"/error/error.xap";

// Paths without the leading slash are native ones, which are read at once even when an
// asynchronous load is asked for.
bool isPackagePath(const std::wstring& path)
{
    return path.starts_with(L'/');
}

std::wstring pictureFolder(const std::wstring& packPath)
{
    // The size of the literal includes its closing zero, hence the -1. "/a/run.xap" becomes
    // "/a/run", and a path shorter than four characters becomes empty instead of wrapping round.
    constexpr size_t kExtension = std::size(".xap") - 1;
    return packPath.substr(0, packPath.size() - std::min(packPath.size(), kExtension));
}

// True between the building of the frames and the end of picture loading; a failed animation has
// no pictures to wait for.
bool lacksPictures(const XAni& ani)
{
    return ani.state == XAni::PackLoaded || ani.state == XAni::FirstPictureReady;
}

// The one reference is that of `m_anis`. A Load holds another, which keeps the collectors away
// from an animation while it loads.
bool isOnlyCached(const XHardRef<XAni>& ani)
{
    return ani.use_count() == 1;
}

} // namespace

/// Holds nothing of the animation, which may be freed on the GL thread while the worker reads.
class AniManager::Read : public FileIOManager::AsyncReadTask {
public:
    Read(AniManager& manager, const std::wstring& packPath, const std::wstring& path)
        : AsyncReadTask(path), manager(manager), packPath(packPath)
    {
    }

    AniManager& manager;
    // The key into `m_loads`. For a picture it differs from `path`, which names the picture's own
    // file.
    const std::wstring packPath;
};

class AniManager::XapReadTask : public Read {
public:
    XapReadTask(AniManager& manager, const std::wstring& path) : Read(manager, path, path) {}

    void Execute() override
    {
        // Parsing happens here too, so that the GL thread has only to build the frames. The result
        // stays in the task until `onPackRead` takes it.
        Read::Execute();
        parsed = pack.LoadFromMem(buffer);
    }

    void OnReady() override { manager.onPackRead(*this); }

    PAniPack pack;
    bool parsed = false;
};

class AniManager::AniPicReadTask : public Read {
public:
    AniPicReadTask(AniManager& manager, const std::wstring& packPath, const XAni& ani, size_t index)
        : Read(manager, packPath, ani.bigPics[index]->path), index(index)
    {
    }

    void Execute() override
    {
        Read::Execute();
        // Decoding here spares the frame. The phones' own compressed formats go to the driver as they are.
        const base::ByteView file = buffer.bytes();
        // A file beginning with "DD" is decoded without asking for a compressed format. Where
        // `image` stays empty, `onPictureRead` hands over the file's bytes.
        if (base::textOf(file).starts_with("DD") || !plat::find_compressed(file))
            image = plat::Image::decode(file);
    }

    void OnReady() override { manager.onPictureRead(*this); }

    const size_t index; ///< In the animation's `bigPics`.
    std::optional<plat::Image> image;
};

XWeakRef<XAni> AniManager::GetAni(const std::wstring& path, bool async)
{
    // The caller gets a weak reference, which does not protect the animation from the collectors.
    return cached(path, async);
}

XHardRef<XAni> AniManager::cached(const std::wstring& path, bool async)
{
    XHardRef<XAni>& ani = m_anis[path];
    if (!ani) {
        ani = std::make_shared<XAni>();
        // A new animation would otherwise look idle since tick 0.
        ani->lastUsed = m_engine->GetTick();
        ani->state = XAni::PackLoading;
        if (async && isPackagePath(path)) {
            Load load{ani};
            // The entry is made only once the read is accepted. After a refusal there is none, and
            // the test below loads the pack at once.
            if (submit(load, std::make_unique<XapReadTask>(*this, path)))
                m_loads.emplace(path, std::move(load));
        }
    }
    // A synchronous caller does not wait for a running read. That read's callback later finds the
    // state changed and leaves the frames alone.
    if (ani->state == XAni::PackLoading && !(async && m_loads.contains(path)))
        SyncLoadXap(path, *ani);
    return ani;
}

Readiness AniManager::AsyncLoadAni(const std::wstring& path, AniLoadingNotify* notify)
{
    const XHardRef<XAni> ani = cached(path, true);
    if (ani->state == XAni::Ready)
        return Readiness::Ready;
    if (ani->state == XAni::Failed)
        return Readiness::Unavailable;

    // This may be a load already under way, which the caller then joins, or a fresh entry.
    Load& load = m_loads[path];
    load.ani = ani;
    // No reads means that the pack is already there, so its pictures can be asked for.
    if (load.reads.empty())
        readPictures(path, load);
    // Either no read was accepted or no picture is missing. No callback would come, so the entry
    // goes and the work is finished here.
    if (load.reads.empty()) {
        m_loads.erase(path);
        return SyncLoadAni(ani) ? Readiness::Ready : Readiness::Unavailable;
    }

    if (notify)
        load.waiting.addOnce(notify);
    else
        load.picturesWantedAnyway = true;
    return Readiness::Loading;
}

void AniManager::RemoveLoadingNotify(const std::wstring& path, AniLoadingNotify* notify)
{
    // Reads already submitted carry on. If nobody else wants the pictures, the load ends after the
    // pack.
    if (const auto load = m_loads.find(path); load != m_loads.end())
        load->second.waiting.remove(notify);
}

bool AniManager::SyncLoadXap(const std::wstring& path, XAni& ani)
{
    PAniPack pack;
    const bool parsed =
        isPackagePath(path) ? m_engine->GetFileIOManager()->LoadPObject(path, pack) : pack.LoadFromNativePath(path);
    return buildOrStandIn(ani, pack, parsed, path);
}

bool AniManager::buildOrStandIn(XAni& ani, PAniPack& pack, bool parsed, const std::wstring& path)
{
    if (!parsed) {
        base::log(base::LogPriority::Warning, "main",
                  "The animation " + base::toUtf8(path) + " is missing or damaged.");
        // Marks a failure that may pass, so that `tryAgain` can drop the animation later.
        ani.isLeftOut = base::isMemoryShort();
    }
    if (parsed || m_engine->GetFileIOManager()->LoadPObject(kStandInPack, pack))
        return LoadAniFromPack(ani, pack, pictureFolder(path));
    FreeAni(ani);
    return false;
}

bool AniManager::LoadAniFromPack(XAni& ani, const PAniPack& pack, const std::wstring& folder)
{
    // The handles must go back to the renderer first, because `build` clears the records that hold
    // them.
    FreeAni(ani);
    // A pack whose sections do not match its own count leaves the animation empty and Failed.
    if (pack.sections.size() != pack.sectionCount())
        return false;
    ani.build(pack, folder);
    return true;
}

bool AniManager::SyncLoadAni(const XHardRef<XAni>& ani)
{
    if (!ani || !lacksPictures(*ani))
        return true;

    for (const auto& picture : ani->bigPics) {
        // Skips pictures that an asynchronous load has already brought in.
        if (isLoaded(*picture))
            continue;
        XBuffer file;
        if (m_engine->GetFileIOManager()->GetFileImage(picture->path, file)) {
            createPicture(*picture, file.bytes(), ani->textureFormat);
            continue;
        }
        base::log(base::LogPriority::Warning, "main",
                  "load xappicfile failed!, path is " + base::toUtf8(picture->path) + "\n");
        ani->isLeftOut = base::isMemoryShort();
        if (picture->handle != 0) { // It was there once, so something is worse than an incomplete pack.
            FreeAni(*ani);
            return false;
        }
    }
    ani->state = XAni::Ready;
    return true;
}

bool AniManager::isLoaded(const XAni::XBigPic& picture) const
{
    // A handle alone is not enough: the renderer must still know the picture, or it is loaded
    // again.
    return picture.handle != 0 && m_engine->GetRenderer()->GetPictureInfo(picture.handle);
}

void AniManager::createPicture(XAni::XBigPic& picture, base::ByteView file, QZTEXTURE_FORMAT format)
{
    PictureInfo info{.fileuri = picture.path};
    picture.handle = m_engine->GetRenderer()->LoadPictureFromMem(file, &info, format);
}

void AniManager::createPicture(XAni::XBigPic& picture, const plat::Image& image)
{
    PictureInfo info{.fileuri = picture.path};
    picture.handle = m_engine->GetRenderer()->LoadFromImage(image, &info, true);
}

bool AniManager::submit(Load& load, std::unique_ptr<Read> read)
{
    // Taken before the move empties `read`; the callbacks use this address to strike the task off.
    Read* const submitted = read.get();
    if (!m_engine->GetFileIOManager()->AsyncReadFile(std::move(read)))
        return false;
    load.reads.insert(submitted);
    return true;
}

void AniManager::readPictures(const std::wstring& path, Load& load)
{
    const XAni& ani = *load.ani;
    for (size_t index = 0; index < ani.bigPics.size(); ++index)
        if (!isLoaded(*ani.bigPics[index]))
            submit(load, std::make_unique<AniPicReadTask>(*this, path, ani, index));
}

void AniManager::onPackRead(XapReadTask& read)
{
    m_engine->GetFileIOManager()->loadCounters.animationBytes += read.buffer.size();
    Load& load = m_loads.at(read.path);
    // Must come before the checks on `reads` below, which would otherwise never see it empty.
    load.reads.erase(&read);

    // Somebody in a hurry may have loaded the pack meanwhile.
    if (load.ani->state == XAni::PackLoading)
        buildOrStandIn(*load.ani, read.pack, read.parsed, read.path);

    // Nobody wants the pictures yet, so the load stops with the frames built. A later
    // `AsyncLoadAni` starts from there.
    if (load.waiting.empty() && !load.picturesWantedAnyway) {
        m_loads.erase(read.path);
        return;
    }
    if (lacksPictures(*load.ani))
        readPictures(read.path, load);
    // Covers a failed pack as well as one with nothing to read; the listeners must hear of both.
    if (load.reads.empty())
        finish(read.path, load);
}

void AniManager::onPictureRead(AniPicReadTask& read)
{
    const std::wstring& path = read.packPath;
    Load& load = m_loads.at(path);
    load.reads.erase(&read);

    XAni& ani = *load.ani;
    // While the worker read, the animation may have been freed, completed or rebuilt with fewer
    // pictures, so state, index and handle are all checked again.
    if (lacksPictures(ani) && read.index < ani.bigPics.size() && !isLoaded(*ani.bigPics[read.index])) {
        XAni::XBigPic& picture = *ani.bigPics[read.index];
        if (read.image)
            createPicture(picture, *read.image);
        else
            createPicture(picture, read.buffer.bytes(), ani.textureFormat);
        // One picture that the renderer refuses fails the whole animation. The reads still to come
        // then pass the check above without effect.
        if (picture.handle == 0)
            FreeAni(ani);
    }

    if (load.reads.empty()) {
        finish(path, load);
    } else if (read.index == 0 && ani.state != XAni::Failed) {
        // Picture 0 belongs to the first frames. Taking the larger state keeps an animation that
        // is already Ready from falling back.
        ani.state = std::max(ani.state, XAni::FirstPictureReady);
        load.waiting.forEach([&](AniLoadingNotify* notify) { notify->OnLoadAniBaseReady(path); });
    }
}

void AniManager::finish(const std::wstring& path, Load& load)
{
    if (load.ani->state != XAni::Failed)
        load.ani->state = XAni::Ready;

    // The entry stays while they are told, so that one of them can still remove another, or start a new load in it.
    load.waiting.forEach([&](AniLoadingNotify* notify) {
        // Removed before it is told, so that a listener that registers again from inside the call
        // stays registered.
        load.waiting.remove(notify);
        notify->OnLoadAniReady(path);
    });
    // Looked up afresh, because a listener may have ended the entry. One with new reads stays for
    // their callbacks.
    if (const auto left = m_loads.find(path); left != m_loads.end() && left->second.reads.empty())
        m_loads.erase(left);
}

void AniManager::freePictures(XAni& ani)
{
    // The exchange zeroes the handle as it is freed, so a second call does not free it again.
    for (const auto& picture : ani.bigPics)
        if (picture->handle != 0)
            m_engine->GetRenderer()->FreePicture(std::exchange(picture->handle, 0));
}

void AniManager::FreeAniPic(XAni& ani)
{
    // Relies on the order of the states: those below PackLoaded have no frames. The frames are
    // kept, so the pictures can return without reading the pack again.
    if (ani.state < XAni::PackLoaded)
        return;
    freePictures(ani);
    ani.state = XAni::PackLoaded;
}

void AniManager::FreeAni(XAni& ani)
{
    freePictures(ani);
    ani.clear();
}

void AniManager::Destroy()
{
    // The tasks belong to the file manager and refer back to this object, so they are marked
    // before `m_loads` forgets them.
    for (const auto& [path, load] : m_loads)
        for (Read* read : load.reads)
            read->discarded = true;
    m_loads.clear();
    for (const auto& [path, ani] : m_anis)
        FreeAni(*ani);
    m_anis.clear();
}

void AniManager::tryAgain()
{
    // With the entry gone, the next request loads from the start. Animations that somebody still
    // holds are left for a later call.
    std::erase_if(m_anis, [this](const auto& entry) {
        const XHardRef<XAni>& ani = entry.second;
        const bool ends = ani->isLeftOut && isOnlyCached(ani);
        if (ends)
            FreeAni(*ani);
        return ends;
    });
}

void AniManager::Run(int delta)
{
    // Runs down until it is below zero, which is what `GarbageCollectionAll` waits for.
    if (m_gcCountdown >= 0)
        m_gcCountdown -= delta;
}

void AniManager::GarbageCollection(int now)
{
    // Whole animations go first, by the longer-lived rule for packs; the loop then looks at the
    // pictures of those that remain.
    freeIdleAnimations(now, xapGCTime);
    for (const auto& [path, ani] : m_anis) {
        if (!isOnlyCached(ani) || ani->state <= XAni::PackLoaded)
            continue;
        // A request through `releasePictures` waits until nobody else holds the animation, as the
        // check above comes first.
        if (elapsedBetween(ani->lastUsed, now) > picGCTime || std::exchange(ani->releasePictures, false))
            FreeAniPic(*ani);
    }
}

void AniManager::GarbageCollectionAll()
{
    constexpr int kIdleTime = 5'000;

    if (m_gcCountdown >= 0)
        return;
    // Restarts the wait, so calls in quick succession do one sweep.
    m_gcCountdown = gcCooldown;
    freeIdleAnimations(m_engine->GetTick(), kIdleTime);
}

void AniManager::freeIdleAnimations(int now, int idleTime)
{
    std::erase_if(m_anis, [&](const auto& entry) {
        const XHardRef<XAni>& ani = entry.second;
        // Both conditions are needed: a held animation stays however old its last use, and one
        // exactly `idleTime` old stays too.
        const bool idle = isOnlyCached(ani) && elapsedBetween(ani->lastUsed, now) > idleTime;
        if (idle)
            FreeAni(*ani);
        return idle;
    });
}

} // namespace Lorivane
