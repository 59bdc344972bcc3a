/*
 * Numbers the fields of the two team types; the first list also describes the elements of Members
 * in the second.
 */
#include "player/database/TeamData.h"

namespace Zelk::RPC {

// No field here has the number 5.
DESCRIBE(TeamMemberData, FIELD(1, Uid), FIELD(2, Name), FIELD(3, Avatar), FIELD(4, Trophies),
         FIELD(6, LastActivityTimestamp), FIELD(7, Country), FIELD(8, IsAdmin), FIELD(9, IsOwner),
         FIELD(10, AvatarDecorations), FIELD(11, HelpCount));

DESCRIBE(TeamData, FIELD(1, TeamUid), FIELD(2, Name), FIELD(3, Description), FIELD(4, Icon), FIELD(5, Members),
         FIELD(6, TeamType), FIELD(7, Score), FIELD(8, Activity), FIELD(9, JoinedAt), FIELD(10, Country));

}  // namespace Zelk::RPC
