/*
 * Times three jobs of the social part of the game: showing chat lines, masking blocked words and
 * taking in a list of friends. Each benchmark sets up its own Company and prepares its input
 * before the timed loop, then calls the managers directly. The input is the same in every run, as
 * the random words come from a generator with its default seed.
 */
#include "config/chat.h"
#include "game/social/friends/friends_manager.h"
#include "tests/game/social/in_company.h"

#include <benchmark/benchmark.h>

#include <random>

namespace {

struct Company : test::InCompany {
    void TestBody() override {}

    using InCompany::enterWorld, InCompany::openChat, InCompany::said;
};

void tenLinesIntoFullTab(benchmark::State& state)
{
    Company company;
    company.openChat();
    const std::wstring line =
        Company::said(L"Wolves in the hills again, they say. Who comes along? ") + L"<E e=\"6\"></E>";
    const auto takeTen = [&] {
        for (int count = 0; count < 10; ++count)
            GetChatManager()->AddMsgToPool(talk::kWorld, 9002, 0, 0, L"Iron Ox", line);
        GetChatManager()->PopMsg();
        CChatOutputDialog::GetSingleton()->UpdateView();
    };
    // Sixty lines go in untimed, so that the timed rounds add to a tab that already has its lines.
    // A timed round is ten lines, not one.
    for (int round = 0; round < 6; ++round)
        takeTen();
    for (auto _ : state)
        takeTen();
}
BENCHMARK(tenLinesIntoFullTab)->Unit(benchmark::kMillisecond);

/// Of 26 letters, so that many words begin alike.
void eightThousandBlockedWords(benchmark::State& state)
{
    Company company;
    std::mt19937 random;
    std::string rows = R"(<record id="0" BanWords="scoundrel"/>)";
    // Row 0 holds the word that the line below contains; the 7,999 others have 4 to 8 letters, so
    // none of them can equal its nine.
    for (int id = 1; id < 8000; ++id) {
        std::string word(4 + random() % 5, ' ');
        std::ranges::generate(word, [&] { return static_cast<char>('a' + random() % 26); });
        rows += "<record id=\"" + std::to_string(id) + "\" BanWords=\"" + word + "\"/>";
    }
    // The binary table goes and the XML one takes its place before enterWorld, so that the game
    // starts with these words.
    company.storage.remove("/config/autobinconfig/kestal.gsp.chat.cbanwords.bin");
    company.storage.write("/config/autoconfig/kestal.gsp.chat.cbanwords.xml", "<data>" + rows + "</data>");
    company.enterWorld();

    const std::wstring line = L"that scoundrel of a merchant wants ten coins for a herb";
    std::wstring masked;
    for (auto _ : state)
        if (!GetChatManager()->ShiedText(line, masked))
            state.SkipWithError("the word was not found");
    std::vector<int> ids;
    kestal::gsp::chat::GetCBanWordsTableInstance().getAllID(ids);
    // Read back from the table itself, so that a figure other than 8000 shows that the rows didn't
    // all arrive.
    state.counters["words"] = static_cast<double>(ids.size());
}
BENCHMARK(eightThousandBlockedWords)->Unit(benchmark::kMicrosecond);

void listOfTwoHundredFriends(benchmark::State& state)
{
    Company company;
    company.enterWorld();
    std::vector<ContactData> friends;
    // Levels run through 0 to 49 four times in mixed order, and odd ids are online: 101 has level
    // 7 and is online, 102 has level 14 and is not.
    for (int id = 100; id < 300; ++id)
        friends.push_back({.roleID = id, .name = L"A friend", .friendLevel = id * 7 % 50, .isOnline = id % 2});
    for (auto _ : state)
        GetFriendsManager()->AddFriends(friends);
}
BENCHMARK(listOfTwoHundredFriends)->Unit(benchmark::kMicrosecond);

} // namespace
