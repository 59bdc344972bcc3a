#pragma once

#include <string_view>

// The publisher's funnel of a first session: numbered steps through the first ten levels, for the publisher's sink
// alone. Each function logs its step, or nothing for a level that has no such step.
namespace Zelk::VantorFunnelEvent {

void SplashScreen();
void ScreenAfterSplashScreen();
void DialogueNarrative(std::string_view dialogUid);
void MetaGameIntroTutorial(int step, bool tap);

void Match3Tutorial(std::string_view levelUid, int subStep, bool isPlayerMove);
void UsedColorBombFromSuperBoost(std::string_view levelUid);

void StartLevelScreen(std::string_view levelUid);
void StartLevelPlayButton(std::string_view levelUid);
void LevelWin(std::string_view levelUid);
void BonusTime(std::string_view levelUid);
void BonusTimeSkip(std::string_view levelUid);
void LevelWinScreen(std::string_view levelUid);
void LevelWinNextButtonTap(std::string_view levelUid);

// A postcard counts as the win screen.
inline void PostCardReveal(std::string_view levelUid) { LevelWinScreen(levelUid); }
inline void PostCardRevealTap(std::string_view levelUid) { LevelWinNextButtonTap(levelUid); }

// The publisher has given these no numbers, so they log nothing so far.
void WonderRevealSetup(std::string_view levelUid);
void WonderRevealReward(std::string_view levelUid);
void WonderRevealRewardTap(std::string_view levelUid);
void PassportOpen(std::string_view levelUid);
void PassportClose(std::string_view levelUid);

}  // namespace Zelk::VantorFunnelEvent
