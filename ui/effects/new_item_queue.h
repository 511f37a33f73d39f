#pragma once

#include <deque>
#include <string>

namespace ui {

/// An item or a skill that the role has gained. The other's id is 0.
struct NewObjectEffectInf {
    int itemId;
    int count;
    int icon;
    std::wstring name;
    int skillId;
};

/// What the role has gained is shown one thing at a time, by a dialog of the game: see `Hooks::playNewItem`.
class NewItemQueue {
public:
    using NewObjectEffectInf = ui::NewObjectEffectInf;

    void AddNewItemAndSkillEffect(int itemId, int count, int icon, const std::wstring& name, int skillId);
    /// Offers the oldest to the dialog, again and again until it has been ended; closes the dialog after the last.
    void CheckNewItemAndSkillEffect();
    /// Drops the oldest that has one of the two ids.
    void EndNewItemAndSkillEffect(int itemId, int skillId);

protected:
    void dropNewItems() { m_waiting.clear(); }

private:
    std::deque<NewObjectEffectInf> m_waiting;
};

} // namespace ui
