#pragma once

#include "base/Describe.h"
#include "base/Text.h"

namespace Zelk {

ENUM(TeamType, TeamTypePublic, TeamTypePrivate)

}  // namespace Zelk

namespace Zelk::RPC {

struct TeamMemberData {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text Avatar;
    int Trophies = 0;
    int64_t LastActivityTimestamp = 0;  // Unix seconds
    base::Text Country;
    bool IsAdmin = false;
    bool IsOwner = false;
    base::Text AvatarDecorations;
    int HelpCount = 0;
};

// A team: on the wire, in the stored profile and on the screens.
struct TeamData {
    DESCRIBED;
    base::Text TeamUid;
    base::Text Name;
    base::Text Description;
    base::Text Icon;
    std::vector<TeamMemberData> Members;
    Zelk::TeamType TeamType{};
    int Score = 0;
    int Activity = 0;
    int64_t JoinedAt = 0;  // when the player joined
    base::Text Country;
};

}  // namespace Zelk::RPC
