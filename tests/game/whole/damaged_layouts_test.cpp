/*
 * Spoils the layouts with one text replacement, opens the dialogs, replays the server's messages
 * and expects no GUI exception beyond those logged before the damage. The order matters: the
 * messages and the usual failures are learnt while the layouts are whole, and the damage is done
 * before the dialogs are opened.
 */
#include "tests/game/whole/rough_play.h"

#include <regex>

namespace {

struct Slip {
    const char* name;
    const char* pattern;
    const char* replacement;
};

/// All layouts have the same slip at once, and the server says all that it ever says.
class DamagedLayouts : public test::RoughPlay, public testing::WithParamInterface<Slip> {
protected:
    void damageLayouts() const
    {
        const std::regex pattern(GetParam().pattern);
        for (const auto& file : std::filesystem::directory_iterator(storage.nativePath("/ui/layouts"))) {
            const std::string path = "/ui/layouts/" + file.path().filename().string();
            storage.write(path, std::regex_replace(storage.read(path), pattern, GetParam().replacement));
        }
    }

    /// The GUI library's exceptions that have ended something of the client's own. What a layout or a script sets names
    /// its window.
    std::set<std::string> failures() const
    {
        // A set, so repeats count once. Entries start at the line's first tab, so what stands
        // before it can't make two equal exceptions differ.
        std::set<std::string> found;
        std::istringstream log(guiLog());
        for (std::string line; std::getline(log, line);)
            if (line.find("Exception in") != line.npos && line.find("[file '") == line.npos &&
                line.find("CEGUIWindow is") == line.npos)
                found.insert(line.substr(line.find('\t')));
        return found;
    }
};

TEST_P(DamagedLayouts, CostOnlyTheirWindows)
{
    const std::vector<SoundMessage> messages = learnMessages();
    const std::set<std::string> usual = failures();
    damageLayouts();
    beInWorld();
    openEveryDialog();
    server.setMute(true);
    EXPECT_EQ(failures(), usual);
    for (const SoundMessage& message : messages) {
        if (message.name == "SEnterWorld" || message.name == "SRoleList")
            continue;
        note(message.name);
        server.send(message.type, message.payload);
        exchange();
        step();
        // Stops at the first message that adds a failure, because the log keeps it and later
        // messages would be blamed for it too.
        ASSERT_EQ(failures(), usual) << message.name;
    }
}

// The second slip touches only names with a slash: ItemTips/use becomes ItemTips/usex. Spaces in a
// slip's name turn into underscores, since a test's name can't hold them.
INSTANTIATE_TEST_SUITE_P(Slips, DamagedLayouts,
                         testing::Values(Slip{"plain windows", "Type=\"[^\"]*\"", "Type=\"DefaultWindow\""},
                                         Slip{"misspelt names", "Name=\"([^\"]*/[^\"]*)\"", "Name=\"$1x\""},
                                         Slip{"no columns", "<Property Name=\"ColumnHeader\"[^>]*/>", ""}),
                         [](const auto& slip) { return std::regex_replace(slip.param.name, std::regex(" "), "_"); });

} // namespace
