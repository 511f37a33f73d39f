/*
 * Turns a role's record into the data that the scene needs to show it. The record is nested: the
 * sent message holds a marshalled inner record, and that holds a map of extras whose values are
 * marshalled in their turn. The constructor reads the fixed fields first and then passes the
 * extras one by one to takeExtra, which needs the role's id for the pet. The free functions at the
 * end turn dye numbers and table colours into tints, set them on a character and, for the player's
 * own, on the main character as well.
 */
#include "game/scene/messages/role_in_view.h"

#include "config/rules/looks.h"
#include "game/role/data/main_character_data.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map/positions.h"

namespace game {
namespace {

namespace move = kestal::gsp::move;

// Keys of the record's extras. They are matched against numbers that arrive in the message, so
// they can't be renumbered here alone; a key without a case in takeExtra is passed over.
enum ExtraKind {
    kShownPet = 1,
    kTeam = 2,
    kTitleId = 3,
    kTitleText = 4,
    kStallName = 5,
    kStates = 8,
    kCeremonyStep = 11,
    kShownShape = 12,
    kDefaultAction = 13,
    kFootprint = 15,
    kAwakeState = 16,
    kHairDye = 17,
    kClothesDye = 18,
    kHorse = 19,
    kWeaponColour = 20,
    kHorseShown = 21,
};

// Added to the low half of dirschool: a half of 3 gives the school 13.
constexpr int kSchoolBase = 10;

template <class Value>
Value valueIn(GNET::OctetsStream& stream)
{
    Value value{};
    stream >> value;
    return value;
}

// The cast drops the sign before the shift. The byte 0xA3 is -93 as int8_t and would shift to -6;
// as unsigned it gives 10.
int highHalf(int8_t byte)
{
    return static_cast<uint8_t>(byte) >> 4;
}

int lowHalf(int8_t byte)
{
    return byte & 0xF;
}

// Takes four little-endian bytes for each character. An incomplete last group is left out, so 10
// bytes give 2 characters.
std::wstring utf32In(const GNET::Octets& bytes)
{
    std::wstring text(bytes.size() / sizeof(char32_t), 0);
    for (size_t index = 0; index < text.size(); ++index)
        text[index] = base::loadLE<int32_t>(bytes.view().data() + index * sizeof(char32_t));
    return text;
}

// The colour stands above the low four bits of gradebits: 0x35 gives 3.
stMapPetData petOf(int64_t master, const move::ShowPetOctets& sent)
{
    return {.roleid = master,
            .showpetid = sent.petbaseid,
            .showpetcolour = sent.gradebits >> 4,
            .showpetname = sent.petname,
            .footprint = sent.footprint,
            .tint = shownPetTint(sent.petbaseid, sent.petcolor)};
}

} // namespace

RoleInView::RoleInView(const move::RoleBasic& sent)
{
    GNET::OctetsStream stream(sent.basicdata);
    const auto role = valueIn<move::RoleBasicOctets>(stream);
    data.dwID = role.roleid;
    data.strName = role.rolename;
    data.dir = highHalf(role.dirschool);
    data.eSchool = lowHalf(role.dirschool) + kSchoolBase;
    data.shape = modelOfRoleShape(role.shape);
    data.level = role.level;
    data.camp = role.camp;
    data.ptPos = pointOf(sent.pos);
    data.bhighlevel = sent.highlevel == 1;
    // Without a path the role stands where it is, and a single point is its target. A longer path
    // is no plain walk and leaves the target at kNowhere; showRole makes a jump of one with 2 or 4
    // points.
    data.ptTargetPos = sent.path.empty() ? data.ptPos : sent.path.size() == 1 ? pointOf(sent.path.front()) : kNowhere;
    components = looks::componentsIn(role.components);
    for (const auto& [kind, value] : role.extradata)
        takeExtra(kind, GNET::OctetsStream(value));
}

// Each extra comes as a stream of its own, so what one case reads can't shift the next. An extra
// that is absent leaves its field at the default.
void RoleInView::takeExtra(int kind, GNET::OctetsStream value)
{
    switch (kind) {
    case kShownPet:
        // A base id of 0 stands for no pet: the optional stays empty, and showRole adds none.
        if (const auto shown = valueIn<move::ShowPetOctets>(value); shown.petbaseid != 0)
            pet = petOf(data.dwID, shown);
        break;
    case kTeam: {
        const auto team = valueIn<move::TeamInfoOctets>(value);
        data.teamID = team.teamid;
        data.teamindex = highHalf(team.indexstate);
        data.teamstate = lowHalf(team.indexstate);
        break;
    }
    case kTitleId: data.TitleID = valueIn<int32_t>(value); break;
    case kTitleText: value >> data.strTitle; break;
    case kStallName: data.strStallName = utf32In(valueIn<GNET::Octets>(value)); break;
    case kStates: data.characterstate = valueIn<int32_t>(value); break;
    case kCeremonyStep: data.baitangstate = valueIn<uint8_t>(value); break;
    case kShownShape: data.actuallyshape = valueIn<int32_t>(value); break;
    case kDefaultAction: data.actiondefault = valueIn<uint8_t>(value) != 0; break;
    case kFootprint: data.footprint = valueIn<int32_t>(value); break;
    case kAwakeState: data.awakestate = valueIn<int32_t>(value); break;
    case kHairDye: data.hairColor = valueIn<int32_t>(value); break;
    case kClothesDye: data.clothesColor = valueIn<int32_t>(value); break;
    case kHorse: horse = valueIn<move::HorseOctets>(value); break;
    // The value travels as 64 bits and has to be read at that width; the low 32 are kept.
    case kWeaponColour: weaponColour = static_cast<uint32_t>(valueIn<int64_t>(value)); break;
    case kHorseShown: showsHorse = valueIn<int32_t>(value) == 1; break;
    }
}

uint32_t shownPetTint(int baseId, int colourKind)
{
    // Every kind but 1 leaves the pet undyed.
    return colourKind == 1 ? rules::petTint(baseId) : rules::kNoDye;
}

void dyeHair(CCharacter& character, int dye)
{
    character.SetHairColor(rules::dyeTint(dye));
    if (character.isMainCharacter())
        GetMainCharacter()->SetMainCharacterHairColor(rules::dyeTint(dye));
}

void dyeClothes(CCharacter& character, int dye)
{
    character.SetClothesColor(rules::dyeTint(dye));
    if (character.isMainCharacter())
        GetMainCharacter()->SetMainCharacterClothesColor(rules::dyeTint(dye));
}

void tintWeapon(CCharacter& character, uint32_t colour)
{
    // 0 means that no colour is set, so it must become kNoDye and not go through tintOf like a
    // real colour.
    const uint32_t tint = colour != 0 ? rules::tintOf(colour) : rules::kNoDye;
    character.SetWeaponColor(tint);
    if (character.isMainCharacter())
        GetMainCharacter()->SetMainCharacterWeaponColor(tint);
}

} // namespace game
