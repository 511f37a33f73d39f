/*
 * Queues gains and offers the front one to a dialog through the hooks. An entry stays queued while
 * it plays; after EndNewItemAndSkillEffect has dropped it, the next check offers the following
 * one.
 */
#include "ui/effects/new_item_queue.h"

#include "ui/framework/hooks.h"

#include <algorithm>

namespace ui {

void NewItemQueue::AddNewItemAndSkillEffect(int itemId, int count, int icon, const std::wstring& name, int skillId)
{
    m_waiting.push_back({itemId, count, icon, name, skillId});
    CheckNewItemAndSkillEffect();
}

void NewItemQueue::CheckNewItemAndSkillEffect()
{
    if (m_waiting.empty())
        hooks().closeNewItemDialog();
    else if (!hooks().isPlayingNewItem())
        hooks().playNewItem(m_waiting.front());
}

void NewItemQueue::EndNewItemAndSkillEffect(int itemId, int skillId)
{
    const auto ended = std::ranges::find_if(m_waiting, [=](const NewObjectEffectInf& gain) {
        // Ids of 0 must not match: with (0, 12), an entry for another skill also has itemId 0.
        return (itemId > 0 && gain.itemId == itemId) || (skillId > 0 && gain.skillId == skillId);
    });
    if (ended != m_waiting.end())
        m_waiting.erase(ended);
}

} // namespace ui
