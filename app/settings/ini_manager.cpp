/*
 * Reads and changes ini files in the documents folder, line by line, so that lines it doesn't
 * understand survive a change. Nothing is cached: each read loads the file, and each write goes
 * through `change`, which locks, reads, edits and replaces it as a whole. Content offers the
 * search and the edit on the loaded lines, and both rely on findEntry for what counts as a match.
 */
#include "app/settings/ini_manager.h"

#include "app/log/logger.h"
#include "base/paths.h"
#include "base/utf8.h"
#include "pfs/base_file.h"
#include "pfs/native/file_io.h"
#include "pfs/native/file_lock.h"

#include <algorithm>
#include <fstream>

namespace {

using Lines = std::vector<std::string>;

/// False when there is no such file, or not all of it could be read.
bool readLines(const std::string& path, Lines& lines)
{
    // Binary mode leaves line ends as they are, so a '\r' is cut off by hand. Empty lines are
    // dropped and don't come back when the file is rewritten.
    std::ifstream file(path, std::ios::binary);
    for (std::string line; std::getline(file, line);) {
        if (line.ends_with('\r'))
            line.pop_back();
        if (!line.empty())
            lines.push_back(std::move(line));
    }
    // Reaching the end sets the stream's fail and eof bits but not bad, which stands for a real
    // read error.
    return file.is_open() && !file.bad();
}

bool replaceFile(const std::string& path, const Lines& lines)
{
    std::string text;
    for (const std::string& line : lines)
        text += line + '\n';
    const auto fill = [&](PFS::CBaseFile& file) { return PFS::codeOf(writeAll(file, base::bytesOf(text))); };
    return PFS::CFileIO::replaceFile(base::toWide(path), fill) == PFS::EC_SUCCESS;
}

/// A key may begin with a bracket too: an IPv6 address does.
bool isHeader(std::string_view line)
{
    // "[::1]=5" is therefore an entry, while "[GameConfig]" is a header.
    return line.starts_with('[') && line.find(']') != line.npos && line.find('=') == line.npos;
}

bool isHeaderOf(std::string_view line, std::string_view section)
{
    // For "[GameConfig]" the bracket is at 11, so the 10 characters from index 1 are compared.
    return isHeader(line) && line.substr(1, line.find(']') - 1) == section;
}

// Takes the lines as a template so that `find` gets a const iterator and `set` one it can erase.
auto findEntry(auto& lines, std::string_view section, std::string_view key)
{
    // An empty section means the lines above the first header.
    bool inSection = section.empty();
    return std::ranges::find_if(lines, [&](std::string_view line) {
        if (isHeader(line))
            inSection = isHeaderOf(line, section);
        // The first '=' must follow the key directly: "sound" doesn't match "soundeffect=1", whose
        // '=' is at 11. Blanks count as part of the key.
        return inSection && line.starts_with(key) && line.find('=') == key.size();
    });
}

// Such names couldn't be found again, since a line is split at its first '=' and a header at its
// first ']'. Values may hold '='.
bool areStorable(std::string_view section, std::string_view key)
{
    return section.find_first_of("]=\r\n") == section.npos && key.find_first_of("=\r\n") == key.npos;
}

} // namespace

std::optional<std::string> CIniManager::Content::find(std::string_view section, std::string_view key) const
{
    const auto entry = findEntry(m_lines, section, key);
    return entry != m_lines.end() ? std::optional(entry->substr(key.size() + 1)) : std::nullopt;
}

bool CIniManager::Content::set(const Entry& entry)
{
    const auto& [section, key, value] = entry;
    if (!areStorable(section, key))
        return false;
    if (const auto old = findEntry(m_lines, section, key); old != m_lines.end())
        m_lines.erase(old);
    // Searched only after the erase, which would have made the iterator invalid. A missing section
    // is added at the end of the file.
    auto header = std::ranges::find_if(m_lines, [&](std::string_view line) { return isHeaderOf(line, entry.section); });
    if (header == m_lines.end())
        header = m_lines.insert(header, "[" + section + "]");

    std::string line = key + "=" + value;
    // A line break in the value would turn its rest into a line of its own at the next read.
    std::erase_if(line, [](char character) { return character == '\n' || character == '\r'; });
    m_lines.insert(header + 1, std::move(line));
    return true;
}

CIniManager::CIniManager(std::wstring_view fileName) : m_fileName(base::toUtf8(fileName)) {}

std::string CIniManager::path() const
{
    return CFileUtil::MakePath(CFileUtil::GetDocDir(), m_fileName);
}

// `value` is emptied when there is no entry, so only the result tells a missing entry from an
// empty one.
bool CIniManager::GetValueByName(std::string_view section, std::string_view key, std::string& value) const
{
    const auto stored = content().find(section, key);
    value = stored.value_or("");
    return stored.has_value();
}

bool CIniManager::GetValueByName(std::wstring_view section, std::wstring_view key, std::wstring& value) const
{
    std::string bytes;
    const bool found = GetValueByName(base::toUtf8(section), base::toUtf8(key), bytes);
    value = base::toWide(bytes);
    return found;
}

bool CIniManager::WriteValueByName(std::string_view section, std::string_view key, std::string_view value) const
{
    const Entry entry{std::string(section), std::string(key), std::string(value)};
    return WriteValues({&entry, 1});
}

bool CIniManager::WriteValueByName(std::wstring_view section, std::wstring_view key, std::wstring_view value) const
{
    return WriteValueByName(base::toUtf8(section), base::toUtf8(key), base::toUtf8(value));
}

bool CIniManager::WriteValues(std::span<const Entry> entries) const
{
    // All or nothing: the first entry that can't be stored ends the edit, and `change` then writes
    // none of them.
    return change([&](Content& content) {
        return std::ranges::all_of(entries, [&](const Entry& entry) { return content.set(entry); });
    });
}

CIniManager::Content CIniManager::content() const
{
    Content content;
    readLines(path(), content.m_lines);
    return content;
}

bool CIniManager::change(const std::function<bool(Content&)>& edit) const
{
    const std::string file = path();
    if (file.empty())
        return false;
    const auto fail = [this](const char* why) {
        app::logError(m_fileName + why);
        return false;
    };
    // Held until the return, so that no other holder of the lock can write between the read and
    // the replacement.
    const PFS::FileLock lock(base::toWide(file));
    Content content;
    // The lock has made a missing file. What can't be read isn't empty, and must not be replaced.
    if (!readLines(file, content.m_lines))
        return fail(" can't be read, so it isn't changed");
    const Lines before = content.m_lines;
    if (!edit(content))
        return false;
    // An edit that leaves the lines equal counts as success without touching the file.
    return content.m_lines == before || replaceFile(file, content.m_lines) || fail(" can't be written");
}

void CIniManager::ConnectTwoString(std::string_view prefix, std::string& text)
{
    text = std::string(prefix) + "_" + text;
}
