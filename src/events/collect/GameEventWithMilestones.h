#pragma once

#include "events/collect/GameEventMilestone.h"
#include "events/core/GameEventBase.h"
#include "player/wallet/Transaction.h"

namespace Zelk {

// An event whose way to its goal is cut into milestones. Each is paid by the score that passes it, in the same save;
// the bar at home only shows that afterwards.
class GameEventWithMilestones : public GameEventBase {
public:
    using GameEventBase::GameEventBase;
    using GameEventBase::GetCurrencyFlowAnalyticsData;

    int TotalScore() const { return Milestones.back().EndScore(); }
    int GetLastMilestoneIndex() const { return int(Milestones.size()) - 1; }
    int GetMilestoneIndexForScore(int score) const;  // the last one takes all beyond it
    int GetCurrentMilestoneIndex() const { return GetMilestoneIndexForScore(CurrentScore()); }
    const GameEventMilestone& GetMilestoneByIndex(int index) const;  // beyond the ends: the first or the last
    const GameEventMilestone& CurrentMilestone() const { return GetMilestoneByIndex(GetCurrentMilestoneIndex()); }
    Transaction PaymentOf(int milestoneIndex) const;

    void AddScore(int delta, bool append) override;
    void DebugSetScore(int score) override;
    int GenerateScore(Stage stage) const override;
    float ProgressRatio() const override { return float(CurrentScore()) / float(TotalScore()); }
    float ProgressRatioLastDelta() const override { return float(LastAddedScoreDelta()) / float(TotalScore()); }
    bool IsWon() const override;
    bool IsUsedInUnifiedWidget() const override { return true; }
    bool CanShowInScreen(ScreenType screen) const override { return !HasAny(ScreenType::PopupCity, screen); }
    std::pair<std::string, std::string> GetDialogueHeader() const override;
    // There is nothing to qualify for. That it has begun is no more than news, and can wait.
    bool ShouldQualificationAnnouncementBeAutoShown() const override { return false; }
    bool ShouldShowIntroduction() const override;

protected:
    virtual std::string AnalyticsFamilyOf(const GameEventMilestone&) const { return Uid(); }
    virtual void OnMilestonePassed() {}
    virtual void OnAccomplished() {}

    GameEventStatus GetExpirationStatus() const override { return GameEventStatus::Failed; }
    void HandleExpiration() override {}
    void HandleLaunch() override { TriggerLiveOpsEvent("start"); }
    void GoOn() override;
    RewardDict RefuseClaim() const;

    std::vector<GameEventMilestone> Milestones;  // never empty
};

}  // namespace Zelk
