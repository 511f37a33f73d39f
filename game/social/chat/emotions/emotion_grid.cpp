#include "game/social/chat/emotions/emotion_grid.h"

#include "config/chat.h"
#include "game/social/chat/emotions/emotion_manager.h"

void talk::showEmotionPack(gui::RichEditbox& box, int pack,
                           const std::function<void(gui::RichEditboxEmotionComponent&, int id)>& prepare)
{
    box.Clear();
    const auto& row = kestal::gsp::chat::GetCbiaoqingfenyeTableInstance().getRecorder(pack);
    if (row.id == XMLCONFIG::kNoId)
        return;
    for (int id = row.initialnum; id <= row.endnum; ++id)
        if (auto* emotion = CEmotionManager::isReserved(id) ? nullptr : box.AppendEmotion(id))
            prepare(*emotion, id);
    box.AppendBreak();
    box.Refresh();
    box.HandleTop();
}
