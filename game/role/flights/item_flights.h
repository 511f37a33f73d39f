#pragma once

#include "base/singleton.h"

#include <deque>
#include <memory>
#include <vector>

class ItemFlight;

/// Gained items show near the bottom of the screen, one gain after the other, and fly to the bag's button.
/// It is made for the first gain, and ends itself after the last.
class CAddNewItemsEffect : public CSingleton<CAddNewItemsEffect> {
public:
    CAddNewItemsEffect();
    ~CAddNewItemsEffect() override;

    /// Only a gain of a single kind is shown; others take their turn all the same.
    void PlayAddItemsEffect(const std::vector<int>& icons, const std::vector<int>& counts);
    void Run(int delta);

private:
    struct stUnitInfo {
        int icon;
        int count;
    };

    void StartPlayEffect(const std::vector<stUnitInfo>& group);

    std::deque<std::vector<stUnitInfo>> m_groups;
    std::unique_ptr<ItemFlight> m_flight;
    int m_elapsed = 0;
};

/// A gathered item flies from that point of the screen to the bag's button.
void AddNewFossickEffect(int x, int y, int itemId);
void FossickItemEffRun(int delta);
void ClearFossickEffect();
