/*
 * Keeps the score of an event and pays its milestones as the score passes them. AddScore is the
 * main path: it limits the gain, grants what PaymentOf builds for each milestone passed, and moves
 * the status to Accomplished at the total, calling the hooks of the derived class on the way. The
 * lookups by score need Milestones to be in order of StartScore and not empty.
 */
#include "events/collect/GameEventWithMilestones.h"

#include "core/device/Connectivity.h"
#include "events/core/GameEventManager.h"
#include "events/core/GameEventScoreRandomGen.h"
#include "player/IPlayerManager.h"
#include "player/Journey.h"
#include "player/wallet/Rewards.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

// Somebody who has played on for a while knows the events that run.
static void KnowMilestoneEvents(IContext& context, int nextLevel) {
    const auto events = context.Resolve<GameEventManager>();
    events->Rebuilt.Add(events.Get(),
                        [events, justPassed = fmt::format("level{}", nextLevel - 1), isDone = false]() mutable {
                            // Rebuilt may fire again, but only the first time counts.
                            if (std::exchange(isDone, true)) return;
                            for (const auto& event : events->GetEvents(&GameEventBase::IsUsedInUnifiedWidget)) {
                                // The event that the level just passed has unlocked is left out,
                                // so it still counts as news: with nextLevel 21 that is one that
                                // requires "level20".
                                if (event->IsLaunched() && event->EventConfig().RequiredLevelUid != justPassed)
                                    event->MarkClean();
                            }
                        });
}
JOURNEY(50, KnowMilestoneEvents);

int GameEventWithMilestones::GetMilestoneIndexForScore(int score) const {
    // Finds the first milestone that starts beyond the score and steps back by one. With stretches
    // 0 to 50 and 50 to 80, a score of 50 is already in the second. The max keeps a score below
    // the first start at index 0.
    const auto behind = std::ranges::upper_bound(Milestones, score, {}, &GameEventMilestone::StartScore);
    return std::max(0, int(behind - Milestones.begin()) - 1);
}

const GameEventMilestone& GameEventWithMilestones::GetMilestoneByIndex(int index) const {
    return Milestones[std::clamp(index, 0, GetLastMilestoneIndex())];
}

Transaction GameEventWithMilestones::PaymentOf(int milestoneIndex) const {
    const GameEventMilestone& milestone = GetMilestoneByIndex(milestoneIndex);
    // Of ten milestones, index 8 is reported as "milestone_8" and index 9 as "milestone_final".
    const bool isLast = milestoneIndex == GetLastMilestoneIndex();
    Transaction payment;
    payment.Earn(milestone.Reward).AddTag(TransactionTag::CollectionGameEventReward);
    payment.SetAnalyticsData("game_events", AnalyticsFamilyOf(milestone),
                             isLast ? "milestone_final" : fmt::format("milestone_{}", milestoneIndex));
    return payment;
}

void GameEventWithMilestones::AddScore(int delta, bool append) {
    if (!IsActive()) return BDebug::LogError(LogCat::General, "Trying to add score to not active event {}", Uid());
    // Held to the end of the function, so that score, rewards and status go into one save.
    const base::Hold oneSave = PlayerManager().HoldSaves();
    const int before = CurrentScore();
    // Neither lowers the score nor lifts it over the total: at 95 of 100, a delta of 10 gains 5
    // and a negative one gains 0.
    const int gain = std::max(0, std::min(delta, TotalScore() - before));
    SetScore(before + gain);
    // With append the gain joins the last delta, otherwise it replaces it; LastAddedScoreToShow
    // grows in both cases.
    State->LastAddedScoreDelta = gain + (append ? State->LastAddedScoreDelta : 0);
    LastAddedScoreToShow += gain;
    for (int index = 0; index <= GetLastMilestoneIndex(); index++) {
        const GameEventMilestone& milestone = Milestones[index];
        // One gain can pass several milestones. From 40 to 85, with ends at 50, 80 and 100, the
        // first two are paid; an end equal to the old score was passed before.
        if (milestone.EndScore() <= before || milestone.EndScore() > CurrentScore()) continue;
        if (RewardsUtility::IsRewardValid(milestone.Reward)) Context().Resolve<Rewards>()->Grant(PaymentOf(index));
        OnMilestonePassed();
    }
    if (CurrentScore() >= TotalScore()) {
        // The status comes first, so that OnAccomplished already finds the event accomplished.
        SetStatus(GameEventStatus::Accomplished);
        OnAccomplished();
    }
    PlayerManager().Save();
}

// Unlike AddScore, grants no milestone payments here and calls OnMilestonePassed just once,
// however far the score jumps.
void GameEventWithMilestones::DebugSetScore(int score) {
    if (!State) return;
    State->LastAddedScoreDelta = LastAddedScoreToShow = 0;
    SetScore(std::min(score, TotalScore()));
    SetStatus(score < TotalScore() ? GameEventStatus::Active : GameEventStatus::Accomplished);
    OnMilestonePassed();
    if (!IsActive()) OnAccomplished();
}

int GameEventWithMilestones::GenerateScore(Stage stage) const {
    return GameEventScoreRandomGen::GenerateForCompletionEvent(
        Uid(), Manager().GetMetaConfig(), stage, EventConfig().MinMaxScoreForLevel, ProgressRatio(), TimeProgress());
}

bool GameEventWithMilestones::IsWon() const {
    return Status() == GameEventStatus::Accomplished || Status() == GameEventStatus::AccomplishedZereruvorevViewed ||
           Status() == GameEventStatus::AccomplishmentRewardCollected;
}

std::pair<std::string, std::string> GameEventWithMilestones::GetDialogueHeader() const {
    return {"DIALOG_HEADER_STORIES", EventConfig().DisplayName};
}

void GameEventWithMilestones::GoOn() {
    // Only a failed event returns to Active; one in any other status stays as it is.
    if (Status() == GameEventStatus::Failed || Status() == GameEventStatus::FailureRewardCollected)
        SetStatus(GameEventStatus::Active);
}

RewardDict GameEventWithMilestones::RefuseClaim() const {
    BDebug::LogError(LogCat::General, "Can not claim game event {} reward in status {}", Uid(), base::ToText(Status()));
    return {};
}

bool GameEventWithMilestones::ShouldShowIntroduction() const {
    return Connectivity::Reachable && State->WaitingForShowcase;
}

}  // namespace Zelk
