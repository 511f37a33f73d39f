/*
 * Walks a folder tree and hands each regular file to a callback as a path relative to the root.
 */
#include "pfs/native/find_files.h"

#include "base/utf8.h"

#include <filesystem>

namespace PFS {

void CFindFiles::DoFind(const std::function<void(const std::wstring&)>& onOneFoundFile) const
{
    namespace fs = std::filesystem;
    const fs::path root = base::toUtf8(m_base);
    std::error_code error;
    fs::recursive_directory_iterator entry(root, fs::directory_options::skip_permission_denied, error);
    for (; !error && entry != end(entry); entry.increment(error)) {
        std::error_code ignored;
        // symlink_status looks at the link itself, so a link to a regular file is not reported.
        if (fs::is_regular_file(entry->symlink_status(ignored)))
            onOneFoundFile(L'/' + base::toWide(entry->path().lexically_relative(root).native()));
    }
}

} // namespace PFS
