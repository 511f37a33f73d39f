#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// An INI file in the documents folder. Nothing is cached: each call reads the file, and each write replaces it
/// in one step, so a crash leaves either the old file or the new one. Narrow text is UTF-8.
class CIniManager {
public:
    struct Entry {
        std::string section;
        std::string key;
        std::string value;
    };

    /// What the file says, for several questions and changes at once.
    class Content {
    public:
        std::optional<std::string> find(std::string_view section, std::string_view key) const;
        /// Line breaks are left out of the value. False when no file can hold such a section or key name.
        bool set(const Entry& entry);

    private:
        friend CIniManager;
        std::vector<std::string> m_lines;
    };

    explicit CIniManager(std::string fileName) : m_fileName(std::move(fileName)) {}
    explicit CIniManager(std::wstring_view fileName);

    /// False, with `value` emptied, when the file, the section or the key is missing.
    bool GetValueByName(std::string_view section, std::string_view key, std::string& value) const;
    bool GetValueByName(std::wstring_view section, std::wstring_view key, std::wstring& value) const;

    /// False when the file can't be read or written, or can't hold such names.
    bool WriteValueByName(std::string_view section, std::string_view key, std::string_view value) const;
    bool WriteValueByName(std::wstring_view section, std::wstring_view key, std::wstring_view value) const;

    /// Writes several keys, all or none.
    bool WriteValues(std::span<const Entry> entries) const;

    /// As far as it can be read.
    Content content() const;
    /// Lets `edit` change the content, and stores it if that answers true. No other client writes the file meanwhile.
    /// False when that fails; a file that can't be read or written is told in the log.
    bool change(const std::function<bool(Content&)>& edit) const;

    static void ConnectTwoString(std::string_view prefix, std::string& text);

private:
    std::string path() const;

    std::string m_fileName;
};
