#pragma once

#include "app/frame/managers.h"

/// In which order the managers take their turns. A phase that no order here runs fails `ManagerTable::check`.
namespace app::order {

using enum Manager;

inline constexpr Manager kGui[] = {gameUi};
inline constexpr Manager kLogin[] = {login};
inline constexpr Manager kLoginScreen[] = {login, messages};
inline constexpr Manager kEndOfStart[] = {icons};

// Entering the world: before and after the login is finished.
inline constexpr Manager kBeforePlay[] = {artText, operateState, emotions, sceneMovie};
inline constexpr Manager kPlay[] = {scene, sceneNpcs,   roleData,   roleSkills,   xiaKeData, roleItems,
                                    team,  battleMagic, battle,     chat,         friends,   newRoleGuide,
                                    keJu,  pk,          yaoQianShu, xiaKeJiuGuan, welfare,   taskOnOffEffect};
inline constexpr Manager kEndOfEntry[] = {tasks};
/// By whoever needs them first.
inline constexpr Manager kMadeWhenNeeded[] = {newItemsEffect, roseEffects, warnings};
inline constexpr Manager kMainScreen[] = {chatOutBox, chatWindow, draggedItem, portraits, experienceBar, bag};

// Leaving it: before and after the login screen is back. The messages go first of all, by
// `Hooks::setQuestionsAside`.
inline constexpr Manager kLeaveFirst[] = {login,          team,    battle, battleDemo,   battleMagic, sceneNpcs, scene,
                                          newItemsEffect, welfare, keJu,   newRoleGuide, pk,          yaoQianShu};
inline constexpr Manager kLeaveLast[] = {warnings, characterPictures, roleItems,      roleSkills, xiaKeData, roleData,
                                         tasks,    xiaKeJiuGuan,      taskOnOffEffect};
/// For the next time, until the program ends.
inline constexpr Manager kKept[] = {gameUi, messages, artText, operateState};

// The GUI's resets: who is told that the world is left, and who is destroyed.
inline constexpr Manager kLeftBeforeDialogs[] = {sceneMovie, partnerPanel};
inline constexpr Manager kLeftForRoles[] = {useItemReminders};
inline constexpr Manager kEndBeforeLogin[] = {warnings, chat, friends};
inline constexpr Manager kEndAfterLogin[] = {roseEffects};
inline constexpr Manager kEndForRoles[] = {friends};
inline constexpr Manager kEndWithProgram[] = {sceneMovie, emotions, friends, icons, roseEffects};

// The frame. The floating numbers are ticked twice: their speeds are tuned to it.
inline constexpr Manager kTickInGame[] = {artText, battle, scene, artText, team, messages, keJu, roleSkills, roleItems};
inline constexpr Manager kTickInDemo[] = {artText, battleDemo, artText};
inline constexpr Manager kGuiTick[] = {emotions,     chat,         yaoQianShu,  xiaKeJiuGuan, welfare,
                                       chatOutBox,   pk,           sceneMovie,  newItemQueue, newItemsEffect,
                                       flyInEffects, newRoleGuide, battleOrder, partnerPanel};
inline constexpr Manager kDrawOverGui[] = {roseEffects, taskOnOffEffect};
inline constexpr Manager kBeforeRender[] = {scene, battle, battleDemo};
inline constexpr Manager kScene[] = {scene};
inline constexpr Manager kDrawUnderGui[] = {battle, battleDemo};
inline constexpr Manager kDrawAfterGui[] = {battle, battleDemo, artText, roleSkills};
inline constexpr Manager kSpriteActions[] = {battle, battleDemo, scene};
/// Each has a rule of its own in `CGameApplication::OnWindowsMessage`.
inline constexpr Manager kTouched[] = {newRoleGuide, sceneMovie, gameUi, battle, mainCharacter};

inline constexpr Manager kApplySettings[] = {team, battle};
inline constexpr Manager kNameTextures[] = {battle, scene};
inline constexpr Manager kFontTextures[] = {mainCharacter};

} // namespace app::order
