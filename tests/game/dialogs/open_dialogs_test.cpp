/*
 * Checks that a dialog which is open while messages come in shows the same as one opened after
 * them. changes() lists steps that fill messages with made-up values and pass them to the client.
 * For each dialog the test first makes all changes together, and leaves it at that if they don't
 * alter its content. Otherwise it makes them one by one, and each time compares the open dialog
 * with a new one. The counter and the pet are shared by all steps and go on from dialog to dialog.
 */
#include "every_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "protocol/item.h"
#include "protocol/pet.h"
#include "protocol/yuanbao.h"
#include "samples/server/game/role/role.h"
#include "tests/game/dialogs/looks.h"
#include "tests/game/fixture/in_world.h"

namespace {

using namespace kestal::gsp;

/// Two draw their texts by lot, and the bar of the third doesn't move for a hair's breadth.
const std::set<std::string> kNeverTheSame = {"CAntiqueDlg", "CFreePetWiteCodeDlg", "CMainRoleExpDlg"};

struct OpenDialogs : test::InWorld {
    struct Change {
        const char* name;
        std::function<void()> make;
    };

    void SetUp() override
    {
        enterWorld();
        // Keeps a copy of the role's first pet, since the messages below need the key of one that
        // the role has. The role must have at least one.
        server.forEachPlayer([this](sample::Player& player) { pet = sample::recordOf(player).pets.front(); });
    }

    // Callers have to name the message, as it can't be deduced from a lambda. That also settles
    // the type of their auto parameter.
    template <class Message>
    void send(const std::function<void(Message&)>& fill)
    {
        Message message;
        fill(message);
        receive(message);
    }

    Item itemOf(int baseId)
    {
        Item item;
        item.id = baseId;
        // The counter goes up here, and the position below uses the new value: at 31 the key is
        // 9031 and the position 41. Keys don't repeat, while positions run through 40 to 69 again
        // and again.
        item.key = 9000 + ++time;
        item.number = 1;
        item.position = 40 + time % 30;
        return item;
    }

    /// Each tells of something new each time.
    std::vector<Change> changes()
    {
        // The steps hold a pointer to the fixture and not copies of its fields, so each run sees
        // the current counter and pet.
        return {
            {"the role and what it has",
             [this] {
                 send<attr::SRefreshRoleData>([this](auto& sent) {
                     for (const int attribute :
                          {AttrType::HP, AttrType::MP, AttrType::SP, AttrType::ATTACK, AttrType::DEFEND,
                           AttrType::SPEED, AttrType::MAGIC_ATTACK, AttrType::MAGIC_DEF, AttrType::STR, AttrType::POINT,
                           AttrType::ENERGY, AttrType::RENQI, AttrType::REPUTATION, AttrType::SCHOOLFUND})
                         sent.datas[attribute] = static_cast<float>(10 + ++time);
                 });
                 send<SRefreshUserExp>([this](auto& sent) { sent.exp = 100 + ++time; });
                 send<item::SRefreshMoney>(
                     [this](auto& sent) { sent.bagid = item::BagTypes::BAG, sent.money = 5000 + ++time; });
                 send<yuanbao::SReqYuanbaoNum>([this](auto& sent) { sent.yuanbaonum = 500 + ++time; });
                 send<item::SAddItem>([this](auto& sent) {
                     sent.bagid = item::BagTypes::BAG;
                     for (const int id :
                          {sample::kSkillBook, sample::kRebirthPill, sample::kFodder, sample::kIronSword})
                         sent.data.push_back(itemOf(id));
                 });
             }},
            {"a pet's data",
             [this] {
                 send<pet::SRefreshPetData>([this](auto& sent) {
                     // The remainder is taken before the 1 is added, so levels stay within 1 to
                     // 50: a counter of 49 gives 50, and 50 gives 1. The fixture's own pet is
                     // changed, so later messages that carry a whole pet agree with this one.
                     pet.level = 1 + ++time % 50;
                     pet.maxhp = 1000 + time;
                     // Flips the lock each time and leaves the other flags as they are.
                     pet.flag ^= Pet::FLAG_LOCK;
                     pet.name = L"Fox" + std::to_wstring(time);
                     sent.pet = pet;
                 });
             }},
            {"a pet's attributes",
             [this] {
                 send<attr::SRefreshPetData>([this](auto& sent) {
                     // Names the pet by its key and column, and sends single attributes in place
                     // of the whole pet.
                     sent.petkey = pet.key;
                     sent.columnid = kCarriedPets;
                     for (const int attribute : {AttrType::HP, AttrType::LEVEL, AttrType::ATTACK, AttrType::POINT})
                         sent.datas[attribute] = static_cast<float>(1 + ++time % 50);
                 });
             }},
            {"a pet's experience",
             [this] { send<pet::SRefreshPetExp>([this](auto& sent) { sent.petkey = pet.key, sent.exp = ++time; }); }},
            {"a pet's score",
             [this] {
                 send<pet::SRefreshPetScore>([this](auto& sent) { sent.petkey = pet.key, sent.petscore = ++time; });
             }},
            {"a pet's name",
             [this] {
                 send<pet::SModPetName>([this](auto& sent) {
                     sent.roleid = kRoleId;
                     sent.petkey = pet.key;
                     sent.petname = L"Vixen" + std::to_wstring(++time);
                 });
             }},
            {"a pet's star",
             [this] {
                 // Runs through 1 to 4.
                 send<pet::SRsqStar>([this](auto& sent) { sent.petkey = pet.key, sent.starid = 1 + ++time % 4; });
             }},
            {"a pet's skills",
             [this] {
                 send<pet::SRefreshPetSkill>([this](auto& sent) {
                     sent.petkey = pet.key;
                     // Runs through the three ids from 200001 to 200003.
                     sent.skills = {Petskill(200001 + ++time % 3, 0, 0)};
                 });
             }},
            {"all pets anew",
             [this] {
                 send<pet::SGetPetcolumnInfo>([this](auto& sent) {
                     pet.level = 1 + ++time % 50;
                     pet.name = L"Lynx" + std::to_wstring(time);
                     sent.columnid = kCarriedPets;
                     // The column is sent with this one pet as its whole content.
                     sent.pets = {pet};
                 });
             }},
            {"a new pet",
             [this] {
                 send<pet::SAddPetToColumn>([this](auto& sent) {
                     sent.columnid = kCarriedPets;
                     sent.pet = pet;
                     // Only the copy in the message gets a new key. The fixture's pet keeps its
                     // own, so the other steps still speak of the pet that the role had from the
                     // start.
                     sent.pet.key = 9000 + ++time;
                 });
             }},
        };
    }

    template <class Dialog>
    Looks looksOf()
    {
        step(); // which may close it
        // Asked for only after the frame, since a pointer from before it could be to a closed
        // dialog. A closed one gives empty looks.
        CDialog* const dialog = Dialog::GetSingleton();
        Looks looks;
        if (dialog && dialog->GetWindow()) {
            // 40 updates of 0.03 seconds make 1.2 seconds for this window alone, without playing
            // whole frames.
            for (int update = 0; update < 40; ++update) // until its bars rest
                dialog->GetWindow()->update(0.03f);
            // The dialog's window gets the empty path, so the places of two openings match
            // whatever the windows are called.
            look(*dialog->GetWindow(), {}, looks);
        }
        return looks;
    }

    template <class Dialog>
    Looks looksAnew()
    {
        // An open dialog has to go first, or the call below would show the old one again and the
        // comparison would be with itself. The new one stays open and is the one that follows the
        // next change.
        if (CDialog* dialog = Dialog::GetSingleton())
            dialog->DestroyDialog();
        Dialog::GetSingletonDialogAndShowIt();
        return looksOf<Dialog>();
    }

    // Goes up with nearly every value that is made and is never set back, so that messages differ
    // from one round to the next.
    int time = 0;
    Pet pet;
};

// Whatever comes while a dialog is open, it shows the same as one that is opened afterwards.
TEST_F(OpenDialogs, FollowWhatTheServerTells)
{
    frameTime = 400;
    const std::vector<Change> all = changes();
    forEveryDialog([&]<class Dialog>(const char* name) {
        if constexpr (std::derived_from<Dialog, CDialog>) {
            // Leaves only the lambda, so the next dialog follows.
            if (kNeverTheSame.contains(name))
                return;
            // Opens the dialog anew and takes the contents without the names, as some windows are
            // named differently each time.
            const auto contents = [&] {
                std::vector<std::string> texts;
                for (const auto& [place, look] : looksAnew<Dialog>())
                    texts.push_back(look.content);
                return texts;
            };
            const auto before = contents();
            for (const Change& change : all)
                change.make();
            // A dialog that shows nothing of all this is done after two openings. For the others
            // one more opening follows for each change.
            const bool isTouched = contents() != before;
            for (const Change& change : isTouched ? all : std::vector<Change>()) {
                change.make();
                // Has to be read before looksAnew, which destroys the dialog that has followed the
                // change.
                const Looks followed = looksOf<Dialog>();
                // Goes through the windows of the new dialog. One that the followed dialog lacks
                // is compared as "nothing", so the failure names it.
                for (const auto& [place, look] : looksAnew<Dialog>()) {
                    const auto old = followed.find(place);
                    const std::string shown = old == followed.end() ? "nothing" : old->second.content;
                    EXPECT_EQ(shown, look.content) << name << " after " << change.name << ": " << look.name;
                }
            }
            if (CDialog* dialog = Dialog::GetSingleton())
                dialog->DestroyDialog();
        }
    });
}

} // namespace
