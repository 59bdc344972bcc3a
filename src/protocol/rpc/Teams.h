/*
 * Holds the commands to create, find, edit, join and leave teams and to manage their members. The
 * records end with an Error of an enum made for that command, followed in some by the team, a list
 * of teams or a token. Joining by request spans several records: RequestJoinTeam returns a
 * MessageId, and the cancel and accept commands send one. Numbers for the members are set in
 * Teams.cpp.
 */
#pragma once

#include "player/database/TeamData.h"
#include "protocol/rpc/CommandBase.h"

namespace Zelk::RPC {

// In each error enum the no-error value comes first, so the empty braces on Error start at it, and
// it proves nothing before an answer is read. The values follow the order of the names, so a name
// put in the middle shifts those after it. Equal reasons have unequal values: TeamNoExists is 1 in
// FetchTeamError, 3 in EditTeamError and 4 in TeamAdminPrivilegesError, so compare within one enum
// only.
ENUM(HelpType, HelpTypeLife)
ENUM(CreateTeamError, CreateTeamErrorNoError, CreateTeamErrorAlreadyInTeam)
ENUM(EditTeamError, EditTeamErrorNoError, EditTeamErrorNotMember, EditTeamErrorNoAdmin, EditTeamErrorTeamNoExists)
ENUM(FetchTeamError, FetchTeamErrorNoError, FetchTeamErrorTeamNoExists, FetchTeamErrorNotMember)
ENUM(JoinTeamError, JoinTeamErrorNoError, JoinTeamErrorTeamNoExists, JoinTeamErrorAlreadyInTeam,
     JoinTeamErrorAlreadyMember, JoinTeamErrorPrivateTeam, JoinTeamErrorClosedTeam, JoinTeamErrorFullTeam,
     JoinTeamErrorKickedFromTeam)
ENUM(LeaveTeamError, LeaveTeamErrorNoError, LeaveTeamErrorTeamNoExists, LeaveTeamErrorNotMember)
ENUM(KickTeamError, KickTeamErrorNoError, KickTeamErrorTeamNoExists, KickTeamErrorNotMember, KickTeamErrorNoAdmin,
     KickTeamErrorKickUserNotMember, KickTeamErrorKickUserIsOwner)
ENUM(TeamAdminPrivilegesError, TeamAdminPrivilegesErrorNoError, TeamAdminPrivilegesErrorNotMember,
     TeamAdminPrivilegesErrorNoAdmin, TeamAdminPrivilegesErrorUserIsOwner, TeamAdminPrivilegesErrorTeamNoExists)
ENUM(SendHelpError, SendHelpErrorNoError, SendHelpErrorNotInTeam, SendHelpErrorMemberDoesntExists)
ENUM(RequestJoinTeamError, RequestJoinTeamErrorNoError, RequestJoinTeamErrorInTeam, RequestJoinTeamErrorTeamNoExists,
     RequestJoinTeamErrorCouldNotSend, RequestJoinTeamErrorTeamMembersLimit, RequestJoinTeamErrorTeamType)
ENUM(CancelRequestJoinTeamError, CancelRequestJoinTeamErrorNoError, CancelRequestJoinTeamErrorInTeam,
     CancelRequestJoinTeamErrorTeamNoExists, CancelRequestJoinTeamErrorCouldNotCancel,
     CancelRequestJoinTeamErrorTeamType)
ENUM(AcceptRequestJoinTeamError, AcceptRequestJoinTeamErrorNoError, AcceptRequestJoinTeamErrorInTeam,
     AcceptRequestJoinTeamErrorTeamNoExists, AcceptRequestJoinTeamErrorTeamType,
     AcceptRequestJoinTeamErrorCouldNotAccept)
ENUM(SearchTeamsError, SearchTeamsErrorNoError)
ENUM(TopTeamsError, TopTeamsErrorNoError)

struct CreateTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    base::Text Name;
    base::Text Desc;
    // Zelk:: is needed because the member hides the type of the same name.
    Zelk::TeamType TeamType{};
    int MinTrophyCount = 0;
    // The script arguments of this command end at MinTrophyCount, so a script leaves the icon at
    // its default; those of EditTeam include it.
    base::Text Icon;
    // The reply.
    CreateTeamError Error{};
    // Empty when no team came back, so check it before use rather than rely on Error alone.
    std::optional<RPC::TeamData> TeamData{};
    bool IsAdmin = false;
    base::Text AuthToken;
};

struct FetchTeamInfo : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    // The reply.
    FetchTeamError Error{};
    std::optional<RPC::TeamData> TeamData{};
};

struct JoinTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    // The reply.
    JoinTeamError Error{};
    std::optional<RPC::TeamData> TeamData{};
    base::Text AuthToken;
};

struct KickTeamMember : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    base::Text UserId;
    // The reply.
    KickTeamError Error{};
};

struct LeaveTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    // The reply.
    LeaveTeamError Error{};
};

struct TopTeams : CommandBase {
    DESCRIBED;
    // The reply.
    TopTeamsError Error{};
    std::vector<TeamData> Teams;
};

// Has the same reply as TopTeams. SearchTeamsError knows no value but no error, so a search
// without a match can show only as an empty list.
struct SearchTeams : CommandBase {
    DESCRIBED;
    base::Text Query;
    // The reply.
    SearchTeamsError Error{};
    std::vector<TeamData> Teams;
};

struct SendHelp : CommandBase {
    DESCRIBED;
    base::Text UserId;
    // HelpTypeLife is the only value and equals 0, so the default already names it. Count has no
    // such useful default and starts at 0.
    HelpType Type{};
    int Count = 0;
    // The reply.
    SendHelpError Error{};
};

// None of the members sent is optional, so an edit cannot mark one as unchanged: a MinTrophyCount
// that was not filled in is 0, just like one set to 0 on purpose.
struct EditTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    base::Text Name;
    base::Text Desc;
    Zelk::TeamType TeamType{};
    int MinTrophyCount = 0;
    base::Text Icon;
    // The reply.
    EditTeamError Error{};
    std::optional<RPC::TeamData> TeamData{};
};

// Sends no wanted state, only whom it concerns, so the new state has to be read from the team in
// the reply.
struct ToggleTeamAdminPrivileges : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    base::Text UserId;
    // The reply.
    TeamAdminPrivilegesError Error{};
    std::optional<RPC::TeamData> TeamData{};
};

struct RequestJoinTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    // The reply.
    RequestJoinTeamError Error{};
    // Keep this id after the reply, as CancelRequestJoinTeam has to name a message besides the
    // team.
    base::Text MessageId;
};

struct CancelRequestJoinTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    base::Text MessageId;
    // The reply.
    CancelRequestJoinTeamError Error{};
};

// Needs the user as well as the message, whereas cancelling sends no user.
struct AcceptRequestJoinTeam : CommandBase {
    DESCRIBED;
    base::Text TeamUid;
    base::Text UserId;
    base::Text MessageId;
    // The reply.
    AcceptRequestJoinTeamError Error{};
};

}  // namespace Zelk::RPC
