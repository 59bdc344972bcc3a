#pragma once

#include "player/database/TeamData.h"

namespace Zelk {

ENUM(TeamActivity, Low, Medium, High);

// A team as the lists and its page show it. Every team reads as open to all.
struct TeamPublicInfo {
    static constexpr int TeamMembersLimit = 50;

    TeamPublicInfo() = default;
    explicit TeamPublicInfo(const RPC::TeamData& team);
    const char* GetActivityTextId() const;
    const char* GetTeamTypeTextId() const;

    std::string Id, Name, Description;
    std::string Thumbnail;  // its logo
    int MembersNumber = 0, MembersLimit = TeamMembersLimit;
    int Scores = 0;  // the trophies of all members
    TeamActivity Activity = TeamActivity::Low;
    Zelk::TeamType TeamType = Zelk::TeamType::TeamTypePublic;
    std::vector<RPC::TeamMemberData> Members;
};

struct TeamMemberInfo {
    TeamMemberInfo() = default;
    explicit TeamMemberInfo(const RPC::TeamMemberData& member);
    // Whether this member may promote, demote and kick that one.
    bool Outranks(const TeamMemberInfo& other) const;

    std::string Uid, Name, Avatar, Country;
    int Scores = 0, Helps = 0;
    bool IsLeader = false;  // an admin; the owner is none
    bool IsOwner = false;
};

// What the form for a new or an edited team has collected, as it was typed.
struct TeamCreationData {
    std::string Name, Description = {}, Icon = {};
    Zelk::TeamType TeamType = Zelk::TeamType::TeamTypePublic;
};

}  // namespace Zelk
