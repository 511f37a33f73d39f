#pragma once

#include "gui/library.h"

#include <map>
#include <string>

namespace gui {

/// Finds the GUI's files in the packages: each resource group stands for a folder there.
class PFSResourceProvider : public CEGUI::ResourceProvider {
public:
    /// Unscrambled; empty when the file is missing. An empty name throws CEGUI::InvalidRequestException.
    void loadRawDataContainer(const String& file, CEGUI::RawDataContainer& output, const String& group) override;
    /// Packages can't be listed: this looks in the native folder of that name.
    size_t getResourceGroupFileNames(std::vector<String>& names, const String& pattern, const String& group) override;

    /// An empty group is the default one.
    String getFinalFilename(const String& file, const String& group) const;
    /// The same as a package path, in lower case.
    std::wstring GetPFSFileName(const String& file, const String& group) const;

    /// Ignores an empty folder.
    void setResourceGroupDirectory(const String& group, const String& folder);
    /// Ends in "/"; empty for an unknown group.
    String getResourceGroupDirectory(const String& group) const;
    void clearResourceGroupDirectory(const String& group) { m_folders.erase(group); }

private:
    std::map<String, String, CEGUI::StringFastLessCompare> m_folders;
};

} // namespace gui
