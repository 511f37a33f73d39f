/*
 * Declares the maker that writes the tooltip of equipment into the box it was constructed with.
 * Callers come in through the overridden MakeTips, and the private steps append one after another,
 * so they count on being called in the order in which they should be read.
 */
#pragma once

#include "game/ui/item_tips/tips_maker.h"

namespace Tip::Item {

class CEquipTipsMaker : public CTipsMaker {
public:
    using CTipsMaker::CTipsMaker;

    /// Without the data of an equipment, what the tables say.
    int MakeTips(int itemId, tObject* data) override;
    int MakeTipsWithoutTips(int itemId);
    void MakeExtProperty(int maxLevel, const std::map<int, plusEffect>& extra);

private:
    void MakeStar(int starId);
    void MakeScore(int score, const std::wstring& colours);
    void MakeLevel(int level, int needLevel);
    void MakeUnidetify();
    void MakeExtPropertyReminder(const std::map<int, int>& baseAttributes, int starId);
    // holes is how many gem places the main role's level opens, not how many are filled.
    void MakeGemsReminder(int holes, const EquipObject& data);
    void MakeGems(int holes, const std::list<int>& gems);
    void MakeSkills(int skill1, int skill2);
    void MakeProducer(const std::wstring& producer);
    void MakeSexNeed(int sexNeed);
    void MakeSpecailWeapon(const std::vector<int>& roles, bool wearable);
    void writeProperties(const EquipObject& data);
    // gap is put after the skill's name, to keep it apart from a skill that follows.
    void writeSkill(int skillId, const wchar_t* gap);
};

} // namespace Tip::Item
