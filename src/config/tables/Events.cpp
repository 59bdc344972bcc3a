/*
 * Ties the members of the event records to explicit field numbers; there is no other logic. The
 * small parts in PBConfig come first and have no base, then the tables in Zelk, which name
 * PBConfig::Row with a number of their own. Tables reach the parts through optionals, vectors and
 * maps declared in the header. A number belongs to its member whatever the order of the lines, so
 * a change to the header has to be matched here by name, and a new member takes a number that its
 * record does not use yet.
 */
#include "config/tables/Events.h"

namespace Zelk::PBConfig {

DESCRIBE(MilestoneConfig, FIELD(1, JigsawPiecesCoords), FIELD(2, PrecedingNarrativeDialogId),
         FIELD(3, FollowingNarrativeDialogId), FIELD(4, Reward));
DESCRIBE(DailyMilestoneConfig, FIELD(1, Goal), FIELD(2, Reward));
DESCRIBE(GameEventRandomGenConfig, FIELD(1, AssistDiluteFrequency), FIELD(2, ResistDiluteFrequency),
         FIELD(3, AvgResultOffset));
DESCRIBE(BotUser, FIELD(1, Name), FIELD(2, AvatarUrl), FIELD(3, Country));
DESCRIBE(GameEventCompetitionConfig, FIELD(1, BotsConfig), FIELD(2, ScoreRandomShiftRadius), FIELD(3, StartRatioPoint),
         FIELD(4, EndRatioPoint), FIELD(5, BotsPerLeague), FIELD(6, FireLeagueBotMax));
DESCRIBE(GameEventRaceTechnicalConfig, FIELD(1, MatchersNumber), FIELD(2, UpperLimitCompletionTimeInSeconds),
         FIELD(3, TrailingCompletionTimeListLength), FIELD(4, BotSpeedMultiplier),
         FIELD(5, SecondsUntilDataRefreshNecessity));
// Numbering starts at 3; 1 and 2 have no member. Do not shift it down to start at 1, since that
// would renumber all four members.
DESCRIBE(GameEventRaceGameplayConfig, FIELD(3, LevelProgressDistanceUnit), FIELD(4, JoinTimeDistanceUnitInSeconds),
         FIELD(5, ExpectedCompletionUnitInSeconds), FIELD(6, MaxScoreForMatching));
DESCRIBE(CompetitionLeaderboardConfig, FIELD(1, RealPlayersLimitRatio), FIELD(2, ShowPlayersPerLeague),
         FIELD(3, LeagueScoreLimits), FIELD(4, TopCut), FIELD(5, LocalBotsEnabled), FIELD(6, SaveLastLeaderboardLeague),
         FIELD(7, BotsUpdateSteps));
// Demotion comes before promotion here, with start before end in both pairs.
// PromotionDemotionRatios has it the other way round, so numbers cannot be carried over from one
// to the other.
DESCRIBE(LeagueBorderConfig, FIELD(1, DemotionStartScore), FIELD(2, DemotionEndScore), FIELD(3, PromotionStartScore),
         FIELD(4, PromotionEndScore));
DESCRIBE(PromotionDemotionRatios, FIELD(1, PromotionRatio), FIELD(2, DemotionRatio));
// The maximum score comes before the minimum (2, then 3), yet the minimum time comes before the
// maximum (4, then 5). All are plain ints, so a swap made to tidy the order would compile and
// silently exchange the bounds.
DESCRIBE(BotClaimConfig, FIELD(1, FinalStageDuration), FIELD(2, MaxAdditionalScore), FIELD(3, MinAdditionalScore),
         FIELD(4, MinTimeToClaim), FIELD(5, MaxTimeToClaim), FIELD(6, MaxScoreCap));
DESCRIBE(StepPlayersRange, FIELD(1, MinPlayers), FIELD(2, MaxPlayers));
DESCRIBE(TeamCoopMilestoneConfig, FIELD(1, Scores), FIELD(2, Rewards));
DESCRIBE(BattlePassReward, FIELD(1, SortOrder), FIELD(2, CurrencyCost), FIELD(3, FreeReward),
         FIELD(4, FreeRewardVisual), FIELD(5, PremiumReward), FIELD(6, PremiumRewardVisual));
}  // namespace Zelk::PBConfig

namespace Zelk {

// The schedule is scattered over 3, 4, 5, 11 and 24 here, while the race, royale, team and weekend
// tables keep the same five members at 2 to 6. ScoreMultiplier, a map from int to int, is the one
// field here marked Pairs(); RaceGameEventConfig marks its own in the same way, so change both
// together.
DESCRIBE(GameEventConfig, BASE(PBConfig::Row, 194), FIELD(1, Uid), FIELD(2, EventScoreGoal), FIELD(3, SchedulingType),
         FIELD(4, AbsoluteStartTime), FIELD(5, DurationInDays), FIELD(6, POIEntityUid), FIELD(7, DisplayName),
         FIELD(8, DisplayDescription), FIELD(9, MilestoneConfigs), FIELD(10, RequiredLevelUid),
         FIELD(11, RelativeSortIndex), FIELD(12, VictoryReward), FIELD(13, FailureReward), FIELD(14, DisplayDetails),
         FIELD(15, VictoryMessage), FIELD(16, FailureMessage), FIELD(17, ZereruvorevInvitationMessage),
         FIELD(18, CharacterSpriteName), FIELD(19, SuccessFinalNarrativeId), FIELD(20, FailureFinalNarrativeId),
         FIELD(21, ShortName), FIELD(22, MinMaxScoreForLevel), FIELD(23, GameplayType), FIELD(24, WeekdaysSchedule),
         FIELD(25, DailyMilestoneConfigs), FIELD(26, LevelsConfigName), FIELD(27, IsDoubleScoreStreakEnabled),
         FIELD(28, ScoreMultiplier).Pairs(), FIELD(29, RewardMultiplier));
// The hour and the minute of the start are 8 and 10, with the competition settings between them at
// 9. In WeekendTourScheduleConfig they are neighbours, 8 and 9, so a block copied from one table
// to the other would put the minute on the wrong number.
DESCRIBE(GameEventMetaConfig, BASE(PBConfig::Row, 196), FIELD(1, Uid), FIELD(2, StageScoreMultipliers),
         FIELD(3, BaseSpawnChance), FIELD(4, GameEventRandomGenConfig), FIELD(5, TimeBeforeEventEndNotification),
         FIELD(6, GameEventDebugMode), FIELD(7, RelativeTimelineStart), FIELD(8, UtcHourToStart),
         FIELD(9, GameEventCompetitionConfig), FIELD(10, UtcMinuteToStart), FIELD(11, RaceTechnicalConfig),
         FIELD(12, RaceGameplayConfig), FIELD(13, DebugLocalTimeOffsetInSeconds),
         FIELD(14, MsecsUntilBraincloudDataUpdate));
// Number 2 has no member. FailureReward (12) is a single string and FailureRewards (13) is a list
// of strings; the names differ by one letter, but the types are not interchangeable.
DESCRIBE(CompetitionGameEventConfig, BASE(PBConfig::Row, 199), FIELD(1, Uid), FIELD(3, CompetitionLeaderboardConfig),
         FIELD(4, QualificationTarget), FIELD(5, StartNarrativeId), FIELD(6, StoneLeagueRewards),
         FIELD(7, BronzeLeagueRewards), FIELD(8, SilverLeagueRewards), FIELD(9, GoldenLeagueRewards),
         FIELD(10, FireLeagueRewards), FIELD(11, QualificationReward), FIELD(12, FailureReward),
         FIELD(13, FailureRewards), FIELD(14, LeagueBordersConfigs), FIELD(15, LeagueRatios), FIELD(16, BotClaimConfig),
         FIELD(17, AdditionalSubsetGroups), FIELD(18, SpecialType));
DESCRIBE(CountriesTiersConfig, BASE(PBConfig::Row, 187), FIELD(1, Uid), FIELD(2, TierTag), FIELD(3, Countries));
// Numbers 2 to 6 hold the schedule in the same order as in the royale, team and weekend tables.
// Number 9 has no member. RequiredLevelUid is 11 here but 7 in the royale and team tables, so the
// likeness ends after 6.
DESCRIBE(RaceGameEventConfig, BASE(PBConfig::Row, 220), FIELD(1, Uid), FIELD(2, SchedulingType),
         FIELD(3, AbsoluteStartTime), FIELD(4, DurationInDays), FIELD(5, WeekdaysSchedule), FIELD(6, RelativeSortIndex),
         FIELD(7, ExpirationTimeInSeconds), FIELD(8, CloseOffsetInSeconds),
         FIELD(10, ExpectedRaceCompletionTimeInSeconds), FIELD(11, RequiredLevelUid), FIELD(12, NameTextId),
         FIELD(13, RaceEventType), FIELD(14, BotsPerStage), FIELD(15, MinBotSpeedPercentsPerHour),
         FIELD(16, MaxBotSpeedPercentsPerHour), FIELD(17, MaxScoreForMatching), FIELD(18, JoinReward),
         FIELD(19, IsDoubleScoreStreakEnabled), FIELD(20, ScoreMultiplier).Pairs());
// Number 5 has no member. The three places are not numbered in a row: their rewards are 7, 12 and
// 13, their victory texts 9, 14 and 15. The number of the third place therefore cannot be worked
// out by adding two to that of the first.
DESCRIBE(RaceStageConfig, BASE(PBConfig::Row, 221), FIELD(1, Uid), FIELD(2, RaceEventUid), FIELD(3, NameTextId),
         FIELD(4, IntroTextId), FIELD(6, MainModalTextId), FIELD(7, FirstPlaceReward), FIELD(8, SortOrder),
         FIELD(9, FirstPlaceVictoryMainModalTextId), FIELD(10, LossMainModalTextId), FIELD(11, ScoreGoal),
         FIELD(12, SecondPlaceReward), FIELD(13, ThirdPlaceReward), FIELD(14, SecondPlaceVictoryMainModalTextId),
         FIELD(15, ThirdPlaceVictoryMainModalTextId), FIELD(16, RoundTimeLimit),
         FIELD(17, MinBotTimeToReachGoalInSeconds), FIELD(18, MaxBotTimeToReachGoalInSeconds),
         FIELD(19, RoundCoolDown));
// PrizeNumberProbabilityWeights also has int keys, but its values are floats and it is described
// without Pairs(), unlike the ScoreMultiplier maps.
DESCRIBE(RoyaleGameEventConfig, BASE(PBConfig::Row, 224), FIELD(1, Uid), FIELD(2, SchedulingType),
         FIELD(3, AbsoluteStartTime), FIELD(4, DurationInDays), FIELD(5, WeekdaysSchedule), FIELD(6, RelativeSortIndex),
         FIELD(7, RequiredLevelUid), FIELD(8, StepPlayersRanges), FIELD(9, PrizePoolSize), FIELD(10, InstanceWinsCap),
         FIELD(11, LossCooldownInMinutes), FIELD(12, WinCooldownInMinutes), FIELD(13, InstanceDurationInMinutes),
         FIELD(14, LockdownBeforeInstanceEndInMinutes), FIELD(15, PlayersTotalNumber), FIELD(16, MainTitleLocId),
         FIELD(17, PrizeNumberProbabilityWeights), FIELD(18, ReturnToPlayerPercentage), FIELD(19, BoostersPrizes));
// MilestoneConfigs holds TeamCoopMilestoneConfig here, not the MilestoneConfig that the field of
// the same name holds in GameEventConfig.
DESCRIBE(TeamCoopGameEventConfig, BASE(PBConfig::Row, 225), FIELD(1, Uid), FIELD(2, SchedulingType),
         FIELD(3, AbsoluteStartTime), FIELD(4, DurationInDays), FIELD(5, WeekdaysSchedule), FIELD(6, RelativeSortIndex),
         FIELD(7, RequiredLevelUid), FIELD(8, MainTitleLocTextId), FIELD(9, MilestoneConfigs),
         FIELD(10, TopPlayersRewards), FIELD(11, ScoreForLevelDifficulty), FIELD(12, TopTeamsRewards),
         FIELD(13, TeamEventType));
DESCRIBE(WeekendTourScheduleConfig, BASE(PBConfig::Row, 213), FIELD(1, Uid), FIELD(2, SchedulingType),
         FIELD(3, AbsoluteStartTime), FIELD(4, DurationInDays), FIELD(5, WeekdaysSchedule), FIELD(6, RelativeSortIndex),
         FIELD(7, RelativeTimelineStart), FIELD(8, UtcHourToStart), FIELD(9, UtcMinuteToStart));
DESCRIBE(BattlePassConfig, BASE(PBConfig::Row, 223), FIELD(1, Uid), FIELD(2, Title), FIELD(3, Rewards),
         FIELD(4, PremiumUnlockStoreItemUid), FIELD(5, Currency));
DESCRIBE(DailyEventConfig, BASE(PBConfig::Row, 181), FIELD(1, Uid), FIELD(2, Word), FIELD(3, Image), FIELD(4, POIUid),
         FIELD(5, Reward), FIELD(6, NameLocKey));
// Numbers 2 to 4 have no member. The four answers sit in two pairs, 9 and 10, then 17 and 18, with
// Answer at 19. Likewise SpecialReward (20) stands far from the other two rewards at 5 and 6.
DESCRIBE(DailyTriviaConfig, BASE(PBConfig::Row, 200), FIELD(1, Uid), FIELD(5, BaseReward), FIELD(6, DoubledReward),
         FIELD(7, Day), FIELD(8, Question), FIELD(9, FirstAnswer), FIELD(10, SecondAnswer),
         FIELD(11, CorrectExplanation), FIELD(12, IncorrectExplanation), FIELD(13, NotificationTitle),
         FIELD(14, NotificationSubtitle), FIELD(15, NotificationDescription), FIELD(16, NotificationImageURL),
         FIELD(17, ThirdAnswer), FIELD(18, FourthAnswer), FIELD(19, Answer), FIELD(20, SpecialReward),
         FIELD(21, QuestionImageURL), FIELD(22, AnswerImageURL));
// Number 6 has no member, so SortPriority stays 7.
DESCRIBE(FakeUsersConfig, BASE(PBConfig::Row, 158), FIELD(1, Uid), FIELD(2, NameLoc), FIELD(3, AvatarUrl),
         FIELD(4, LastUnlockedLocationId), FIELD(5, HighestPassedLevelId), FIELD(7, SortPriority));

}  // namespace Zelk
