#pragma once

#include "base/paths.h"
#include "base/utf8.h"
#include "pfs/env.h"
#include "pfs/file.h"
#include "pfs/mount/mount_table.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

#include <csignal>
#include <random>
#include <sys/resource.h>

namespace test {

/// Bytes that don't compress.
inline std::string noise(size_t size, unsigned seed = 1)
{
    std::mt19937 random(seed);
    std::string bytes(size + 3, '\0');
    for (size_t i = 0; i < size; i += 4)
        base::storeLE<uint32_t>(&bytes[i], random());
    bytes.resize(size);
    return bytes;
}

/// Bytes that do.
inline std::string prose(size_t size)
{
    std::string text;
    for (int line = 0; text.size() < size; ++line)
        text += "line " + std::to_string(line * 7919 % 1000) + " of the story\n";
    text.resize(size);
    return text;
}

inline std::string textOf(const PFS::CImageData& image)
{
    return std::string(base::textOf(image.bytes()));
}

inline PFS::CImageData imageOf(std::string_view bytes)
{
    return PFS::CImageData(PFS::CDataBlock(base::bytesOf(bytes)));
}

/// While it lives, no file can be written beyond `size`.
class FileSizeLimit {
public:
    FileSizeLimit(rlim_t size, void (*onExcess)(int)) : m_handler(std::signal(SIGXFSZ, onExcess))
    {
        getrlimit(RLIMIT_FSIZE, &m_before);
        const rlimit limit{size, m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }

    ~FileSizeLimit()
    {
        setrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, m_handler);
    }

private:
    void (*m_handler)(int);
    rlimit m_before;
};

/// For `run`: the package 7zip calls it differently in each release of Debian.
inline const std::string kSevenZip = "$(command -v 7zz || command -v 7z)";

constexpr unsigned kWritable = PFS::MT_WRITABLE | PFS::MT_NO_META;

/// An empty tree, and a folder that also serves as the device's storage.
class Packages : public testing::Test {
protected:
    Packages() { CFileUtil::SetHostPaths(m_folder.path(), ""); }
    ~Packages() override { PFS::CEnv::Reset(); }

    std::filesystem::path at(const std::string& name) const { return m_folder / name; }
    std::wstring native(const std::string& name) const { return base::toWide(at(name).native()); }
    void put(const std::string& name, std::string_view content) const { writeFile(at(name), content); }

    /// Runs a shell command in the folder, whatever the user's language, and fails the test unless it succeeds.
    std::string run(const std::string& command) const
    {
        const ToolResult result = runTool("export LC_ALL=C.UTF-8; " + command, m_folder.path());
        EXPECT_EQ(result.status, 0) << command << "\n" << result.output;
        return result.output;
    }

    std::string runFormats(const std::string& arguments) const
    {
        return run("python3 " + shellWord(sourceFolder() / "tests/pfs/formats.py") + " " + arguments);
    }

    /// The last error after mounting a file or folder of the storage.
    int mount(std::wstring_view point, const std::string& name, PFS::FS_TYPE type, unsigned flags = PFS::MT_NO_META)
    {
        PFS::CEnv::Mount(point, native(name), type, flags);
        return PFS::lastError();
    }

    static PFS::CPFSBase& mounted(std::wstring_view point)
    {
        return *PFS::CPacketFileSystem::GetInstance().mountedAt(point);
    }

    /// The content, or "error" and the code.
    static std::string read(std::wstring_view path)
    {
        const auto content = PFS::readFile(path);
        return content ? textOf(*content) : "error " + std::to_string(PFS::lastError());
    }

    static bool write(std::wstring_view path, std::string_view content)
    {
        PFS::CFile file;
        return file.Open(path, PFS::FM_ANEW, PFS::FA_WRITE) && writeAll(file, base::bytesOf(content));
    }

    /// The last error that a failed operation left; 0 if it didn't fail.
    static int failure(bool succeeded) { return succeeded ? 0 : PFS::lastError(); }

private:
    TemporaryFolder m_folder;
};

} // namespace test
