/*
 * Answers questions about the antiques in the bag: which there are, what they are worth and which
 * is best. The getters for the best one, its type and the page of a type consider only antiques
 * that are graded above 3, as isFine decides. Nothing is cached, so each call walks the bag again.
 */
#include "config/item.h"
#include "config/rules/items.h"
#include "game/role/items/bag_walks.h"

using namespace kestal::gsp;

namespace {

constexpr int kBestCommonGrade = 3;

bool isFine(const CRoleItem& item)
{
    return item.isGradedAntique() && item.GetAntiqueGrade() > kBestCommonGrade;
}

CRoleItem* bestOf(const CRoleItemManager::Items& antiques)
{
    const auto worth = [](const CRoleItem* antique) {
        const int grade = antique->GetAntiqueGrade();
        // Pairs compare the grade first and the price only between equal grades: grade 5 at 100
        // beats grade 4 at 900.
        return std::pair(grade, CRoleItemManager::GetAntiquePrice(antique->GetBaseID(), grade));
    };
    // An empty list has no largest element to dereference, hence the null. Among equals the first
    // one wins.
    return antiques.empty() ? nullptr : *std::ranges::max_element(antiques, {}, worth);
}

} // namespace

void CRoleItemManager::GetAllAntiqueID(std::vector<int>& baseIds) const
{
    baseIds.clear();
    for (const CRoleItem* antique : all(BagTypes::BAG, &CRoleItem::isAntique))
        baseIds.push_back(antique->GetBaseID());
}

void CRoleItemManager::GetAllAntiqueTips() const
{
    for (const CRoleItem* antique : all(BagTypes::BAG, &CRoleItem::isGradedAntique))
        if (antique->GetAntiqueGrade() == 0)
            sendAbout<item::CItemTips>(*antique);
}

int64_t CRoleItemManager::GetAntiquePrice(int baseId, int grade)
{
    return rules::antiquePrice(item::GetCItemAttrTableInstance().getRecorder(baseId).price, grade);
}

CRoleItem* CRoleItemManager::GetFirstPackAntiqueKeyByBaseID(int baseId) const
{
    // With a single base id the grade alone decides. Null when the bag has no fine one.
    return bestOf(
        all(BagTypes::BAG, [=](const CRoleItem& item) { return isFine(item) && item.GetBaseID() == baseId; }));
}

int CRoleItemManager::GetFirstPackAntiqueType() const
{
    const CRoleItem* best = bestOf(all(BagTypes::BAG, isFine));
    return best ? GetAntiqueType(best->GetItemTypeID()) : 0;
}

bool CRoleItemManager::GetPackAntiquePageInf(int antiqueType, std::map<int, int>& grades) const
{
    grades.clear();
    for (const CRoleItem* antique : all(BagTypes::BAG, isFine)) {
        if (GetAntiqueType(antique->GetItemTypeID()) == antiqueType) {
            // A new base id starts at 0, below any fine grade, so grades 4 and 6 of the same id
            // leave 6.
            int& best = grades[antique->GetBaseID()];
            best = std::max(best, antique->GetAntiqueGrade());
        }
    }
    // False tells that the bag has no fine antique of this type.
    return !grades.empty();
}
