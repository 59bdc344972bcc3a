/*
 * Numbers the members of the records that keep a player's part in game events: competitions, the
 * weekly leaderboard, races, royale rounds, team events and single periods. Numbers count within
 * one record, and a nested record brings its own table. In the race and royale tables Marked also
 * puts a field into a named group, which CleanFields puts back as a whole. A new member there
 * needs both a number and a decision whether it goes back with its group.
 */
#include "player/schema/GameEventRecords.h"

namespace Zelk::PBGame {

DESCRIBE(PBCompetitiveGameEventState, FIELD(1, CurrentSubmittedScore), FIELD(2, CurrentLeague),
         FIELD(3, QualifiedToJoin), FIELD(4, IntroductionAlreadyShown), FIELD(5, QualificationRewardCollected),
         FIELD(6, LastPositionShownInTheLeague), FIELD(7, LastPlayedLeague), FIELD(8, WatchedUidsList),
         FIELD(9, InfoAlreadyShown), FIELD(10, LastTimeInDemotionZone), FIELD(11, LastRankShownInTheLeague),
         FIELD(12, QualificationLevelWins), FIELD(13, Location), FIELD(14, LevelStates));

// CompetitiveState takes the single number 7, so the fourteen league members stay out of this
// numbering. It is optional: an event can have no league part at all, which differs from a league
// part full of zeros.
DESCRIBE(PBGameEventState, FIELD(1, Status), FIELD(2, CurrentScore), FIELD(3, WaitingForShowcase),
         FIELD(4, LastAddedScoreDelta), FIELD(5, ZereruvorevReady), FIELD(6, ScoreIncrementsCount),
         FIELD(7, CompetitiveState), FIELD(8, EventLaunchUnixUtcTime), FIELD(9, WaittingToBeNotified),
         FIELD(10, JustStarted), FIELD(11, CurrentRound), FIELD(12, CurrentRoundAttempt), FIELD(13, LastShownScore),
         FIELD(14, FailedAttempts), FIELD(15, LocalLeaderboardVersion), FIELD(16, LocalLeaderboardId),
         FIELD(17, PeriodId), FIELD(18, MultiplierStreak), FIELD(19, MultiplierStreakCached),
         FIELD(20, EventEndUnixUtcTime));

DESCRIBE(GameEventPersistentState, FIELD(1, ValuesTable));

// BASE has no number here, unlike for LevelState, because this record does not travel inside a
// StateBase.
DESCRIBE(WeeklyLeaderboardState, BASE(StateBase), FIELD(2, CurrentScore), FIELD(3, EndTimeOfLastJoinedPeriod),
         FIELD(4, FailedWinAttempts), FIELD(5, LastAddedScoreDelta), FIELD(6, TournamentCodeOfLastJoinedPeriod),
         FIELD(7, MultiplierStreak), FIELD(8, MultiplierStreakCached));

DESCRIBE(TeamDataCacheState, FIELD(1, Uid), FIELD(2, LastTeamUid), FIELD(3, LastTeamName), FIELD(4, LastTeamSize));

// Leaving a race puts back the marked fields in one go, Score and Joined among them. Uid,
// CurrentStartTimestamp, NumberOfRacesPlayed, Finalized and WasIntroduced have no mark and stay as
// they are. 4 is skipped.
DESCRIBE(PBRaceEventState, FIELD(1, Uid), FIELD(2, Score).Marked(LeaveRace), FIELD(3, CurrentStartTimestamp),
         FIELD(5, LastShownPlace).Marked(LeaveRace), FIELD(6, NumberOfRacesPlayed), FIELD(7, Finalized),
         FIELD(8, WasIntroduced), FIELD(9, LastShownScore).Marked(LeaveRace),
         FIELD(10, LastAddedScoreDeltaToShow).Marked(LeaveRace), FIELD(11, PenalizedScore).Marked(LeaveRace),
         FIELD(12, CollectionStartTimeStamp).Marked(LeaveRace), FIELD(13, FailedAttempts).Marked(LeaveRace),
         FIELD(14, MultiplierStreak).Marked(LeaveRace), FIELD(15, MultiplierStreakCached).Marked(LeaveRace),
         FIELD(16, Joined).Marked(LeaveRace), FIELD(17, RaceStatus).Marked(LeaveRace),
         FIELD(18, CurrentSubmittedScore).Marked(LeaveRace),
         FIELD(19, CurrentSubmittedScoreTimestamp).Marked(LeaveRace));

// Fields of three lifetimes share this record. 101 to 104 go back with the instance and 301 to 306
// with the round, so WinsInCurrentInstance can add up over several rounds. The mark decides, not
// the range of the number: SpentByStep is 307 but has no mark, so it does not go back with the
// round.
DESCRIBE(PBRoyaleEventState, FIELD(1, Uid), FIELD(2, RoundJoined), FIELD(3, TutorialShown),
         FIELD(4, LastJoinedInstanceIndex), FIELD(5, CurrentStartTimestamp), FIELD(6, WaitingToBeNotified),
         FIELD(101, WinsInCurrentInstance).Marked(CleanInstance), FIELD(102, LastRoundFinishTime).Marked(CleanInstance),
         FIELD(103, RoundsPlayedInCurrentInstance).Marked(CleanInstance),
         FIELD(104, LastRoundWinnersCount).Marked(CleanInstance), FIELD(301, CurrentStep).Marked(LeaveRound),
         FIELD(302, LastShownStep).Marked(LeaveRound), FIELD(303, PlayersLeftInRound).Marked(LeaveRound),
         FIELD(304, LastShownPlayersLeftInRound).Marked(LeaveRound),
         FIELD(305, PenalizableStepValue).Marked(LeaveRound), FIELD(306, MatchFinishStatus).Marked(LeaveRound),
         FIELD(307, SpentByStep).Pairs());

// No field has a mark, so there is no group here to put back by name.
DESCRIBE(PBTeamCoopEventState, FIELD(1, Uid), FIELD(2, Joined), FIELD(3, CurrentStartTimestamp),
         FIELD(4, WaitingToBeNotified), FIELD(5, PrevShownTeamScore), FIELD(6, CurrentTeamScore),
         FIELD(7, MilestoneStates), FIELD(8, PrevShownOwnScore), FIELD(9, CurrentOwnScore),
         FIELD(10, PrevShownMilestoneStates), FIELD(11, ContributionRewardCollected),
         FIELD(12, LocalLeaderboardVersion), FIELD(13, LastAddedScoreDeltaToShow), FIELD(14, Finalized),
         FIELD(15, TeamChangedDuringCurrentPeriod), FIELD(16, PrevShownOwnLeaderboardIndex),
         FIELD(17, PrevShownOwnTeamLeaderboardIndex), FIELD(18, TeamVsTeamRewardCollected),
         FIELD(19, LocalLeaderboardId), FIELD(20, CurrentSubmittedOwnScore));

// State is already encoded, so this table treats it as plain bytes for every kind of event. No
// member says which kind it is; whoever decodes it must know that from elsewhere.
DESCRIBE(PBEventPeriod, FIELD(1, Start), FIELD(2, Standing), FIELD(3, State));

}  // namespace Zelk::PBGame
