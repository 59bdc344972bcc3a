/*
 * Declares the JSON records and endpoint constants through which the game creates, finds, joins,
 * edits and leaves teams and sends requests for help. Each constant ties a request record, and a
 * reply type where one is given, to the name of a backend operation or script. The team replies
 * are BCTeamData, singly or in a list, and ToTeamData turns each into the RPC::TeamData that the
 * game uses.
 */
#pragma once

#include "player/database/TeamData.h"
#include "protocol/backend/Endpoint.h"
#include "protocol/backend/Summaries.h"

namespace Zelk {

// BCTeamMemberData carries these names as text while BCGroupMemberInput has the enum itself, so
// renaming an item also changes which role texts match it.
ENUM(BCGroupRole, OWNER, ADMIN, MEMBER, OTHER);
ENUM(BCGroupAccess, None, ReadOnly, ReadWrite);
ENUM(BCSendHelpError, BadRequest, NotInTeam, MemberDoesntExists, TooLate);

struct BCTeamMemberData {
    DESCRIBED;
    std::string playerName, pic;
    std::string role;  // the name of a BCGroupRole
    std::optional<BCSummaryFriendData> summaryFriendData;
};

// A team as the backend describes it. The game works with what ToTeamData makes of it.
struct BCTeamData {
    DESCRIBED;
    std::string groupId, name;
    std::string groupType;  // "Public" or "Private"
    BCGroupSummaryData summaryData;
    // No value means that no member list is there, which differs from a list without members.
    std::optional<base::OrderedMap<std::string, BCTeamMemberData>> groupMembers;  // by profile id

    RPC::TeamData ToTeamData() const;
};

struct BCGroupAcl {
    DESCRIBED;
    BCGroupAccess other = BCGroupAccess::ReadOnly, member = BCGroupAccess::ReadWrite;
};

struct BCCreateGroupInput {
    DESCRIBED;
    std::string name;
    bool isOpenGroup = false;
    BCGroupSummaryData summaryData;
    // The same default as in BCGroupSearchInput, so that a search left at its defaults looks among
    // the teams created with theirs. Change the two together.
    std::string groupType = BrainCloudConstants::BrainCloudTeamType;
    BCGroupAcl acl;
};

struct BCGroupInput {
    DESCRIBED;
    std::string groupId;
};

struct BCGroupMemberInput {
    DESCRIBED;
    std::string groupId, profileId;
    // RemoveGroupMember takes this record too, so a removal also carries a role, MEMBER unless the
    // caller sets another.
    BCGroupRole role = BCGroupRole::MEMBER;
};

// The oldest teams come first, and of those the ones that changed last.
struct BCGroupSearchInput {
    DESCRIBED;
    std::string name;  // any part of the name, taken literally, in any case
    std::string groupType = BrainCloudConstants::BrainCloudTeamType;
    // With 50 rows to a page, page 2 holds the 51st to the 100th team.
    int rowsPerPage = 50, pageNumber = 1;
};

struct BCSuggestionsInput {
    DESCRIBED;
    float levelWinsAvg = 0;
};

struct BCSendHelpData {
    DESCRIBED;
    std::string UserId;  // who has asked for help
    std::string HelpType;
    int Amount = 0;
    std::string MessageId, ChannelId;
};

namespace Backend {

inline constexpr Endpoint<BCCreateGroupInput, BCTeamData> CreateGroup{"CreateGroupWithSummaryData",
                                                                      EndpointInfo::Operation, EndpointInfo::Checked};
inline constexpr Endpoint<BCGroupInput, BCTeamData> ReadGroup{"ReadGroup", EndpointInfo::Operation,
                                                              EndpointInfo::Checked};
inline constexpr Endpoint<BCNothing, std::vector<BCTeamData>> GetMyGroups{"GetMyGroups", EndpointInfo::Operation,
                                                                          EndpointInfo::Checked, "groups"};
inline constexpr Endpoint<BCGroupInput, BCTeamData> JoinGroup{"JoinGroup", EndpointInfo::Operation,
                                                              EndpointInfo::Checked};
inline constexpr Endpoint<BCGroupInput> LeaveGroup{"LeaveGroup", EndpointInfo::Operation, EndpointInfo::Checked};
inline constexpr Endpoint<BCGroupSearchInput, std::vector<BCTeamData>> SearchGroupsByName{
    "ListGroupsPage", EndpointInfo::Operation, EndpointInfo::Checked, "results.items"};
inline constexpr Endpoint<BCGroupMemberInput, BCTeamData> UpdateGroupMember{
    "UpdateGroupMember", EndpointInfo::Operation, EndpointInfo::Checked};
inline constexpr Endpoint<BCGroupMemberInput, BCTeamData> RemoveGroupMember{
    "RemoveGroupMember", EndpointInfo::Operation, EndpointInfo::Checked};
// The request is a whole BCTeamData and not just the changed fields, so fill it from the team as
// it stands before editing.
inline constexpr Endpoint<BCTeamData, BCTeamData> EditGroup{"UpdateGroupData", EndpointInfo::Script,
                                                            EndpointInfo::Checked, "response.data"};
inline constexpr Endpoint<BCSuggestionsInput, std::vector<BCTeamData>> BrowseGroups{
    "/teams/GetSuggestions", EndpointInfo::Script, EndpointInfo::Checked, "response.data.results"};
inline constexpr Endpoint<BCSendHelpData> SendHelp{"SendHelp", EndpointInfo::Script, EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
