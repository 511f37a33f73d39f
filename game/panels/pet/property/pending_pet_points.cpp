/*
 * Works out advised points for a pet and what its attributes would become with the points not yet
 * sent. Base attributes enter as the pet's present value plus the pending points, except for
 * attack and defence, which use the pending points alone and so give an increase.
 */
#include "game/panels/pet/property/pending_pet_points.h"

#include "config/rules/pets.h"
#include "game/panels/pet/kit/pet_fields.h"

bool PendingPetPoints::recommend(const stMainPetData& pet)
{
    if (!petKindOf(pet.baseid))
        return false;
    // A negative number of free points counts as none. The advice replaces whatever was spread
    // before.
    const auto advice = rules::recommendedPetPoints(pet.baseid, std::max(pet.GetValue(AttrType::POINT), 0));
    std::ranges::transform(advice, m_points.begin(), [](int64_t points) { return truncated(double(points)); });
    return true;
}

// The precision of each term is the server's: another would be off by one now and then.
int PendingPetPoints::preview(const stMainPetData& pet, int attribute) const
{
    using A = AttrType;
    const auto value = [&](int of) { return int64_t{pet.GetValue(of)}; };
    const auto total = [&](Type type) { return value(attributeOf(type)) + m_points[type]; };
    const float level = float(pet.GetLevel()), growth = pet.growrate;

    switch (attribute) {
    // Ten points of strength at a growth of 1.5 give 2 * 15 = 30 more attack; ten of endurance
    // give 2 * 20 = 40 more defence.
    case A::ATTACK: return truncated(2 * (float(m_points[kStr]) * growth));
    case A::DEFEND: return truncated(2 * (float(m_points[kEndu]) * growth * 4 / 3));
    case A::HIT_RATE:
        return truncated(2 * ((level * 1.2f + float(total(kStr))) * growth +
                              (float(value(A::PET_ATTACK_APT)) * 4 / 1000 - 2.2f) * level));
    case A::SPEED: return truncated(float(total(kAgi) * value(A::PET_SPEED_APT)) / 1000);
    case A::MAX_HP:
        // The aptitude's 10 / 3 is a whole-number division, done before the conversion to float:
        // 1000 gives 3333.
        return truncated(
            2 * (float(total(kCons)) * growth * 6 + level * float(value(A::PET_PHYFORCE_APT) * 10 / 3) / 1000));
    case A::MAX_MP:
        return truncated(2 *
                         (float(total(kIq)) * growth * 3 + 2 * float(value(A::PET_MAGIC_APT) * pet.GetLevel()) / 500));
    case A::MAGIC_ATTACK:
    case A::MAGIC_DEF: {
        const float byLevel = (float(value(A::PET_MAGIC_APT) * 2) / 1000 + growth * 3) * level / 5;
        return truncated(2 * (byLevel + double(total(kIq)) * 0.7 + double(total(kStr)) * 0.4 +
                              double(total(kCons)) * 0.3 + double(total(kEndu)) * 0.2));
    }
    default: return 0;
    }
}
