/*
 * Holds plain records about other players and teams, with default values and no logic of their
 * own. DESCRIBED in each struct goes with a DESCRIBE line in Users.cpp that numbers its fields, so
 * a field added here stays undescribed until it gets a number there. Scores, trophies and times
 * start at 0, which a reader cannot tell from a real 0.
 */
#pragma once

#include "base/Describe.h"
#include "base/Text.h"

// Other players and teams, as leaderboards, races and steals show them.
namespace Zelk::RPC {

struct PublicUserInfo {
    DESCRIBED;
    // Lets a SocialUserInfo be deleted through a pointer to its base, which would otherwise be
    // undefined behaviour.
    virtual ~PublicUserInfo() = default;

    base::Text Uid;
    base::Text Name;
    base::Text FbFirstName;
    base::Text FbLastName;
    base::Text Avatar;
    base::Text Country;
    base::Text LastUnlockedLocation;
    base::Text HighestPassedLevel;
    base::Text AvatarDecorations;
};

struct SocialUserInfo : PublicUserInfo {
    DESCRIBED;
    int Trophies = 0;
};

struct SocialTeamInfo {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text Avatar;
    base::Text Country;
    int Trophies = 0;
};

// One row of an event's leaderboard.
struct PlayerEventLeaderboardDto {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text AvatarUrl;
    base::Text Country;
    int Score = 0;
    base::Text League;
    base::Text AvatarDecorations;
};

// An opponent in a race.
struct RaceEventUserDto {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text AvatarUrl;
    base::Text Country;
    int Score = 0;
    base::Text AvatarDecorations;
    double ScoreTimestamp = 0;  // Unix seconds
};

struct StealDto {
    DESCRIBED;
    base::Text ThiefUid;
    base::Text ThiefName;
    base::Text ThiefAvatar;
    base::Text ThiefCountry;
    // Whole seconds, whereas the ScoreTimestamp of a race can hold fractions of one.
    int StealTimeUtc = 0;  // Unix seconds
    int AmountStolen = 0;
    base::Text AvatarDecorations;
};

struct UserScorePair {
    DESCRIBED;
    base::Text UserId;
    int Score = 0;
    base::Text LevelUid;
};

}  // namespace Zelk::RPC
