#include "app/settings/ini_manager.h"

#include "base/paths.h"
#include "base/utf8.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <vector>

#include <unistd.h>

namespace {

using Lines = std::vector<std::string>;

Lines readLines(const std::string& path)
{
    Lines lines;
    std::ifstream file(path, std::ios::binary);
    for (std::string line; std::getline(file, line);) {
        if (line.ends_with('\r'))
            line.pop_back();
        if (!line.empty())
            lines.push_back(std::move(line));
    }
    return lines;
}

bool replaceFile(const std::string& path, const Lines& lines)
{
    const std::string aside = path + ".new";
    std::FILE* file = std::fopen(aside.c_str(), "wb");
    if (!file)
        return false;
    for (const std::string& line : lines) {
        std::fwrite(line.data(), 1, line.size(), file);
        std::fputc('\n', file);
    }
    const bool stored = std::fflush(file) == 0 && !std::ferror(file) && fsync(fileno(file)) == 0;
    if (std::fclose(file) == 0 && stored && std::rename(aside.c_str(), path.c_str()) == 0)
        return true;
    std::remove(aside.c_str());
    return false;
}

/// A key may begin with a bracket too: an IPv6 address does.
bool isHeader(std::string_view line)
{
    return line.starts_with('[') && line.find(']') != line.npos && line.find('=') == line.npos;
}

bool isHeaderOf(std::string_view line, std::string_view section)
{
    return isHeader(line) && line.substr(1, line.find(']') - 1) == section;
}

Lines::iterator findEntry(Lines& lines, std::string_view section, std::string_view key)
{
    bool inSection = section.empty();
    return std::ranges::find_if(lines, [&](std::string_view line) {
        if (isHeader(line))
            inSection = isHeaderOf(line, section);
        return inSection && line.starts_with(key) && line.find('=') == key.size();
    });
}

bool hasStorableNames(const CIniManager::Entry& entry)
{
    return entry.section.find_first_of("]=\r\n") == std::string::npos &&
           entry.key.find_first_of("=\r\n") == std::string::npos;
}

void setEntry(Lines& lines, const CIniManager::Entry& entry)
{
    const auto& [section, key, value] = entry;
    if (const auto old = findEntry(lines, section, key); old != lines.end())
        lines.erase(old);
    auto header = std::ranges::find_if(lines, [&](std::string_view line) { return isHeaderOf(line, entry.section); });
    if (header == lines.end())
        header = lines.insert(header, "[" + section + "]");

    std::string line = key + "=" + value;
    std::erase_if(line, [](char character) { return character == '\n' || character == '\r'; });
    lines.insert(header + 1, std::move(line));
}

} // namespace

CIniManager::CIniManager(std::wstring_view fileName) : m_fileName(base::toUtf8(fileName)) {}

std::string CIniManager::path() const
{
    return CFileUtil::MakePath(CFileUtil::GetDocDir(), m_fileName);
}

bool CIniManager::GetValueByName(std::string_view section, std::string_view key, std::string& value) const
{
    Lines lines = readLines(path());
    const auto entry = findEntry(lines, section, key);
    value = entry != lines.end() ? entry->substr(key.size() + 1) : "";
    return entry != lines.end();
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
    const std::string file = path();
    if (file.empty())
        return false;
    Lines lines = readLines(file);
    for (const Entry& entry : entries) {
        if (!hasStorableNames(entry))
            return false;
        setEntry(lines, entry);
    }
    return replaceFile(file, lines);
}

void CIniManager::ConnectTwoString(std::string_view prefix, std::string& text)
{
    text = std::string(prefix) + "_" + text;
}
