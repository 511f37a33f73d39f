/*
 * Fills a rich edit box with the emotions of one pack; the box is emptied first, so an unknown
 * pack leaves it blank.
 */
#include "game/social/chat/emotions/emotion_grid.h"

#include "config/chat.h"
#include "game/social/chat/emotions/emotion_manager.h"
#include "gui/system/system.h"

void talk::showEmotionPack(gui::RichEditbox& box, int pack,
                           const std::function<void(gui::RichEditboxEmotionComponent&, int id)>& prepare)
{
    box.Clear();
    const auto& row = kestal::gsp::chat::GetCbiaoqingfenyeTableInstance().getRecorder(pack);
    if (row.id == XMLCONFIG::kNoId)
        return;
    // `emotionCount` holds the highest id, so the range includes its end. A pack from 140 to 205
    // leaves out 150 to 199, which are reserved.
    const int last = std::min(row.endnum, gui::system().emotionCount);
    for (int id = std::max(row.initialnum, 0); id <= last; ++id)
        if (auto* emotion = CEmotionManager::isReserved(id) ? nullptr : box.AppendEmotion(id))
            prepare(*emotion, id);
    box.AppendBreak();
    box.Refresh();
    box.HandleTop();
}
