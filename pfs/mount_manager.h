#pragma once

#include <string>
#include <vector>

namespace XMLIO {
class CINode;
}

namespace PFSX {

/// Mounts what a mount description lists, and unmounts it again when destroyed.
class CMountManager {
public:
    CMountManager() = default;
    CMountManager(const CMountManager&) = delete;
    CMountManager& operator=(const CMountManager&) = delete;
    ~CMountManager() { Unmount(); }

    /// `path` is a package path if it starts with "/", else a native one. A failing element doesn't stop the others.
    /// Answers 0, the XML reader's code, or the code of the last element that failed.
    int MountDevicesFromXML(std::wstring_view path);
    /// Commits and unmounts in reverse order; what is busy or can't be committed stays mounted for a later try.
    bool Unmount(bool commit = true);

private:
    int mount(const XMLIO::CINode& element);

    std::vector<std::wstring> m_mountPoints;
};

} // namespace PFSX
