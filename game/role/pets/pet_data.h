#pragma once

#include "base/life.h"
#include "config/rules/looks.h"
#include "game/role/data/attributes.h"
#include "protocol/common_records.h"

#include <array>
#include <list>

enum ePetColour : int { eWhitePet = 1, eRedPet = 8 };

/// The bits of `battlestate`.
enum enumPetState : int { ePetStateFlownOut = 2, ePetStateHasFought = 4 };

/// The columns in which a role's pets are kept.
inline constexpr int kCarriedPets = 1;
inline constexpr int kSecondPetColumn = 2;
inline constexpr int kThirdPetColumn = 3;

using PetSkills = std::list<kestal::gsp::Petskill>;

/// One of the role's own pets.
struct stMainPetData : base::Life {
    stMainPetData() = default;
    explicit stMainPetData(const kestal::gsp::Pet& pet);

    /// Takes over what a refresh may change.
    void Refresh(const kestal::gsp::Pet& pet);
    void RefreshAttribute(int attribute, float value);
    void SetStar(int star);
    void RefreshShape();
    /// Only `flag` 1 tints a transformed pet.
    void SetPetColor(int viceId, int flag);

    /// 0 for an attribute it doesn't have.
    int GetValue(int attribute) const { return valueOr(attributes, attribute); }
    int GetLevel() const { return GetValue(AttrType::LEVEL); }
    /// The row of CPetAttr whose look it has.
    int GetShownID() const { return viceid != 0 ? viceid : baseid; }
    /// The tag that gives the text after it the colour of the pet's name.
    std::wstring GetPetNameTextColour() const;

    int key = 0;
    int baseid = 0; ///< row of CPetAttr
    int viceid = 0; ///< the row it was transformed into, or 0
    int vicenum = 0;
    std::wstring name;
    int battlestate = 0;
    int8_t scale = 0;
    int8_t kind = 0;
    int colour = 0; ///< ePetColour
    uint32_t petcolor = rules::kNoDye;
    float growrate = 0;
    Attributes attributes;
    PetSkills skills;
    std::map<int, int64_t> skillexpires; ///< server time, by skill
    int64_t curexp = 0;
    int64_t nextexp = 0;
    bool bLock = false;
    bool bBind = false;
    int8_t flag = 0;
    int64_t timeout = 0;
    int64_t ownerid = 0; ///< its first owner
    std::wstring ownername;
    int rank = 0;
    int shape = 0; ///< the model's id
    int starId = 0;
    int practiseTimes = 0;
    std::map<int, int> zizhi; ///< aptitudes
    int genguadd = 0;
    int skill_grid = 0;
    int score = 0;
    int footprint = 0;
    int awakestage = 0;
    PetSkills awakeskills;
    int fulldegree = 0;
    int instable = 0;

private:
    void takeChanging(const kestal::gsp::Pet& pet);
};

/// The stars that the pet panels light: none, whatever the bloodline and colour.
struct PetStar {
    PetStar() = default;
    PetStar(int /*xuemai*/, int /*colour*/) {}

    std::array<int, 7> values{};
};
