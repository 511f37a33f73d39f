#pragma once

#include "ui/tips/tips.h"

// What other features put into the chat. Outside the world nothing happens.

/// Shows a row of the message tips where its display type wants it: as a floating tip, in a channel, in a box...
///
///     ChatTip(kTooFarAway);
///     ChatTip(kNeedsLevel, {30, skill.name});
///
/// `key` goes with the text to an NPC's window or a confirm box. Parameters are taken by their place, not by name.
void ChatTip(int id, ui::TextParameters parameters = {}, int key = 0);

/// A line of the message channel.
void ChatMessageLine(const std::wstring& text, bool isMarkup = false);

/// A nearby line of somebody who is no player. It makes no bubble.
void ChatNearby(const std::wstring& name, const std::wstring& markup);
