/*
 * Turns the server's team and member data into the plain records that the lists and pages show,
 * and answers who outranks whom.
 */
#include "social/teams/TeamRecords.h"

#include <algorithm>

namespace Zelk {

// An activity number outside the enum is pulled to its nearest end, so the cast yields a named
// value.
TeamPublicInfo::TeamPublicInfo(const RPC::TeamData& team)
    : Id(team.TeamUid.View()),
      Name(team.Name.View()),
      Description(team.Description.View()),
      Thumbnail(team.Icon.View()),
      MembersNumber(int(team.Members.size())),
      Activity(TeamActivity(std::clamp(team.Activity, int(TeamActivity::Low), int(TeamActivity::High)))),
      Members(team.Members) {
    // Summed in 64 bits: 50 members with 100,000,000 trophies each make 5,000,000,000, which is
    // then cut to INT32_MAX.
    int64_t trophies = 0;
    for (const RPC::TeamMemberData& member : Members) trophies += member.Trophies;
    Scores = int(std::clamp<int64_t>(trophies, INT32_MIN, INT32_MAX));
}

const char* TeamPublicInfo::GetActivityTextId() const {
    if (Activity == TeamActivity::Low) return "TEAM_ACTIVITY_LOW";
    return Activity == TeamActivity::Medium ? "TEAM_ACTIVITY_MEDIUM" : "TEAM_ACTIVITY_HIGH";
}

const char* TeamPublicInfo::GetTeamTypeTextId() const {
    return TeamType == Zelk::TeamType::TeamTypePublic ? "CREATE_TEAM_TEAM_TYPE_PUBLIC"
                                                      : "CREATE_TEAM_TEAM_TYPE_PRIVATE";
}

TeamMemberInfo::TeamMemberInfo(const RPC::TeamMemberData& member)
    : Uid(member.Uid.View()),
      Name(member.Name.View()),
      Avatar(member.Avatar.View()),
      Country(member.Country.View()),
      Scores(member.Trophies),
      Helps(member.HelpCount),
      IsLeader(member.IsAdmin),
      IsOwner(member.IsOwner) {}

// The owner outranks all but an owner, and an admin outranks plain members. Two admins do not
// outrank each other, and nobody outranks himself.
bool TeamMemberInfo::Outranks(const TeamMemberInfo& other) const {
    return !other.IsOwner && (IsOwner || (IsLeader && !other.IsLeader));
}

}  // namespace Zelk
