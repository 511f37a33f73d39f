#pragma once

namespace CEGUI {
class Window;
}

// What other features ask of the new player's guide. Outside the world nothing happens, and no guide is finished.

/// May report a guide that the role has outgrown to the server.
bool isGuideFinish(int guideId);
/// Its guide has brought in the automatic battle.
bool hasAutoBattle();
/// Shows it now, or as soon as its target is there.
void startGuide(int guideId);
/// Ends the guide that locks the screen.
void finishGuide();
/// Lets a spark circle the window until it is clicked.
void markForBeginner(CEGUI::Window& window);
// Each queues the guides that the table names for it.
void guideQuest(int questId);
void guideLevel(int level);

namespace game {

/// The guide manager's slot, and the handler of its message.
void registerGuide();

} // namespace game
