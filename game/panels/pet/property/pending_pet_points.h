#pragma once

#include "game/role/data/pending_points.h"

struct stMainPetData;

class PendingPetPoints : public PendingPoints {
public:
    PendingPetPoints() = default;
    explicit PendingPetPoints(const PendingPoints& points) : PendingPoints(points) {}

    /// As the pet's kind advises. False for an unknown kind, which changes nothing.
    bool recommend(const stMainPetData& pet);

    /// What the attribute would come to; of attack and defence only the increase. 0 for one that points don't change.
    int preview(const stMainPetData& pet, int attribute) const;
};
