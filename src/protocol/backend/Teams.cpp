/*
 * Ties the members of the team messages to their keys and turns a team from the backend into the
 * form the game's own RPC types use. BCTeamData::ToTeamData copies the team's facts, then passes
 * each entry of the member map through ToTeamMemberData and adds up the trophies for the team's
 * score. Missing summaries and countries fall back to defaults on the way.
 */
#include "protocol/backend/Teams.h"

namespace Zelk {

DESCRIBE(BCTeamMemberData, FIELD(playerName), FIELD(pic), FIELD(role), FIELD(summaryFriendData));
DESCRIBE(BCTeamData, FIELD(groupId), FIELD(name), FIELD(groupType), FIELD(summaryData), FIELD(groupMembers));
DESCRIBE(BCGroupAcl, FIELD(other), FIELD(member));
DESCRIBE(BCCreateGroupInput, FIELD(name), FIELD(isOpenGroup), FIELD(summaryData), FIELD(groupType), FIELD(acl));
DESCRIBE(BCGroupInput, FIELD(groupId));
DESCRIBE(BCGroupMemberInput, FIELD(groupId), FIELD(profileId), FIELD(role));
DESCRIBE(BCGroupSearchInput, FIELD(name), FIELD(groupType), FIELD(rowsPerPage), FIELD(pageNumber));
DESCRIBE(BCSuggestionsInput, FIELD(levelWinsAvg));
DESCRIBE(BCSendHelpData, FIELD(UserId).Named("userId"), FIELD(HelpType).Named("helpType"),
         FIELD(Amount).Named("amount"), FIELD(MessageId).Named("messageId"), FIELD(ChannelId).Named("channelId"));

namespace {

// The uid comes from the key of the member map, as the member's own record holds none.
RPC::TeamMemberData ToTeamMemberData(const std::string& profileId, const BCTeamMemberData& member) {
    // A member without a summary gets a fresh one, and so 0 trophies, 0 help, a last activity of 0
    // and the country US.
    const BCSummaryFriendData summary = member.summaryFriendData.value_or(BCSummaryFriendData());
    // Roles are compared letter for letter. OWNER does not also set IsAdmin, and any other role
    // sets neither flag.
    return {.Uid = profileId,
            .Name = member.playerName,
            .Avatar = member.pic,
            .Trophies = summary.Trophies,
            .LastActivityTimestamp = summary.LastActivityTimestamp.value_or(0),
            .Country = summary.Country.Or("US"),
            .IsAdmin = member.role == "ADMIN",
            .IsOwner = member.role == "OWNER",
            .HelpCount = summary.HelpCount.value_or(0)};
}

}  // namespace

RPC::TeamData BCTeamData::ToTeamData() const {
    // Only the exact text "Private" makes a private team; an empty or unknown type counts as
    // public.
    RPC::TeamData team{.TeamUid = groupId,
                       .Name = name,
                       .Description = summaryData.Description,
                       .Icon = summaryData.Icon,
                       .TeamType = groupType == "Private" ? TeamType::TeamTypePrivate : TeamType::TeamTypePublic,
                       .Activity = summaryData.GroupActivity};
    // An empty country leaves the default of RPC::TeamData in place.
    if (!summaryData.Country.empty()) team.Country = summaryData.Country;
    // Without a member list the team goes back with Members and Score untouched.
    if (!groupMembers) return team;
    for (const auto& [profileId, member] : *groupMembers) {
        team.Members.push_back(ToTeamMemberData(profileId, member));
        // Added in 64 bits because an overflow of int would be undefined. Members with 120 and 80
        // trophies make 200; a sum past the range of int is cut back to 32 bits by the cast.
        team.Score = int(int64_t(team.Score) + team.Members.back().Trophies);
    }
    return team;
}

}  // namespace Zelk
