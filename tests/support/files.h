#pragma once

#include "base/bytes.h"

#include <filesystem>
#include <string>

namespace test {

std::filesystem::path sourceFolder();
std::filesystem::path buildFolder();
/// The built sample game's package tree. Tests only read it; they depend on the target sample_game.
std::filesystem::path samplePackage();

/// Both throw when they fail. Writing makes the folders on the way.
std::string readFile(const std::filesystem::path& path);
void writeFile(const std::filesystem::path& path, std::string_view content);

/// The bytes of "0a FF 10"; blanks are skipped.
base::Bytes fromHex(std::string_view digits);
/// Lower-case digits without blanks.
std::string toHex(base::ByteView bytes);

/// A new, empty folder that goes away with all its content.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& path() const { return m_path; }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return m_path / name; }

private:
    std::filesystem::path m_path;
};

struct ToolResult {
    int status = 0;
    std::string output; ///< standard output and standard error
};

/// The path as one word of a shell command, whatever characters it holds.
std::string shellWord(const std::filesystem::path& path);

/// Runs a shell command in `folder`.
ToolResult runTool(const std::string& command, const std::filesystem::path& folder = ".");

} // namespace test
