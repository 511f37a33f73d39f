/*
 * Checks how settings are read from and written to an ini file in a temporary folder, and that
 * neither odd texts, failed writes nor other processes damage it. The tests write through
 * CIniManager or the account functions and then read values back or compare the whole file. Cases
 * that need a full disk, another user or several clients run in child processes, which report
 * through their exit code or the shared file.
 */
#include "app/session/account_file.h"
#include "app/settings/ini_manager.h"
#include "base/paths.h"
#include "tests/support/files.h"

#include <gtest/gtest.h>

#include <csignal>

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Ini : testing::Test {
    // The member ini is constructed before this body sets the folder, so its bare file name has to
    // be resolved when it is used.
    Ini() { CFileUtil::SetHostPaths(folder.path(), ""); }

    std::optional<std::string> read(std::string_view section, std::string_view key) const
    {
        std::string value;
        // Keeps a missing key (nullopt) apart from one with an empty value.
        return ini.GetValueByName(section, key, value) ? std::optional(value) : std::nullopt;
    }

    test::TemporaryFolder folder;
    const std::filesystem::path file = folder / "test.ini";
    const CIniManager ini{"test.ini"};
};

TEST_F(Ini, AKeyHasOneLineRightBelowItsSection)
{
    test::writeFile(file, "[A]\r\nx=1\r\n\r\ny=2\r\n[B]\r\ny=3\r\n");
    EXPECT_TRUE(ini.WriteValueByName("A", "y", "4"));
    EXPECT_TRUE(ini.WriteValueByName(L"新", L"键", L"值😀"));
    // Writing turns CRLF into LF, drops the blank line and puts y right below [A]. The y of [B]
    // keeps its 3, and the new section goes to the end.
    EXPECT_EQ(test::readFile(file), "[A]\ny=4\nx=1\n[B]\ny=3\n[新]\n键=值😀\n");
    EXPECT_EQ(read("B", "y"), "3");
    EXPECT_EQ(read("B", "x"), std::nullopt);
}

TEST_F(Ini, SimilarKeysAndOddTextsStayApart)
{
    const std::pair<std::string, std::string> entries[] = {{"11.2.3.4", "long"}, {"1.2.3.4", "short"},
                                                           {"[::1]", "[::1]"},   {"clan", "[Red]"},
                                                           {"sum", "a=b"},       {"empty", ""}};
    for (const auto& [key, value] : entries)
        ASSERT_TRUE(ini.WriteValueByName("S", key, value));
    for (const auto& [key, value] : entries)
        EXPECT_EQ(read("S", key), value) << key;

    // Without its line breaks the value cannot open a section or add a key.
    ini.WriteValueByName("S", "name", "a\n[T]\r\nadmin=1");
    EXPECT_EQ(read("S", "name"), "a[T]admin=1");
    EXPECT_EQ(read("T", "admin"), std::nullopt);
    EXPECT_FALSE(ini.WriteValueByName("S", "a=b", "c"));
    EXPECT_FALSE(ini.WriteValueByName("S]\n[T", "a", "c"));
}

TEST_F(Ini, ALongFileKeepsAllItsLines)
{
    std::vector<CIniManager::Entry> entries;
    for (int i = 0; i < 1500; ++i)
        entries.push_back({"S", "key" + std::to_string(i), "v"});
    ini.WriteValues(entries);
    ini.WriteValueByName("T", "last", "w");
    EXPECT_EQ(read("S", "key0"), "v");
    EXPECT_EQ(read("T", "last"), "w");
}

TEST_F(Ini, AWriteThatFailsOrDiesHalfWayLeavesTheOldFile)
{
    ini.WriteValueByName("S", "key", "old");
    const auto writeOnAFullDisk = [&](void (*onFull)(int)) {
        // EXPECT_EXIT runs this in a child, so the limit does not bind the test itself. With
        // SIGXFSZ ignored, the write past 100 bytes fails and returns an error; with the handler,
        // the process ends in mid-write.
        const rlimit limit{.rlim_cur = 100, .rlim_max = 100};
        setrlimit(RLIMIT_FSIZE, &limit);
        std::signal(SIGXFSZ, onFull);
        std::_Exit(ini.WriteValueByName("S", "key", std::string(1000, 'x')) ? 0 : 1);
    };
    EXPECT_EXIT(writeOnAFullDisk(SIG_IGN), testing::ExitedWithCode(1), "");
    EXPECT_EXIT(writeOnAFullDisk([](int) { std::_Exit(2); }), testing::ExitedWithCode(2), "");
    EXPECT_EQ(read("S", "key"), "old");
}

TEST_F(Ini, AFileThatCantBeReadIsNotReplaced)
{
    using std::filesystem::perms;
    test::writeFile(file, "[S]\nprecious=1\n");
    // Anyone may create files here, so the write cannot fail merely because the folder is closed
    // to the other user.
    std::filesystem::permissions(folder.path(), perms::all);
    std::filesystem::permissions(file, perms::none);
    const auto write = [&] {
        constexpr uid_t kNobody = 65534;
        // Permissions do not stop root, so the child gives up that identity first. If it can't, it
        // exits with 1 and the test fails.
        const bool mayReadAll = geteuid() == 0 && seteuid(kNobody) != 0;
        std::_Exit(mayReadAll || ini.WriteValueByName("S", "key", "new") ? 1 : 0);
    };
    EXPECT_EXIT(write(), testing::ExitedWithCode(0), "");
    std::filesystem::permissions(file, perms::owner_all);
    EXPECT_EQ(test::readFile(file), "[S]\nprecious=1\n");
}

TEST_F(Ini, ClientsOnOneFolderKeepEachOthersAccounts)
{
    constexpr int kClients = 4;
    constexpr int kAccountsEach = 10;
    for (int client = 0; client < kClients; ++client) {
        if (fork() != 0)
            continue;
        for (int i = 0; i < kAccountsEach; ++i)
            app::rememberRole(std::to_wstring(client) + L"-" + std::to_wstring(i), L"server", {});
        app::writeAccountFile({.current = {std::to_wstring(client), L""}});
        // Leaves without running destructors, one of which belongs to the folder that the other
        // clients still use.
        std::_Exit(0);
    }
    while (wait(nullptr) > 0) {
    }

    std::string all;
    CIniManager(app::kAccountFile).GetValueByName("AccountInfo", "num", all);
    // 4 clients with 10 accounts each make 40; an update lost between reading and writing would
    // lower the number.
    EXPECT_EQ(all, std::to_string(kClients * kAccountsEach));
    EXPECT_EQ(app::readAccountFile().history.size(), kClients);
    // Just the account file may remain, with no temporary or lock file beside it.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1);
}

} // namespace
