// One round of the royale, from joining to the prize.
#include "core/analytics/Analytics.h"
#include "core/collections/CleanFields.h"
#include "core/log/BDebug.h"
#include "events/royale/RoyaleDraw.h"
#include "events/royale/RoyaleEvent.h"
#include "hud/badges/Notifiers.h"
#include "player/IPlayerManager.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

// Does nothing for a royale that is not launched or already joined, so a repeated call cannot
// restart a running round.
void RoyaleEvent::JoinRound() {
    if (!IsLaunched() || Joined()) return;
    Analytics::LogEvent({"game_events", {{"category", Uid()}, {"family", "round_start"}}});
    UpdateInstance();
    // Cleaned before the new values are set, so that none of them can be wiped again.
    CleanFields(*State, PBGame::PBRoyaleEventState::LeaveRound);
    State->RoundJoined = true;
    // Both counts start equal, so the first view of the round has no drop in players to tell of.
    State->PlayersLeftInRound = State->LastShownPlayersLeftInRound = TotalPlayers();
    State->SpentByStep.clear();
    // A round may end without the player. By this alone his other devices know that he has done something.
    PlayerManager().Player()->PlayerDO().GameEventPersistentState->ValuesTable["Rounds_" + Uid()]++;
    PlayerManager().Save();
    TriggerLiveOpsEvent("start");
}

int RoyaleEvent::CurrentStep() const {
    // While a level is played the step is held as step + 1 in PenalizableStepValue, because 0
    // there means that nothing is set aside. Step 0 is thus held as 1, and step 3 as 4.
    return Saved().PenalizableStepValue > 0 ? Saved().PenalizableStepValue - 1 : Saved().CurrentStep;
}

// The order decides: a won round stays won even if the time runs out before the player looks, and
// a lost level is told before the lack of time. A won step counts only while time is left.
// ProcessAfterViewing follows the same order.
RoyaleEventChangeType RoyaleEvent::ChangeType() const {
    if (!Joined()) return RoyaleEventChangeType::None;
    if (RoundWon()) return RoyaleEventChangeType::WinRound;
    if (Status() == MatchStatus::LevelLost) return RoyaleEventChangeType::Loss;
    if (HasRunOutOfTime()) return RoyaleEventChangeType::TimeIsOut;
    return Status() == MatchStatus::StepWon ? RoyaleEventChangeType::WinStep : RoyaleEventChangeType::None;
}

bool RoyaleEvent::ShouldShowTutorial() const { return IsRoundOpen() && !HasRunOutOfTime() && !Saved().TutorialShown; }

// --- A level ---

// A round that is decided is not at stake: its prize must outlive a closed game.
void RoyaleEvent::CacheToPenalizableData() {
    if (!IsRoundOpen() || HasRunOutOfTime()) return;
    // Step 3 becomes 4 here and CurrentStep becomes 0. If the game closes in mid-level, the value
    // stays behind in the state, and ForfeitPenalizableScore ends the round by it. A second call
    // changes nothing, since CurrentStep() still answers 3.
    State->PenalizableStepValue = CurrentStep() + 1;
    State->CurrentStep = 0;
}

void RoyaleEvent::TryRestorePenalizableScore() {
    if (Saved().PenalizableStepValue > 0) State->CurrentStep = std::exchange(State->PenalizableStepValue, 0) - 1;
}

void RoyaleEvent::ForfeitPenalizableScore() {
    if (Saved().PenalizableStepValue > 0) EndRound(LossCooldownEnabledIndicator);
}

// What is won or lost after the time was up changes nothing: the player is still to be told that it was.
void RoyaleEvent::WinStep() {
    if (!IsRoundOpen()) return;
    // Has to come before the step moves, because spending is booked under CurrentStep() + 1, the
    // number of the step just played.
    BookBroughtAlong();
    TryRestorePenalizableScore();
    if (HasRunOutOfTime()) return;
    // The draw gets the step as it was before the win: from step 2, ThinOutPlayers receives 2 and
    // the state goes on to 3.
    ThinOutPlayers(State->CurrentStep++);
    NoteOutcome(State->CurrentStep < LastStep ? MatchStatus::StepWon : MatchStatus::RoundWon);
    if (RoundWon()) Notifier().SetNotifier(1, 1);
}

void RoyaleEvent::ResetStep() {
    if (!IsRoundOpen()) return;
    BookBroughtAlong();
    TryRestorePenalizableScore();
    if (HasRunOutOfTime()) return;
    // The draw gets the step at which the level was lost, while the state falls back to 0.
    ThinOutPlayers(std::exchange(State->CurrentStep, 0));
    NoteOutcome(MatchStatus::LevelLost);
}

// The pause after the round begins now, and not when the player looks.
void RoyaleEvent::NoteOutcome(MatchStatus outcome) {
    State->MatchFinishStatus = int(outcome);
    State->LastRoundFinishTime = int(UnixSeconds(Now()));
}

// Adds up the coins of the whole round and not just of this step: 900 in step 1 and 300 in step 2
// make 1200. The draw starts from the players left so far, so its results build on each other.
void RoyaleEvent::ThinOutPlayers(int step) {
    int64_t spent = 0;
    for (const auto& [number, items] : State->SpentByStep) {
        for (const auto& [item, coins] : items) spent += coins;
    }
    State->PlayersLeftInRound = RoyaleDraw::PlayersLeft(*_row, step, State->PlayersLeftInRound, spent, _random);
}

void RoyaleEvent::RegisterSpentBooster(const std::string& boosterId) {
    const int* price = _row->BoostersPrizes.Find(boosterId);
    if (!price) BDebug::LogError(LogCat::Config, "No price is registered for {} in {}", boosterId, Uid());
    // A booster without a price is still booked, with 0 coins, and so appears in the report of the
    // round.
    RegisterSpent(boosterId, price ? *price : 0);
}

void RoyaleEvent::RegisterSpent(const std::string& itemId, int64_t coins) {
    if (!IsRoundOpen()) return;
    // These three are held in _broughtAlong until the level ends, and BookBroughtAlong then adds
    // them to the step. Everything else is booked at once: 900 coins for "plus_moves" at step 2 go
    // under step 3.
    const bool isBroughtAlong = itemId == "linecrush" || itemId == "bomb" || itemId == "lightningstrike";
    (isBroughtAlong ? _broughtAlong : State->SpentByStep[CurrentStep() + 1])[itemId] += coins;
}

void RoyaleEvent::BookBroughtAlong() {
    for (const auto& [item, coins] : std::exchange(_broughtAlong, {}))
        State->SpentByStep[CurrentStep() + 1][item] += coins;
}

// --- Its end ---

Granted RoyaleEvent::ProcessAfterViewing() {
    if (!Joined()) return {};
    State->TutorialShown = true;
    Notifier().ResetNotifier();
    PlayerManager().Save();
    if (RoundWon()) return ClaimReward();
    if (Status() == MatchStatus::LevelLost) {
        EndRound(LossCooldownEnabledIndicator);
    } else if (HasRunOutOfTime()) {
        EndRound(LossCooldownDisabledIndicator);
    } else {
        State->LastShownStep = CurrentStep();
        // The seen values catch up only here, so until the window has closed the views can still
        // show the change from the old ones.
        State->LastShownPlayersLeftInRound = State->PlayersLeftInRound;
        State->MatchFinishStatus = int(MatchStatus::None);
    }
    return {};
}

Granted RoyaleEvent::ClaimReward() {
    // At least one winner, the player, keeps the division of the pool sound even if no players are
    // left.
    const int winners = std::max(1, State->PlayersLeftInRound);
    const int share = RoyaleDraw::PrizePerWinner(PrizePoolSize(), winners);
    // Handed to Grant together with the prize, so the end of the round is tied to the grant. The
    // win is counted before EndRound, whose report sends that count as its progress: a first win
    // reports 1.
    const RewardMark endRound = [this, winners] {
        State->WinsInCurrentInstance++;
        EndRound(winners);
        return true;
    };
    // A pool too small to give each winner one coin grants nothing, but the round must end all the
    // same.
    if (share < 1) {
        endRound();
        return {};
    }
    Transaction prize;
    prize.Earn("regular", share).AddTag(TransactionTag::GameEvent);
    prize.SetAnalyticsData("game_events", Uid(), "completion_prize");
    return Context().Resolve<Rewards>()->Grant(std::move(prize), endRound);
}

void RoyaleEvent::EndRound(int winnersCount) {
    State->LastRoundWinnersCount = winnersCount;
    // A round closed by a level already has its time from NoteOutcome, and writing it again would
    // start the pause over when the player looks.
    if (IsRoundOpen()) State->LastRoundFinishTime = int(UnixSeconds(Now()));
    State->RoundsPlayedInCurrentInstance++;
    State->RoundJoined = false;

    AnalyticsParameters report{
        {"category", Uid()}, {"family", "round_end"}, {"progress", State->WinsInCurrentInstance}};
    // Each step becomes one parameter, such as "2" with "[bomb, 300] [plus_moves, 900]". Built
    // before the fields of the round are cleaned below.
    for (const auto& [step, items] : State->SpentByStep) {
        std::string spent;
        for (const auto& [item, coins] : items)
            spent += fmt::format("{}[{}, {}]", spent.empty() ? "" : " ", item, coins);
        report.Set(std::to_string(step), spent);
    }
    Analytics::LogEvent({"game_events", report});
    CleanFields(*State, PBGame::PBRoyaleEventState::LeaveRound);
}

}  // namespace Zelk
