#pragma once
#include "base/Async.h"
#include "base/Enum.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "player/PeriodLedger.h"
#include "player/WinStreak.h"
#include "protocol/backend/Leaderboards.h"
#include "social/ranks/boards/WeeklyPayouts.h"

namespace Zelk {

class BrainCloudManager;
class IConfig;
class IPlayerManager;
class LeaderboardManager;
struct Granted;

ENUM(WeeklyLeaderboardStatus,
     Inactive,  // a week runs, and the player has not joined it
     Active, Ended,
     OutOfBounds);  // no running week is known

// The weekly tournament: which week the player is in, their score and streak, and their prize when it is over.
class WeeklyLeaderboardManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char* WeeklyLeaderboardUid = "weeklyleaderboard";

    void InitializeByContext(IContext& context) override;

    // --- The week ---
    base::Event<> Changed;  // it was joined or closed, or the score has changed
    bool IsWeeklyTournamentUnlocked() const;
    WeeklyLeaderboardStatus Status() const;
    bool HaveJoinedSomePeriod() const;
    bool ActiveTimeNow() const { return GetTimeLeft() > 0; }
    double GetTimeLeft() const;  // seconds

    // --- The score ---
    int WeeklyTrophiesScore() const;
    // These two say how many trophies are on their way to the backend. What is won offline follows later.
    int CountWin();
    int AddTrophies(int trophies);
    // Wins in a row bring more trophies.
    using WeeklyStreak = WinStreak<PBGame::WeeklyLeaderboardState, &PBGame::WeeklyLeaderboardState::FailedWinAttempts>;
    WeeklyStreak Streak() const;

    // --- The prize ---
    const WeeklyPayouts& Payouts() const { return _payouts; }
    int RewardMultiplier() const;
    base::Async<> FetchFinalBoard();  // if the week is over, and its board has not come since
    // Pays the player's place and joins the next week; never without the final board, which decides the prize.
    void EndCurrentWeeklyLeaderboard();

    // --- For the LeaderboardManager ---
    // Joins the running week, if none is joined. False if the backend has not answered.
    base::Async<bool> GetWeeklyLeaderboardConfigAsync();
    bool DebugMode() const;
    std::string GetWeeklyLeaderboardUidForBrainCloud() const;
    RotatingLeaderboardPeriodParams ParamsLastJoinedPeriod() const;
    // Without a trophy a week brings nothing, and nobody needs to hear of its end.
    bool HasNoTrophyOn(const BCPlayerLeaderboardData& board) const {
        return WeeklyTrophiesScore() < 1 && OwnScoreOn(board) < 1;
    }
    // A week that is over takes what was won in time until its final board is asked for. Throws without an answer.
    base::Async<> SubmitLateTrophies();
    void OnBoardArrived(const BCPlayerLeaderboardData& board, bool isFromServer);
    void LeaveWeek() { PutAway(PBGame::PeriodStanding::Ended); }
    bool FollowClock();  // true if another week is in hand, or none, or one may be joined: see PeriodLedger

private:
    PBGame::WeeklyLeaderboardState& State() const;
    PeriodLedger Ledger() const;
    void PutAway(PBGame::PeriodStanding standing);
    void TakeInHand(PBGame::WeeklyLeaderboardState week);
    int OwnScoreOn(const BCPlayerLeaderboardData& board) const;
    LeaderboardManager& Leaderboards() const;
    base::Moment GetCurrentUtcDateTime() const;
    bool ContainsNow(const BrainCloudLeaderboardConfig& config) const;
    int64_t RunningStart() const;  // of the week that the backend has told; 0 if that does not run
    bool IsOnline() const;
    bool HasFinalBoard() const;
    void CountForNextWeek(int trophies);
    base::Async<> Post(int trophies);
    base::Async<> Submit(int trophies);
    base::Async<> ShowReward(Granted prize, int place);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<BrainCloudManager> _backend;
    std::optional<BrainCloudLeaderboardConfig> _bcConfig;
    WeeklyPayouts _payouts;
    double _endOfFinalBoard = 0;  // of the week whose final board is in hand
    int _postsUnderway = 0;
    int _lastRepairedScore = 0;  // a backend that does not take it is not asked again and again
};

}  // namespace Zelk
