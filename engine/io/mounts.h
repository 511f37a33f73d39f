#pragma once

#include "pfs/mount_flags.h"
#include "pfs/mount_manager.h"

namespace Lorivane {

/// The game's tree of package paths, for as long as this object lives: the storage folder at "/ext", the
/// installed package at "/pkg", and what their mount description lists.
class Mounts {
public:
    Mounts() = default;
    ~Mounts();

    /// False, and a line in the log, when a step fails.
    bool mount();

private:
    bool mountRoot(const wchar_t* point, const std::string& device, PFS::FS_TYPE type);

    std::vector<std::wstring> m_roots;
    PFSX::CMountManager m_described;
};

} // namespace Lorivane
