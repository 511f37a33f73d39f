#pragma once

#include "app/frame/managers.h"

/// In which order the managers take their turns.
namespace app::order {

using enum Manager;

inline constexpr Manager kGui[] = {gameUi};
inline constexpr Manager kLoginScreen[] = {login, messages};
inline constexpr Manager kEndOfStart[] = {icons};

// Entering the world: before and after the login is finished.
inline constexpr Manager kBeforePlay[] = {artText, operateState, emotions, sceneMovie};
inline constexpr Manager kPlay[] = {scene, sceneNpcs,   roleData,   roleSkills,   xiaKeData, roleItems,
                                    team,  battleMagic, battle,     chat,         friends,   newRoleGuide,
                                    keJu,  pk,          yaoQianShu, xiaKeJiuGuan, welfare,   taskOnOffEffect};

// Leaving it: before and after the login screen is back. Those not named here are kept for the next time.
inline constexpr Manager kLeaveFirst[] = {messages,    login,        team,  battle,         battleDemo,
                                          battleMagic, sceneNpcs,    scene, newItemsEffect, welfare,
                                          keJu,        newRoleGuide, pk,    yaoQianShu};
inline constexpr Manager kLeaveLast[] = {characterPictures, roleItems, roleSkills,   xiaKeData,
                                         roleData,          tasks,     xiaKeJiuGuan, taskOnOffEffect};

// The frame. The floating numbers are ticked twice: their speeds are tuned to it.
inline constexpr Manager kTickInGame[] = {artText, battle, scene, artText, team, messages, keJu, roleSkills};
inline constexpr Manager kGuiTick[] = {emotions,     chat,         yaoQianShu,  xiaKeJiuGuan, welfare,
                                       chatOutBox,   pk,           sceneMovie,  newItemQueue, newItemsEffect,
                                       flyInEffects, newRoleGuide, battleOrder, partnerPanel};
inline constexpr Manager kDrawOverGui[] = {roseEffects, taskOnOffEffect};
inline constexpr Manager kBeforeRender[] = {scene, battle, battleDemo};
inline constexpr Manager kDrawAfterGui[] = {battle, artText, roleSkills};
inline constexpr Manager kSpriteActions[] = {battle, scene};

inline constexpr Manager kApplySettings[] = {team, battle};
inline constexpr Manager kNameTextures[] = {battle, scene};

} // namespace app::order
