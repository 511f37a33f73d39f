#include "engine/io/mounts.h"

#include "base/log.h"
#include "base/paths.h"
#include "base/utf8.h"
#include "engine/io/resource_file.h"
#include "pfs/env.h"
#include "pfs/out_log.h"

#include <cwchar>

namespace Lorivane {
namespace {

/// What the packages say of a slip in the mount list is for its author: the game doesn't start with it.
class MountLog : public PFS::COutLog {
public:
    MountLog() { PFS::setOutLog(this); }
    ~MountLog() override { PFS::setOutLog(&m_before); }

private:
    void VPrint(const wchar_t* format, va_list arguments) override
    {
        wchar_t line[1024] = {};
        std::vswprintf(line, std::size(line) - 1, format, arguments);
        base::log(base::LogPriority::Error, "main", base::toUtf8(line));
    }

    PFS::COutLog& m_before = PFS::outLog();
};

bool report(bool success, const char* ifSo, const char* ifNot)
{
    base::log(base::LogPriority::Debug, "main", success ? ifSo : ifNot);
    return success;
}

/// A description in the storage folder, where updates go, overrides the installed one.
const wchar_t* findDescription()
{
    constexpr const wchar_t* kStored = L"/ext/cfg/mount_android.lmx";
    constexpr const wchar_t* kInstalled = L"/pkg/assets/zvor_assets/artres/cfg/mount_android.lmx";
    return PFS::CEnv::IsFileExisting(kInstalled) && !PFS::CEnv::IsFileExisting(kStored) ? kInstalled : kStored;
}

} // namespace

Mounts::~Mounts()
{
    // What can't be saved is given up: a mount that stays would be in the way of the next start.
    if (!m_described.Unmount())
        m_described.Unmount(false);
    for (const std::wstring& root : m_roots)
        PFS::CEnv::Unmount(root, false);
    forgetScramblingFlag();
}

bool Mounts::mount()
{
    const MountLog log;
    forgetScramblingFlag();
    if (!report(mountRoot(L"/ext", CFileUtil::GetRootDir() + "/artres", PFS::FST_NATIVE), "mount root succ.\n",
                "mount root error.\n"))
        return false;

    const std::string package = CFileUtil::GetApkDir();
    if (!report(package.empty() || mountRoot(L"/pkg", package, PFS::FST_RUN_ZIP), "mount apk succ.\n",
                "mount apk error.\n"))
        return false;

    return report(m_described.MountDevicesFromXML(findDescription()) == 0, "mount xml android succ.\n",
                  "mount xml android err.\n");
}

bool Mounts::mountRoot(const wchar_t* point, const std::string& device, PFS::FS_TYPE type)
{
    if (!PFS::CEnv::Mount(point, base::toWide(device), type, PFS::MT_NO_META))
        return false;
    m_roots.push_back(point);
    return true;
}

} // namespace Lorivane
