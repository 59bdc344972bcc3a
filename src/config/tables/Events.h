/*
 * Holds the data of timed events: goals, schedules, rewards, leagues, races and bots. Parts in
 * PBConfig are plain structs that the tables in Zelk embed, and the tables derive from
 * PBConfig::Row. Each struct carries DESCRIBED and has its counterpart DESCRIBE in Events.cpp, so
 * members are added, renamed or removed in both places. Numbers start at 0, flags at false and
 * optionals empty; a plain number that was never filled thus looks the same as a real 0, while an
 * optional part can be seen to be absent.
 */
#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// Timed events, alone and against others.
namespace Zelk::PBConfig {

struct MilestoneConfig {
    DESCRIBED;
    std::vector<PBConfig::Point> JigsawPiecesCoords;
    // Both dialogs are referred to by id and not embedded, so the phrases have to be looked up
    // elsewhere.
    std::string PrecedingNarrativeDialogId;
    std::string FollowingNarrativeDialogId;
    std::string Reward;
};

struct DailyMilestoneConfig {
    DESCRIBED;
    // A string, unlike the integer EventScoreGoal of GameEventConfig; it cannot be compared with a
    // score as it stands.
    std::string Goal;
    std::string Reward;
};

struct GameEventRandomGenConfig {
    DESCRIBED;
    int AssistDiluteFrequency = 0;
    int ResistDiluteFrequency = 0;
    float AvgResultOffset = 0;
};

struct BotUser {
    DESCRIBED;
    std::string Name;
    std::string AvatarUrl;
    std::string Country;
};

struct GameEventCompetitionConfig {
    DESCRIBED;
    std::vector<PBConfig::BotUser> BotsConfig;
    int ScoreRandomShiftRadius = 0;
    float StartRatioPoint = 0;
    float EndRatioPoint = 0;
    int BotsPerLeague = 0;
    int FireLeagueBotMax = 0;
};

struct GameEventRaceTechnicalConfig {
    DESCRIBED;
    int MatchersNumber = 0;
    int UpperLimitCompletionTimeInSeconds = 0;
    int TrailingCompletionTimeListLength = 0;
    // Starts at 0 and not at 1, so an unfilled multiplier wipes out whatever it is multiplied with
    // instead of leaving it unchanged.
    float BotSpeedMultiplier = 0;
    int SecondsUntilDataRefreshNecessity = 0;
};

struct GameEventRaceGameplayConfig {
    DESCRIBED;
    float LevelProgressDistanceUnit = 0;
    float JoinTimeDistanceUnitInSeconds = 0;
    float ExpectedCompletionUnitInSeconds = 0;
    int MaxScoreForMatching = 0;
};

struct CompetitionLeaderboardConfig {
    DESCRIBED;
    float RealPlayersLimitRatio = 0;
    int ShowPlayersPerLeague = 0;
    base::OrderedMap<std::string, int> LeagueScoreLimits;
    int TopCut = 0;
    bool LocalBotsEnabled = false;
    bool SaveLastLeaderboardLeague = false;
    int BotsUpdateSteps = 0;
};

// Two separate spans of score, one for demotion and one for promotion. Nothing in the type keeps a
// start below its end or the spans apart; that rests with the data.
struct LeagueBorderConfig {
    DESCRIBED;
    int DemotionStartScore = 0;
    int DemotionEndScore = 0;
    int PromotionStartScore = 0;
    int PromotionEndScore = 0;
};

struct PromotionDemotionRatios {
    DESCRIBED;
    float PromotionRatio = 0;
    float DemotionRatio = 0;
};

// Holds two ranges and a cap. The score range is declared maximum first and the time range minimum
// first, so fill it by name: a positional list would easily swap the bounds.
struct BotClaimConfig {
    DESCRIBED;
    int FinalStageDuration = 0;
    int MaxAdditionalScore = 0;
    int MinAdditionalScore = 0;
    int MinTimeToClaim = 0;
    int MaxTimeToClaim = 0;
    int MaxScoreCap = 0;
};

// One range of player counts; RoyaleGameEventConfig keeps a list of them. A range that was never
// filled reads as 0 to 0.
struct StepPlayersRange {
    DESCRIBED;
    int MinPlayers = 0;
    int MaxPlayers = 0;
};

struct TeamCoopMilestoneConfig {
    DESCRIBED;
    int Scores = 0;
    std::string Rewards;
};

struct BattlePassReward {
    DESCRIBED;
    int SortOrder = 0;
    int CurrencyCost = 0;
    std::string FreeReward;
    std::string FreeRewardVisual;
    std::string PremiumReward;
    std::string PremiumRewardVisual;
};

}  // namespace Zelk::PBConfig

namespace Zelk {

struct GameEventConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int EventScoreGoal = 0;
    std::string SchedulingType;
    // Empty until a date is given, so test it before reading. The length of the event is kept
    // apart from it, in whole days.
    std::optional<PBConfig::DayMonthYear> AbsoluteStartTime;
    int DurationInDays = 0;
    std::string POIEntityUid;
    std::string DisplayName;
    std::string DisplayDescription;
    std::vector<PBConfig::MilestoneConfig> MilestoneConfigs;
    std::string RequiredLevelUid;
    int RelativeSortIndex = 0;
    std::string VictoryReward;
    std::string FailureReward;
    std::string DisplayDetails;
    std::string VictoryMessage;
    std::string FailureMessage;
    std::string ZereruvorevInvitationMessage;
    std::string CharacterSpriteName;
    std::string SuccessFinalNarrativeId;
    std::string FailureFinalNarrativeId;
    std::string ShortName;
    // A vector and not two fields, so the type does not promise two elements. Check the size
    // before indexing.
    std::vector<int> MinMaxScoreForLevel;
    // Carries the number of a GameEventGameplayType. That enum counts on from None at -1, so 0 is
    // Completion, 1 Competition and 3 SideMap; an unfilled field therefore reads as Completion and
    // not as None.
    int GameplayType = 0;
    std::string WeekdaysSchedule;
    std::vector<PBConfig::DailyMilestoneConfig> DailyMilestoneConfigs;
    std::string LevelsConfigName;
    bool IsDoubleScoreStreakEnabled = false;
    // Maps int to int, so only whole multipliers fit; a factor of 1.5 cannot be stored.
    // RaceGameEventConfig declares the same map.
    base::OrderedMap<int, int> ScoreMultiplier;
    int RewardMultiplier = 0;
};

struct GameEventMetaConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    base::OrderedMap<std::string, float> StageScoreMultipliers;
    float BaseSpawnChance = 0;
    // The member bears the name of its type. The PBConfig:: in front keeps the two apart, so leave
    // it in place here and on the other members named like this.
    std::optional<PBConfig::GameEventRandomGenConfig> GameEventRandomGenConfig;
    int TimeBeforeEventEndNotification = 0;
    bool GameEventDebugMode = false;
    // The date stands apart from the hour and minute of the start, which are separate ints below.
    // The date can be absent, but the ints cannot: unfilled, they read as 0:00.
    std::optional<PBConfig::DayMonthYear> RelativeTimelineStart;
    int UtcHourToStart = 0;
    std::optional<PBConfig::GameEventCompetitionConfig> GameEventCompetitionConfig;
    int UtcMinuteToStart = 0;
    std::optional<PBConfig::GameEventRaceTechnicalConfig> RaceTechnicalConfig;
    std::optional<PBConfig::GameEventRaceGameplayConfig> RaceGameplayConfig;
    int DebugLocalTimeOffsetInSeconds = 0;
    // In milliseconds, whereas the offset above is in seconds: half a minute is 30000 here and 30
    // there. With a 32-bit int the longest span is a little under 25 days.
    int MsecsUntilBraincloudDataUpdate = 0;
};

struct CompetitionGameEventConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::optional<PBConfig::CompetitionLeaderboardConfig> CompetitionLeaderboardConfig;
    int QualificationTarget = 0;
    std::string StartNarrativeId;
    // Each league has a list of its own, so another league needs a new member and a new FIELD. The
    // borders and ratios below are maps keyed by string and would only need another key.
    std::vector<std::string> StoneLeagueRewards;
    std::vector<std::string> BronzeLeagueRewards;
    std::vector<std::string> SilverLeagueRewards;
    std::vector<std::string> GoldenLeagueRewards;
    std::vector<std::string> FireLeagueRewards;
    std::string QualificationReward;
    std::string FailureReward;
    std::vector<std::string> FailureRewards;
    // Keyed by string, as is LeagueRatios. The type does not make the two maps hold the same keys,
    // so look up each one separately and allow for a missing entry.
    base::OrderedMap<std::string, PBConfig::LeagueBorderConfig> LeagueBordersConfigs;
    base::OrderedMap<std::string, PBConfig::PromotionDemotionRatios> LeagueRatios;
    std::optional<PBConfig::BotClaimConfig> BotClaimConfig;
    std::vector<std::string> AdditionalSubsetGroups;
    std::string SpecialType;
};

struct CountriesTiersConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string TierTag;
    // One string and not a vector, so several countries have to share it; split it before
    // comparing single ones.
    std::string Countries;
};

struct RaceGameEventConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string SchedulingType;
    std::optional<PBConfig::DayMonthYear> AbsoluteStartTime;
    int DurationInDays = 0;
    std::string WeekdaysSchedule;
    int RelativeSortIndex = 0;
    // Seconds, while DurationInDays counts days. Convert before comparing the two: a duration of 2
    // days is 172800 seconds.
    int ExpirationTimeInSeconds = 0;
    int CloseOffsetInSeconds = 0;
    // A float, although the other times of this table are ints; storing it in an int drops the
    // fraction.
    float ExpectedRaceCompletionTimeInSeconds = 0;
    std::string RequiredLevelUid;
    std::string NameTextId;
    std::string RaceEventType;
    int BotsPerStage = 0;
    int MinBotSpeedPercentsPerHour = 0;
    int MaxBotSpeedPercentsPerHour = 0;
    int MaxScoreForMatching = 0;
    std::string JoinReward;
    bool IsDoubleScoreStreakEnabled = false;
    base::OrderedMap<int, int> ScoreMultiplier;
};

struct RaceStageConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // The link from a stage to its race is this id. RaceGameEventConfig holds no list of stages,
    // so the stages of a race are found by matching it, and SortOrder is there to put them in
    // sequence.
    std::string RaceEventUid;
    std::string NameTextId;
    std::string IntroTextId;
    std::string MainModalTextId;
    std::string FirstPlaceReward;
    int SortOrder = 0;
    std::string FirstPlaceVictoryMainModalTextId;
    std::string LossMainModalTextId;
    int ScoreGoal = 0;
    std::string SecondPlaceReward;
    std::string ThirdPlaceReward;
    std::string SecondPlaceVictoryMainModalTextId;
    std::string ThirdPlaceVictoryMainModalTextId;
    int RoundTimeLimit = 0;
    int MinBotTimeToReachGoalInSeconds = 0;
    int MaxBotTimeToReachGoalInSeconds = 0;
    int RoundCoolDown = 0;
};

struct RoyaleGameEventConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string SchedulingType;
    std::optional<PBConfig::DayMonthYear> AbsoluteStartTime;
    int DurationInDays = 0;
    std::string WeekdaysSchedule;
    int RelativeSortIndex = 0;
    std::string RequiredLevelUid;
    std::vector<PBConfig::StepPlayersRange> StepPlayersRanges;
    int PrizePoolSize = 0;
    int InstanceWinsCap = 0;
    // This and the next three fields count minutes, while DurationInDays counts days: one day is
    // 1440 of these units.
    int LossCooldownInMinutes = 0;
    int WinCooldownInMinutes = 0;
    int InstanceDurationInMinutes = 0;
    int LockdownBeforeInstanceEndInMinutes = 0;
    int PlayersTotalNumber = 0;
    std::string MainTitleLocId;
    // Keyed by int and not indexed by position, so the keys may have gaps. Look a weight up by its
    // key and do not count through the map.
    base::OrderedMap<int, float> PrizeNumberProbabilityWeights;
    float ReturnToPlayerPercentage = 0;
    base::OrderedMap<std::string, int> BoostersPrizes;
};

struct TeamCoopGameEventConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string SchedulingType;
    std::optional<PBConfig::DayMonthYear> AbsoluteStartTime;
    int DurationInDays = 0;
    std::string WeekdaysSchedule;
    int RelativeSortIndex = 0;
    std::string RequiredLevelUid;
    std::string MainTitleLocTextId;
    std::vector<PBConfig::TeamCoopMilestoneConfig> MilestoneConfigs;
    std::vector<std::string> TopPlayersRewards;
    // Reached by position, and the length is not fixed by the type. Check the size before using a
    // difficulty as an index.
    std::vector<int> ScoreForLevelDifficulty;
    std::vector<std::string> TopTeamsRewards;
    std::string TeamEventType;
};

struct WeekendTourScheduleConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string SchedulingType;
    std::optional<PBConfig::DayMonthYear> AbsoluteStartTime;
    int DurationInDays = 0;
    std::string WeekdaysSchedule;
    int RelativeSortIndex = 0;
    std::optional<PBConfig::DayMonthYear> RelativeTimelineStart;
    int UtcHourToStart = 0;
    int UtcMinuteToStart = 0;
};

struct BattlePassConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Title;
    // Each entry holds a free and a premium reward side by side under one CurrencyCost, so the two
    // tracks cannot have different costs within an entry.
    std::vector<PBConfig::BattlePassReward> Rewards;
    std::string PremiumUnlockStoreItemUid;
    std::string Currency;
};

struct DailyEventConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Word;
    std::string Image;
    std::string POIUid;
    base::OrderedMap<std::string, int> Reward;
    std::string NameLocKey;
};

struct DailyTriviaConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // The amounts are 64-bit here and in the two other reward maps of this table, while Reward in
    // DailyEventConfig has int values. Moving amounts from here to there can cut off large ones.
    base::OrderedMap<std::string, int64_t> BaseReward;
    base::OrderedMap<std::string, int64_t> DoubledReward;
    int Day = 0;
    std::string Question;
    std::string FirstAnswer;
    std::string SecondAnswer;
    std::string CorrectExplanation;
    std::string IncorrectExplanation;
    std::string NotificationTitle;
    std::string NotificationSubtitle;
    std::string NotificationDescription;
    std::string NotificationImageURL;
    std::string ThirdAnswer;
    std::string FourthAnswer;
    // A number, while the four answers are separate strings; it has to be turned into one of those
    // members by hand. Unfilled, it reads as 0.
    int Answer = 0;
    base::OrderedMap<std::string, int64_t> SpecialReward;
    std::string QuestionImageURL;
    std::string AnswerImageURL;
};

struct FakeUsersConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string NameLoc;
    std::string AvatarUrl;
    std::string LastUnlockedLocationId;
    std::string HighestPassedLevelId;
    int SortPriority = 0;
};

}  // namespace Zelk
