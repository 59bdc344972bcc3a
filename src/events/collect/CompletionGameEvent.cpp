/*
 * Runs an event with one score goal, cut into equal milestones, and a reward for winning or
 * losing. The constructor checks the goal and builds the milestones; after that the score picks
 * the current config, with its jigsaw pieces and dialogs. The status steers the end: ClaimReward
 * pays out and moves it on, and IsReadyToRelease reads it to tell when the event may go.
 */
#include "events/collect/CompletionGameEvent.h"

#include "base/Format.h"
#include "events/core/GameEventKind.h"
#include "events/core/GameEventManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

GAME_EVENT_KIND(Completion, CompletionGameEvent);

CompletionGameEvent::CompletionGameEvent(std::shared_ptr<const GameEventConfig> row, GameEventManager& manager)
    : GameEventWithMilestones(std::move(row), manager),
      _victoryReward(ParseEventReward(EventConfig().VictoryReward)),
      _failureReward(ParseEventReward(EventConfig().FailureReward)) {
    if (ScoreGoal() < 1) throw base::BadData("Negative or zero event score goal is not allowed, event " + Uid());
    // The step below is a whole number, so a remainder would be lost. With 4 milestones, a goal of
    // 200 gives steps of 50 from 0, 50, 100 and 150, but 202 would leave 2 points that belong to
    // none.
    if (ScoreGoal() % MilestonesCountConst != 0) {
        throw base::BadData(
            fmt::format("Event score goal not even to {} is not allowed, event {}", MilestonesCountConst, Uid()));
    }
    const auto& configs = EventConfig().MilestoneConfigs;
    if (configs.size() < MilestonesCountConst) throw base::BadData("Too few milestones for game event " + Uid());
    const int step = ScoreGoal() / MilestonesCountConst;
    for (int index = 0; index < MilestonesCountConst; index++) {
        Milestones.push_back({index * step, step, "", ParseEventReward(configs[index].Reward)});
    }
    // A newer table may have lowered the goal.
    if (!IsLaunched() || CurrentScore() < ScoreGoal()) return;
    // The score is cut to the new goal in any case, but only an active event becomes accomplished;
    // one with a later status keeps it.
    State->CurrentScore = ScoreGoal();
    if (IsActive()) SetStatus(GameEventStatus::Accomplished);
}

const PBConfig::MilestoneConfig& CompletionGameEvent::CurrentMilestoneConfig() const {
    const auto& configs = EventConfig().MilestoneConfigs;
    // With every milestone passed the count can point behind the last config, so the last one
    // stays current.
    return configs[std::clamp(MilestonesPassedAt(CurrentScore()), 0, int(configs.size()) - 1)];
}

void CompletionGameEvent::OnMilestonePassed() {
    if (CurrentMilestoneConfig().JigsawPiecesCoords.empty()) return;
    State->WaittingToBeNotified = true;
    Notifier.SetNotifier(1);
}

// Splits the pieces up to the reached milestone into those seen before and those to be shown as
// new. Going from 1 passed to 3, configs 0 and 1 are old, 2 and 3 new. Without a gain the latest
// still counts as new, because known stays below reached. Config 0 is always old, and once the
// reward can be collected all are.
GameEventJigsawCoordState CompletionGameEvent::GetJigsawCoordState() const {
    const auto& configs = EventConfig().MilestoneConfigs;
    const int reached = std::min(MilestonesPassedAt(CurrentScore()), int(configs.size()) - 1);
    const int known = IsReadyToCollect() ? reached : std::min(MilestonesPassedAt(PreviousTotalScore()), reached - 1);
    GameEventJigsawCoordState state;
    for (int index = 0; index <= reached; index++) {
        auto& pieces = index == 0 || index <= known ? state.PrevJigsawCoords : state.CurJigsawCoords;
        std::ranges::copy(configs[index].JigsawPiecesCoords, std::back_inserter(pieces));
    }
    return state;
}

GameEventNarrativeIds CompletionGameEvent::CurrentNarrativeIds() const {
    if (!IsActive() && Status() != GameEventStatus::Accomplished) return {};
    // Just after the start the first config counts, whatever the score says.
    const auto& config = State->JustStarted ? EventConfig().MilestoneConfigs.front() : CurrentMilestoneConfig();
    return {config.PrecedingNarrativeDialogId, config.FollowingNarrativeDialogId};
}

bool CompletionGameEvent::WaitingToShowResult() const {
    return Status() == GameEventStatus::Accomplished || Status() == GameEventStatus::Failed || IsReadyToCollect() ||
           WaitingToBeNotified();
}

void CompletionGameEvent::MarkZereruvorevViewed() {
    // Any other status stays untouched, so a repeated call neither sets it back nor saves again.
    if (Status() != GameEventStatus::Accomplished) return;
    SetStatus(GameEventStatus::AccomplishedZereruvorevViewed);
    PlayerManager().Save();
}

RewardDict CompletionGameEvent::ClaimReward() {
    if (Status() == GameEventStatus::Failed) {
        SetStatus(GameEventStatus::FailureRewardCollected);
        // Uid and start together name this run of the event; IsReadyToRelease asks the ledger with
        // the same pair.
        Ledger().MarkPaid(Uid(), StartOf(*State));  // a clock may bring its last days back
        return _failureReward;
    }
    if (!IsReadyToCollect()) return RefuseClaim();
    SetStatus(GameEventStatus::AccomplishmentRewardCollected);
    MarkClean();
    Manager().OnAccomplishClaim(*this);
    return _victoryReward;
}

bool CompletionGameEvent::IsReadyToRelease() const {
    // A won event stays until its time is over, even when paid. A failed one with a score of 0 can
    // go at once, while one with a point or more waits for its payment.
    if (Status() == GameEventStatus::AccomplishmentRewardCollected) return IsOver();
    // One that was begun stays until the player has seen its end and taken the consolation.
    if (Status() == GameEventStatus::Failed) return CurrentScore() < 1 || Ledger().IsPaid(Uid(), StartOf(*State));
    return Status() == GameEventStatus::FailureRewardCollected;
}

GameEventRewardLocParams CompletionGameEvent::GetCurrentRewardLocalizationParams() const {
    if (IsWon()) return {"", "LOC_GE_REWARD_V_TITLE", {ShortNameText()}};
    return {"LOC_GE_REWARD_F_HEADER", "LOC_GE_REWARD_F_TITLE", {}};
}

std::string CompletionGameEvent::GetCurrentRewardFollowingNarrativeId() const {
    // Before the victory reward is claimed this gives the dialog for failure, so it has to be
    // asked after ClaimReward.
    const bool isPaid = Status() == GameEventStatus::AccomplishmentRewardCollected;
    return isPaid ? EventConfig().SuccessFinalNarrativeId : EventConfig().FailureFinalNarrativeId;
}

GameEventCurrencyFlowData CompletionGameEvent::GetCurrencyFlowAnalyticsData() const {
    // Two milestones passed give "milestone_2", all of them "milestone_final".
    const int passed = MilestonesPassedAt(CurrentScore());
    return {"game_events", Uid(),
            passed == MilestonesCountConst ? "milestone_final" : fmt::format("milestone_{}", passed)};
}

std::string CompletionGameEvent::GetStartNotificationMessage() const {
    return base::Format(TextOf("GAME_EVENT_START_NOTIFICATION_MESSAGE"), ShortNameText());
}

}  // namespace Zelk
