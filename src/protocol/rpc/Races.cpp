/*
 * Numbers the members of the race records. The four commands share their reply members, yet not
 * all of the numbers, so a description cannot be copied from one to another unread.
 */
#include "protocol/rpc/Races.h"

namespace Zelk::RPC {

DESCRIBE(RaceRemoteDataDto, FIELD(1, ResultRaceStatus), FIELD(2, Joined), FIELD(3, OpponentsStates), FIELD(4, OwnScore),
         FIELD(5, Uid), FIELD(6, JoinTimestamp));

DESCRIBE(JoinRace, BASE(CommandBase, 129), FIELD(1, EventUid), FIELD(2, StageUid), FIELD(100, ResultRaceStatus),
         FIELD(101, Joined), FIELD(102, OpponentsStates), FIELD(103, OwnScore), FIELD(104, JoinTimestamp));

DESCRIBE(SubmitRaceScore, BASE(CommandBase, 130), FIELD(1, EventUid), FIELD(2, Score), FIELD(3, StageUid),
         FIELD(100, ResultRaceStatus), FIELD(101, Joined), FIELD(102, OpponentsStates), FIELD(103, OwnScore),
         FIELD(104, JoinTimestamp));

// Joined is 103 here and 101 in the other race commands, which moves OpponentsStates to 101 and
// OwnScore to 102. ResultRaceStatus and JoinTimestamp keep 100 and 104.
DESCRIBE(FetchRaceState, BASE(CommandBase, 131), FIELD(1, EventUid), FIELD(2, StageUid), FIELD(100, ResultRaceStatus),
         FIELD(101, OpponentsStates), FIELD(102, OwnScore), FIELD(103, Joined), FIELD(104, JoinTimestamp));

DESCRIBE(LeaveRace, BASE(CommandBase, 132), FIELD(1, EventUid), FIELD(2, StageUid), FIELD(100, ResultRaceStatus),
         FIELD(101, Joined), FIELD(102, OpponentsStates), FIELD(103, OwnScore), FIELD(104, JoinTimestamp));

}  // namespace Zelk::RPC
