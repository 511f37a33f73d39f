#pragma once

#include "base/listeners.h"
#include "engine/anim/ani.h"
#include "engine/base/readiness.h"
#include "engine/base/ref.h"

#include <unordered_map>
#include <unordered_set>

namespace plat {
class Image;
}

namespace Lorivane {

class EngineBase;

/// Waits for an animation. One that dies earlier calls `AniManager::RemoveLoadingNotify`, which it may also do
/// while being told.
class AniLoadingNotify {
public:
    /// The first picture is there, and others are still to come.
    virtual void OnLoadAniBaseReady(const std::wstring& path) = 0;
    /// Loading is over: the animation's state is `Ready` or `Failed`.
    virtual void OnLoadAniReady(const std::wstring& path) = 0;

protected:
    ~AniLoadingNotify() = default;
};

/// One animation for each pack path. Users hold it weakly, or hard to keep it from the collector. A path that
/// doesn't start with "/" names a file in the cache folder. GL thread only.
class AniManager {
public:
    explicit AniManager(EngineBase* engine) : m_engine(engine) {}
    AniManager(const AniManager&) = delete;
    AniManager& operator=(const AniManager&) = delete;
    ~AniManager() { Destroy(); }

    /// Reads the pack, but not its pictures, unless that has been done. Without `async` it has been read, or
    /// has failed, when this returns.
    XWeakRef<XAni> GetAni(const std::wstring& path, bool async);
    /// Pack and pictures in the background. Only after the answer `Loading` is `notify`, which may be null, told.
    Readiness AsyncLoadAni(const std::wstring& path, AniLoadingNotify* notify);
    void RemoveLoadingNotify(const std::wstring& path, AniLoadingNotify* notify);

    /// "/error/error.xap" stands in for a pack that is missing or damaged.
    bool SyncLoadXap(const std::wstring& path, XAni& ani);
    /// Loads the pictures that are still missing. One whose file cannot be read is left out.
    bool SyncLoadAni(const XHardRef<XAni>& ani);
    bool LoadAniFromPack(XAni& ani, const PAniPack& pack, const std::wstring& folder);

    void FreeAniPic(XAni& ani);
    void FreeAni(XAni& ani);
    /// Frees everything, held or not, and cancels the reads under way without telling who waits.
    void Destroy();

    /// Forgets animations that memory didn't suffice for, so that whoever uses them has them read again.
    void tryAgain();

    /// Counts the cooldown down.
    void Run(int delta);
    /// Frees the pictures, and later the packs, of idle animations that nobody holds.
    void GarbageCollection(int now);
    /// The same, but all of whatever has been idle for a few seconds; at most once in the cooldown.
    void GarbageCollectionAll();

    // Milliseconds.
    int picGCTime = 20'000;
    int xapGCTime = 300'000;
    int gcCooldown = 10'000;

private:
    class Read;
    class XapReadTask;
    class AniPicReadTask;

    /// An animation with reads under way: first the pack's, then those of its pictures.
    struct Load {
        XHardRef<XAni> ani;
        base::Listeners<AniLoadingNotify*> waiting;
        std::unordered_set<Read*> reads;
        bool picturesWantedAnyway = false;
    };

    XHardRef<XAni> cached(const std::wstring& path, bool async);
    bool buildOrStandIn(XAni& ani, PAniPack& pack, bool parsed, const std::wstring& path);
    bool isLoaded(const XAni::XBigPic& picture) const;
    void createPicture(XAni::XBigPic& picture, base::ByteView file, QZTEXTURE_FORMAT format);
    void createPicture(XAni::XBigPic& picture, const plat::Image& image);
    void freePictures(XAni& ani);
    void freeIdleAnimations(int now, int idleTime);

    bool submit(Load& load, std::unique_ptr<Read> read);
    void readPictures(const std::wstring& path, Load& load);
    void onPackRead(XapReadTask& read);
    void onPictureRead(AniPicReadTask& read);
    void finish(const std::wstring& path, Load& load);

    EngineBase* m_engine;
    std::unordered_map<std::wstring, XHardRef<XAni>> m_anis;
    std::unordered_map<std::wstring, Load> m_loads;
    int m_gcCountdown = 0;
};

} // namespace Lorivane
