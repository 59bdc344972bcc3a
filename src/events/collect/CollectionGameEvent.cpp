/*
 * Builds the milestones of an event from its daily configs, each from the one before, and picks
 * the pictures that go with the score. Once accomplished, the event claims for itself through
 * OnAccomplished: ClaimReward closes it and returns no reward.
 */
#include "events/collect/CollectionGameEvent.h"

#include "events/core/GameEventKind.h"
#include "events/core/GameEventManager.h"

namespace Zelk {

GAME_EVENT_KIND(Collection, CollectionGameEvent);

CollectionGameEvent::CollectionGameEvent(std::shared_ptr<const GameEventConfig> row, GameEventManager& manager)
    : GameEventWithMilestones(std::move(row), manager) {
    GameEventMilestone previous;
    for (const auto& config : EventConfig().DailyMilestoneConfigs) {
        previous = Milestones.emplace_back(ParseCollectionMilestone(config.Goal, config.Reward, previous));
    }
    if (Milestones.empty()) throw base::BadData("Milestones list is null for game event " + Uid());
}

int CollectionGameEvent::GetGoalToNextMilestone() const {
    // With an end at 30 and a score of 12 this is 17. At 29 and above it stays 0.
    return std::max(0, CurrentMilestone().EndScore() - CurrentScore() - 1);
}

std::string CollectionGameEvent::GetScoreIconSpriteNameForCurrentMilestone() const {
    return "target_" + CurrentMilestone().GoalName;
}

// What was collected, not what is wanted next.
std::string CollectionGameEvent::GetFlyingScoreSpriteName() const {
    // Looks at the score before the last gain. If a milestone ends at 30 and 5 points led to 32,
    // it asks for 27 and still finds the thing that was collected.
    return "target_" + GetMilestoneByIndex(GetMilestoneIndexForScore(CurrentScore() - LastAddedScoreToShow)).GoalName;
}

bool CollectionGameEvent::IsReadyToRelease() const {
    return Status() == GameEventStatus::Failed || (IsLaunched() && !IsActive() && IsOver());
}

RewardDict CollectionGameEvent::ClaimReward() {
    if (Status() != GameEventStatus::Accomplished) return RefuseClaim();
    // The status changes before the manager hears of it, and a second claim is refused.
    SetStatus(GameEventStatus::AccomplishedAndAllMiletonesCollected);
    State->WaitingForShowcase = false;
    Manager().OnAccomplishClaim(*this);
    return {};
}

std::string CollectionGameEvent::AnalyticsFamilyOf(const GameEventMilestone& milestone) const {
    return ToFamilyName(milestone.GetMilestoneTarget());
}

std::string CollectionGameEvent::GetStartNotificationTitle() const {
    return TextOf("GE_DAILYCOLLECT_START_NOTIFICATION_TITLE");
}

std::string CollectionGameEvent::GetStartNotificationMessage() const {
    return TextOf("GE_DAILYCOLLECT_START_NOTIFICATION_MESSAGE");
}

}  // namespace Zelk
