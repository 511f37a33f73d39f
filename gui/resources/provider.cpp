/*
 * Finds files for the library by joining a resource group's folder and a file name. Loading turns
 * the result into a package path and reads from the packages, while listing uses the same folder
 * on the native file system. Folders are stored with a slash at the end, so that joining is a
 * plain addition.
 */
#include "gui/resources/provider.h"

#include "base/wide_string.h"
#include "engine/io/resource_file.h"
#include "gui/text/strings.h"

#include <filesystem>
#include <fnmatch.h>

namespace gui {

void PFSResourceProvider::loadRawDataContainer(const String& file, CEGUI::RawDataContainer& output, const String& group)
{
    if (file.empty())
        throw CEGUI::InvalidRequestException(
            "PFSResourceProvider::load - Filename supplied for data loading must be valid");
    const auto content = Lorivane::readResource(GetPFSFileName(file, group));
    // Returns without an exception and leaves `output` as it came.
    if (!content || content->empty())
        return;
    // The container owns its array and setData only swaps the pointer, so the old one has to be
    // freed first.
    output.release();
    output.setData(new CEGUI::uint8[content->size()]);
    output.setSize(content->size());
    std::ranges::copy(content->bytes(), output.getDataPtr());
}

size_t PFSResourceProvider::getResourceGroupFileNames(std::vector<String>& names, const String& pattern,
                                                      const String& group)
{
    const std::string folder = toUtf8(getFinalFilename("", group));
    // The caller's list may already hold names; only the new ones are counted.
    const size_t countBefore = names.size();
    std::error_code ignored;
    // With the error code, a folder that can't be opened gives an empty range and no exception.
    for (const auto& entry : std::filesystem::directory_iterator(folder.empty() ? "./" : folder, ignored)) {
        const std::string name = entry.path().filename();
        if (entry.is_regular_file(ignored) && fnmatch(pattern.c_str(), name.c_str(), 0) == 0)
            names.push_back(fromUtf8(name));
    }
    return names.size() - countBefore;
}

String PFSResourceProvider::getFinalFilename(const String& file, const String& group) const
{
    // For an unknown group the folder is empty, and the bare file name remains.
    return getResourceGroupDirectory(group.empty() ? d_defaultResourceGroup : group) + file;
}

std::wstring PFSResourceProvider::GetPFSFileName(const String& file, const String& group) const
{
    return base::lowerAscii(toWide(getFinalFilename(file, group)));
}

void PFSResourceProvider::setResourceGroupDirectory(const String& group, const String& folder)
{
    // "ui" is stored as "ui/", and "ui/" as it is.
    if (!folder.empty())
        m_folders[group] = folder[folder.size() - 1] == '/' ? folder : folder + '/';
}

String PFSResourceProvider::getResourceGroupDirectory(const String& group) const
{
    const auto found = m_folders.find(group);
    return found == m_folders.end() ? String() : found->second;
}

} // namespace gui
