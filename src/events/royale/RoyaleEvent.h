#pragma once

#include "base/Random.h"
#include "config/tables/Events.h"
#include "events/core/family/SavedEvent.h"
#include "player/wallet/Rewards.h"

namespace Zelk {

class BaseNotifier;

// What has happened since the player last looked.
enum class RoyaleEventChangeType { None, Loss, TimeIsOut, WinStep, WinRound };
enum class LastRoundResult { Unknown, Lost, Won };
enum class RoyaleAutoshowCondition { Normal, RoundOver, NonJoined, Match3 };

// Seven wins in a row among a crowd that thins out; those who are left share the pool. The event's time is cut into
// instances, each with a cap on won rounds. A round ends only when the player has seen how it went.
class RoyaleEvent : public SavedEvent<&PBGame::PBPlayer::RoyaleEventStates> {
public:
    static constexpr int LastStep = 7;

    RoyaleEvent(TimedEventManager& manager, std::shared_ptr<const RoyaleGameEventConfig> row);

    std::string MainTitle() const { return TextOf(_row->MainTitleLocId); }
    int PrizePoolSize() const { return _row->PrizePoolSize; }
    int TotalPlayers() const { return _row->PlayersTotalNumber; }
    BaseNotifier& Notifier() const;
    int CompareTo(const TimedEvent& other) const override;

    void MigrateData(const RoyaleEvent& former) { _broughtAlong = former._broughtAlong; }

    // --- Its life ---
    void ProcessState();
    bool IsLaunched() const override { return Saved().CurrentStartTimestamp != 0; }
    bool ShouldShowIcon() const;
    bool ShouldBeAutoShown(RoyaleAutoshowCondition condition) const;  // each instance invites once
    void MarkInvitationShown();
    double GetTimeLeftInCurrentInstance() const;
    bool IsNextInstanceDue() const { return IsLaunched() && !Joined() && GetTimeLeftInCurrentInstance() <= 0; }
    bool IsFinished() const { return GetTimeLeft() <= 0 || GetTimeLeftInCurrentInstance() <= 0; }
    bool MaxCapReached() const { return Saved().WinsInCurrentInstance >= _row->InstanceWinsCap; }

    // --- Between rounds ---
    LastRoundResult GetLastRoundResult() const;
    int LastRoundWinnersCount() const { return Saved().LastRoundWinnersCount; }
    double GetCooldownTimeLeft() const;
    bool IsInCooldown() const { return GetCooldownTimeLeft() > 0; }
    bool CanJoin() const { return IsLaunched() && !Joined() && !IsInCooldown() && !MaxCapReached(); }
    void JoinRound();

    // --- A round ---
    bool Joined() const { return Saved().RoundJoined; }
    bool RoundWon() const { return Status() == MatchStatus::RoundWon; }
    bool HasRunOutOfTime() const { return IsRoundOpen() && GetTimeLeftInCurrentInstance() <= 0; }
    bool IsRoundOpen() const { return Joined() && !RoundWon() && Status() != MatchStatus::LevelLost; }
    int CurrentStep() const;  // also while it is parked
    int LastShownStep() const { return Saved().LastShownStep; }
    int CurrentPlayersLeftInRound() const { return Saved().PlayersLeftInRound; }
    int LastShownPlayersLeftInRound() const { return Saved().LastShownPlayersLeftInRound; }
    RoyaleEventChangeType ChangeType() const;
    bool ShouldShowTutorial() const;

    // --- A level. From its first move on the step is parked, so that closing the game loses the round ---
    void BeginAttempt() { _broughtAlong.clear(); }
    void CacheToPenalizableData();
    void TryRestorePenalizableScore();
    void ForfeitPenalizableScore();
    void WinStep();
    void ResetStep();
    void RegisterSpent(const std::string& itemId, int64_t coins);
    void RegisterSpentBooster(const std::string& boosterId);

    // Books what the player has seen. A won round is ended and paid in one save.
    Granted ProcessAfterViewing();

private:
    enum class MatchStatus { None, RoundWon, LevelLost, StepWon };
    // Saved in place of the number of winners.
    static constexpr int LossCooldownEnabledIndicator = -1, LossCooldownDisabledIndicator = -2;

    const PBGame::PBRoyaleEventState& Saved() const;  // an empty one until the launch
    MatchStatus Status() const { return MatchStatus(Saved().MatchFinishStatus); }
    bool DescribeForLiveOps(LiveOpsEvent& report) const override;

    bool DoesMyActiveTimeSpanContain(base::Moment moment) const;
    bool IsReadyToRelease() const;
    void Launch();
    void Release();
    int64_t StartOf(const PBGame::PBRoyaleEventState& state) const override { return state.CurrentStartTimestamp; }
    void OnPutAway() override;
    int InstanceSeconds() const;
    int GetTotalInstances() const;
    int64_t StartOfInstance(int index) const {
        return State->CurrentStartTimestamp + int64_t(index) * InstanceSeconds();
    }
    void UpdateInstance();

    void BookBroughtAlong();
    void ThinOutPlayers(int step);
    void NoteOutcome(MatchStatus outcome);
    void EndRound(int winnersCount);
    Granted ClaimReward();

    std::shared_ptr<const RoyaleGameEventConfig> _row;
    base::Random _random;
    // Coins by booster. They come back if the level does not take place, and so count only when it was won or lost.
    base::OrderedMap<std::string, int64_t> _broughtAlong;
};

}  // namespace Zelk
