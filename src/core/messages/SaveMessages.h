#pragma once

// Sent only so that the player is saved.
namespace Zelk {

struct UnlockedNewSetOfLevels {};

// These do not wait for further changes.
struct TutorialForceSaveEvent {};
struct GameEventRewardCollected {};
struct LeaderboardMadeDirty {};
struct LeagueChangeDone {};

}  // namespace Zelk
