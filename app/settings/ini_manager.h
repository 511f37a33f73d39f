#pragma once

#include <span>
#include <string>
#include <string_view>
#include <utility>

/// An INI file in the documents folder. Nothing is cached: each call reads the file, and each write replaces it
/// in one step, so a crash leaves either the old file or the new one. Narrow text is UTF-8.
class CIniManager {
public:
    struct Entry {
        std::string section;
        std::string key;
        std::string value;
    };

    explicit CIniManager(std::string fileName) : m_fileName(std::move(fileName)) {}
    explicit CIniManager(std::wstring_view fileName);

    /// False, with `value` emptied, when the file, the section or the key is missing.
    bool GetValueByName(std::string_view section, std::string_view key, std::string& value) const;
    bool GetValueByName(std::wstring_view section, std::wstring_view key, std::wstring& value) const;

    /// Line breaks are left out of the value. False when the file cannot be written, or cannot hold such a section
    /// or key name.
    bool WriteValueByName(std::string_view section, std::string_view key, std::string_view value) const;
    bool WriteValueByName(std::wstring_view section, std::wstring_view key, std::wstring_view value) const;

    /// Writes several keys, all or none.
    bool WriteValues(std::span<const Entry> entries) const;

    static void ConnectTwoString(std::string_view prefix, std::string& text);

private:
    std::string path() const;

    std::string m_fileName;
};
