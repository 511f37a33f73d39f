#pragma once

#include <functional>
#include <string>

namespace PFS {

/// Walks the regular files below a native folder. Symbolic links are left out.
class CFindFiles {
public:
    explicit CFindFiles(std::wstring_view base) : m_base(base) {}

    /// Reports each file relative to the folder, starting with "/" and with the case it has.
    void DoFind(const std::function<void(const std::wstring&)>& onOneFoundFile) const;

private:
    std::wstring m_base;
};

} // namespace PFS
