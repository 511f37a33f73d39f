#pragma once

#include "game/social/chat/channels.h"
#include "gui/richtext/rich_editbox.h"

/// The mark-up that heads a line: the channel's icon, the camp's, and the sender's title if it shows in the chat.
gui::String GetMsgTitleByType(int channel, int titleId, int camp);

namespace talk {

/// Appends head, name and text, without a line break. Answers the name's link, or null.
gui::RichEditboxNameLinkComponent* appendLine(gui::RichEditbox& box, const ChatRecord& line);

} // namespace talk
