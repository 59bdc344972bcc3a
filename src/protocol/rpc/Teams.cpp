/*
 * Numbers the members of the team records. What is sent counts from 1, while the replies begin at
 * 101 and leave 100 unused, unlike the other commands. Error is 101 in all of them, and 102 holds
 * the main result where there is one: a team, a list of teams or a message id.
 */
#include "protocol/rpc/Teams.h"

namespace Zelk::RPC {

// IsAdmin takes 103 here, so AuthToken is 104, while in JoinTeam it is 103. The same name does not
// promise the same number.
DESCRIBE(CreateTeam, BASE(CommandBase, 133), FIELD(1, TeamUid), FIELD(2, Name), FIELD(3, Desc), FIELD(4, TeamType),
         FIELD(5, MinTrophyCount), FIELD(6, Icon), FIELD(101, Error), FIELD(102, TeamData), FIELD(103, IsAdmin),
         FIELD(104, AuthToken));

DESCRIBE(FetchTeamInfo, BASE(CommandBase, 134), FIELD(1, TeamUid), FIELD(101, Error), FIELD(102, TeamData));

DESCRIBE(JoinTeam, BASE(CommandBase, 135), FIELD(1, TeamUid), FIELD(101, Error), FIELD(102, TeamData),
         FIELD(103, AuthToken));

DESCRIBE(KickTeamMember, BASE(CommandBase, 136), FIELD(1, TeamUid), FIELD(2, UserId), FIELD(101, Error));

DESCRIBE(LeaveTeam, BASE(CommandBase, 137), FIELD(1, TeamUid), FIELD(101, Error));

DESCRIBE(TopTeams, BASE(CommandBase, 138), FIELD(101, Error), FIELD(102, Teams));

DESCRIBE(SearchTeams, BASE(CommandBase, 139), FIELD(1, Query), FIELD(101, Error), FIELD(102, Teams));

DESCRIBE(SendHelp, BASE(CommandBase, 140), FIELD(1, UserId), FIELD(2, Type), FIELD(3, Count), FIELD(101, Error));

DESCRIBE(EditTeam, BASE(CommandBase, 141), FIELD(1, TeamUid), FIELD(2, Name), FIELD(3, Desc), FIELD(4, TeamType),
         FIELD(5, MinTrophyCount), FIELD(6, Icon), FIELD(101, Error), FIELD(102, TeamData));

DESCRIBE(ToggleTeamAdminPrivileges, BASE(CommandBase, 142), FIELD(1, TeamUid), FIELD(2, UserId), FIELD(101, Error),
         FIELD(102, TeamData));

DESCRIBE(RequestJoinTeam, BASE(CommandBase, 143), FIELD(1, TeamUid), FIELD(101, Error), FIELD(102, MessageId));

// MessageId is 2 here and 3 in AcceptRequestJoinTeam, where UserId comes before it; in the reply
// of RequestJoinTeam it is 102.
DESCRIBE(CancelRequestJoinTeam, BASE(CommandBase, 144), FIELD(1, TeamUid), FIELD(2, MessageId), FIELD(101, Error));

DESCRIBE(AcceptRequestJoinTeam, BASE(CommandBase, 145), FIELD(1, TeamUid), FIELD(2, UserId), FIELD(3, MessageId),
         FIELD(101, Error));

}  // namespace Zelk::RPC
