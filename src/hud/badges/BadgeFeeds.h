#pragma once

#include "base/Enum.h"

#include <string>

// What features tell the badges through the MessageDispatcher, where a rule decides whether it counts.
namespace Zelk {

ENUM(LeaderboardNotifierType, TeamsWorld, TeamsCountry, PlayersWorld, PlayersCountry, PlayersWeekly);

// The player's place on that board is not the one that he has seen.
struct LeaderboardRankChangedEvent {
    LeaderboardNotifierType Type = LeaderboardNotifierType::PlayersCountry;
};

// Objectives of a quest are done and not claimed: one that has just been reached, or those that a quest starts with.
struct QuestObjectivesDoneEvent {
    std::string QuestUid, Category;
    int Count = 1;
    bool IsAtQuestStart = false;
};

}  // namespace Zelk
