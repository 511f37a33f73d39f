/*
 * Gives tests their folders, whole-file reading and writing, hex conversion, temporary folders and
 * shell commands. The source and build folders are fixed when the program is compiled. runTool
 * relies on shellWord to pass its folder through the shell unchanged.
 */
#include "tests/support/files.h"

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <sys/wait.h>
#include <unistd.h>

namespace test {

namespace fs = std::filesystem;

fs::path sourceFolder()
{
    return SOURCE_FOLDER;
}

fs::path buildFolder()
{
    return BUILD_FOLDER;
}

fs::path samplePackage()
{
    return buildFolder() / "sample/artres";
}

std::string readFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error("cannot read " + path.string());
    std::ostringstream content;
    content << file.rdbuf();
    return std::move(content).str();
}

void writeFile(const fs::path& path, std::string_view content)
{
    // A bare file name has no parent path to create; the absolute path always has one.
    fs::create_directories(fs::absolute(path).parent_path());
    // Without the flush, an error in writing buffered data would surface only in the destructor,
    // which drops it.
    if (!std::ofstream(path, std::ios::binary).write(content.data(), std::ssize(content)).flush())
        throw std::runtime_error("cannot write " + path.string());
}

base::Bytes fromHex(std::string_view digits)
{
    std::string packed(digits);
    std::erase(packed, ' ');
    base::Bytes bytes;
    // std::stoi throws when a pair does not begin with a hex digit.
    for (size_t at = 0; at < packed.size(); at += 2)
        bytes.push_back(static_cast<uint8_t>(std::stoi(packed.substr(at, 2), nullptr, 16)));
    return bytes;
}

std::string toHex(base::ByteView bytes)
{
    constexpr char kDigits[] = "0123456789abcdef";
    std::string text;
    for (const uint8_t byte : bytes)
        text += {kDigits[byte >> 4], kDigits[byte & 15]};
    return text;
}

TemporaryFolder::TemporaryFolder()
{
    // Package paths are folded to lower case, so the name has no capitals, unlike those of mkdtemp.
    for (unsigned number = getpid();; number += 1 << 22) {
        // A taken name moves on by 2^22, past the range of Linux process numbers, so two running
        // processes don't try the same name: 1234, then 4195538.
        m_path = fs::temp_directory_path() / ("kestal-" + std::to_string(number));
        if (fs::create_directory(m_path))
            return;
    }
}

TemporaryFolder::~TemporaryFolder()
{
    // Without the error code, remove_all could throw out of the destructor and end the program.
    std::error_code ignored;
    fs::remove_all(m_path, ignored);
}

std::string shellWord(const fs::path& path)
{
    // A quote can't stand inside single quotes, so it closes them, adds an escaped one and reopens
    // them: it's becomes 'it'\''s'.
    std::string word = "'";
    for (const char character : path.native())
        word += character == '\'' ? std::string("'\\''") : std::string(1, character);
    return word + "'";
}

ToolResult runTool(const std::string& command, const fs::path& folder)
{
    // The parentheses make 2>&1 cover the whole command, even one such as "a; b".
    FILE* pipe = popen(("cd " + shellWord(folder) + " && (" + command + ") 2>&1").c_str(), "r");
    if (!pipe)
        throw std::runtime_error("cannot run " + command);
    ToolResult result;
    char block[4096];
    while (const size_t size = std::fread(block, 1, sizeof block, pipe))
        result.output.append(block, size);
    const int status = pclose(pipe);
    result.status = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    return result;
}

} // namespace test
