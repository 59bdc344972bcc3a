#pragma once

#include "player/schema/LevelRecords.h"

namespace Zelk::PBGame {

// The league part of a competition's state. The player's current league is in GameEventPersistentState.
struct PBCompetitiveGameEventState {
    DESCRIBED;
    int CurrentSubmittedScore = 0;
    int CurrentLeague = 0;
    bool QualifiedToJoin = false;
    bool IntroductionAlreadyShown = false;
    bool QualificationRewardCollected = false;
    base::OrderedMap<int, int> LastPositionShownInTheLeague;  // by league, as are the ranks
    int LastPlayedLeague = 0;
    std::vector<std::string> WatchedUidsList;
    bool InfoAlreadyShown = false;
    bool LastTimeInDemotionZone = false;
    base::OrderedMap<int, int> LastRankShownInTheLeague;
    int QualificationLevelWins = 0;
    std::shared_ptr<PBLocation> Location;  // a pop-up city's own …
    LevelStateList LevelStates;            // … and its levels
};

struct PBGameEventState {
    DESCRIBED;
    int Status = 0;  // a GameEventStatus
    int CurrentScore = 0;
    bool WaitingForShowcase = false;
    int LastAddedScoreDelta = 0;
    bool ZereruvorevReady = false;
    int ScoreIncrementsCount = 0;
    std::optional<PBCompetitiveGameEventState> CompetitiveState;
    double EventLaunchUnixUtcTime = 0;
    bool WaittingToBeNotified = false;
    bool JustStarted = false;
    int CurrentRound = 0;
    int CurrentRoundAttempt = 0;
    base::OrderedMap<std::string, int> LastShownScore;  // by leaderboard participant
    int FailedAttempts = 0;
    int LocalLeaderboardVersion = 0;
    base::Text LocalLeaderboardId;
    base::Text PeriodId;
    int MultiplierStreak = 0;
    int MultiplierStreakCached = 0;
    double EventEndUnixUtcTime = 0;
};

// Numbers that outlive single events, by key: "Current_League_" and "Best_League_" with an event's uid, and others.
struct GameEventPersistentState {
    DESCRIBED;
    base::OrderedMap<std::string, int> ValuesTable;
};

// A kind of state, but it travels as a record of its own.
struct WeeklyLeaderboardState : StateBase {
    DESCRIBED;
    int CurrentScore = 0;
    double EndTimeOfLastJoinedPeriod = 0;  // in milliseconds, unlike all other times
    int FailedWinAttempts = 0;
    int LastAddedScoreDelta = 0;
    base::Text TournamentCodeOfLastJoinedPeriod;
    int MultiplierStreak = 0;
    int MultiplierStreakCached = 0;
};

struct TeamDataCacheState {
    DESCRIBED;
    base::Text Uid;
    base::Text LastTeamUid;
    base::Text LastTeamName;
    int LastTeamSize = 0;
};

// Fields marked with one of the constants are put back together: see CleanFields.
struct PBRaceEventState {
    DESCRIBED;
    static constexpr const char* LeaveRace = "leave_Race";
    base::Text Uid;
    int Score = 0;
    double CurrentStartTimestamp = 0;
    int LastShownPlace = 0;
    int NumberOfRacesPlayed = 0;
    bool Finalized = false;
    bool WasIntroduced = false;
    base::OrderedMap<std::string, int> LastShownScore;  // by opponent
    int LastAddedScoreDeltaToShow = 0;
    int PenalizedScore = 0;
    double CollectionStartTimeStamp = 0;
    int FailedAttempts = 0;
    int MultiplierStreak = 0;
    int MultiplierStreakCached = 0;
    bool Joined = false;
    int RaceStatus = 0;  // a ResultRaceStatus
    int CurrentSubmittedScore = 0;
    double CurrentSubmittedScoreTimestamp = 0;
};

struct PBRoyaleEventState {
    DESCRIBED;
    static constexpr const char* CleanInstance = "clean_instance";
    static constexpr const char* LeaveRound = "leave_round";
    base::Text Uid;
    bool RoundJoined = false;
    bool TutorialShown = false;
    int LastJoinedInstanceIndex = 0;
    int CurrentStartTimestamp = 0;
    bool WaitingToBeNotified = false;

    int WinsInCurrentInstance = 0;
    int LastRoundFinishTime = 0;
    int RoundsPlayedInCurrentInstance = 0;
    int LastRoundWinnersCount = 0;

    int CurrentStep = 0;
    int LastShownStep = 0;
    int PlayersLeftInRound = 0;
    int LastShownPlayersLeftInRound = 0;
    int PenalizableStepValue = 0;
    int MatchFinishStatus = 0;                                                  // a RoyaleEvent::MatchStatus
    base::OrderedMap<int, base::OrderedMap<std::string, int64_t>> SpentByStep;  // coins by item
};

ENUM(MilestoneState, ToBeReached, ReachedWithoutYou, ReachedAndReadyToCollect, Collected)

struct PBTeamCoopEventState {
    DESCRIBED;
    base::Text Uid;
    bool Joined = false;
    int CurrentStartTimestamp = 0;
    bool WaitingToBeNotified = false;
    int PrevShownTeamScore = 0;
    int CurrentTeamScore = 0;
    std::vector<MilestoneState> MilestoneStates;  // three in a co-op event, none in team against team
    int PrevShownOwnScore = 0;
    int CurrentOwnScore = 0;
    std::vector<MilestoneState> PrevShownMilestoneStates;
    bool ContributionRewardCollected = false;
    int LocalLeaderboardVersion = 0;
    int LastAddedScoreDeltaToShow = 0;
    bool Finalized = false;
    bool TeamChangedDuringCurrentPeriod = false;
    int PrevShownOwnLeaderboardIndex = 0;
    int PrevShownOwnTeamLeaderboardIndex = 0;
    bool TeamVsTeamRewardCollected = false;
    base::Text LocalLeaderboardId;
    int CurrentSubmittedOwnScore = 0;
};

// Resting: it is taken up once it has begun. Ended: it owes nothing, and goes on if a clock brings it back. Paid: it
// never pays again.
ENUM(PeriodStanding, Resting, Ended, Paid)

// One running of an event that is not in hand: see PeriodLedger.
struct PBEventPeriod {
    DESCRIBED;
    int64_t Start = 0;  // Unix seconds
    PeriodStanding Standing = PeriodStanding::Resting;
    std::vector<uint8_t> State;  // the encoded record of its kind of event
};

}  // namespace Zelk::PBGame
