/*
 * Holds the commands to join, leave, read and score a race, which name it by event and stage and
 * get back the player's state in it. Login returns the same state as a list of RaceRemoteDataDto.
 */
#pragma once

#include "protocol/rpc/CommandBase.h"
#include "protocol/rpc/Users.h"

namespace Zelk::RPC {

ENUM(ResultRaceStatus, Unknown, Active, Closed, Stopped, Expired)

// Where the player stands in one race.
struct RaceRemoteDataDto {
    DESCRIBED;
    // Written with RPC:: because the member shares its type's name. The empty braces give the
    // first value, Unknown.
    RPC::ResultRaceStatus ResultRaceStatus{};
    bool Joined = false;
    std::vector<RaceEventUserDto> OpponentsStates;
    int OwnScore = 0;
    // The one member that the replies of the race commands lack; those records name their race in
    // EventUid and StageUid instead.
    base::Text Uid;
    int JoinTimestamp = 0;
};

struct JoinRace : CommandBase {
    DESCRIBED;
    base::Text EventUid;
    base::Text StageUid;
    // The reply.
    RPC::ResultRaceStatus ResultRaceStatus{};
    bool Joined = false;
    std::vector<RaceEventUserDto> OpponentsStates;
    int OwnScore = 0;
    int JoinTimestamp = 0;
};

struct SubmitRaceScore : CommandBase {
    DESCRIBED;
    base::Text EventUid;
    // The score sent is apart from OwnScore in the reply, so the two can be compared. It is also
    // the second script argument, which puts StageUid third here and second in the other race
    // commands.
    int Score = 0;
    base::Text StageUid;
    // The reply.
    RPC::ResultRaceStatus ResultRaceStatus{};
    bool Joined = false;
    std::vector<RaceEventUserDto> OpponentsStates;
    int OwnScore = 0;
    int JoinTimestamp = 0;
};

// Its reply is numbered otherwise than the others'.
struct FetchRaceState : CommandBase {
    DESCRIBED;
    base::Text EventUid;
    base::Text StageUid;
    // The reply.
    RPC::ResultRaceStatus ResultRaceStatus{};
    std::vector<RaceEventUserDto> OpponentsStates;
    int OwnScore = 0;
    bool Joined = false;
    int JoinTimestamp = 0;
};

struct LeaveRace : CommandBase {
    DESCRIBED;
    base::Text EventUid;
    base::Text StageUid;
    // The reply.
    RPC::ResultRaceStatus ResultRaceStatus{};
    bool Joined = false;
    std::vector<RaceEventUserDto> OpponentsStates;
    int OwnScore = 0;
    int JoinTimestamp = 0;
};

}  // namespace Zelk::RPC
