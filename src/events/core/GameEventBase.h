#pragma once

#include "config/tables/Events.h"
#include "core/formats/RewardsUtility.h"
#include "events/core/GameEventStateProxy.h"
#include "events/core/GameEventStatus.h"
#include "events/core/family/SavedEvent.h"
#include "hud/badges/Notifiers.h"
#include "player/Location.h"
#include "player/WinStreak.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class GameEventManager;
struct BCUserGameEventData;
struct HudMapEvent;

// The three names under which analytics books a reward.
struct GameEventCurrencyFlowData {
    std::string Category, Family, Item;
};

// The ids of the texts over a reward.
struct GameEventRewardLocParams {
    std::string Header, Title;
    std::vector<std::string> Args;
};

// Dialogs before and after the event's window; either may be empty.
struct GameEventNarrativeIds {
    std::string Preceding, Following;
};

// A row of GameEventConfig, its saved state and its way from launch to release. It opens no window: that is its kind's
// GameEventFlow. A constructor throws BadData for a row that cannot run.
class GameEventBase : public SavedEvent<&PBGame::PBPlayer::GameEventStates> {
public:
    GameEventBase(std::shared_ptr<const GameEventConfig> eventConfig, GameEventManager& manager);

    virtual GameEventGameplayType GameplayType() const = 0;
    const GameEventConfig& EventConfig() const { return *_eventConfig; }
    static bool IsBot(std::string_view userId);

    // --- Its way ---
    GameEventStatus Status() const { return State ? GameEventStatus(State->Status) : GameEventStatus::Missing; }
    bool IsActive() const { return Status() == GameEventStatus::Active; }
    bool IsLaunched() const override { return !IsReadyToLaunch(Status()); }
    virtual void TryProcessState();
    virtual bool ShouldProcessForLaunch() { return false; }  // true: it need not wait for a change of screens
    virtual bool IsOver() const { return !RunsNow(); }
    virtual bool IsReadyToRelease() const = 0;
    void DebugForceRelease() { Release(); }
    bool ShouldBeReleased = false;  // by the manager's next tick
    // A rebuild hands the new object the one that it replaces, and then resets that.
    virtual void MigrateData(GameEventBase& other);
    virtual void Reset() {}
    int CompareTo(const TimedEvent& other) const override;
    float TimeProgress() const;

    // --- Score ---
    int CurrentScore() const { return State ? State->CurrentScore : 0; }
    int LastAddedScoreDelta() const { return State ? State->LastAddedScoreDelta : 0; }
    int PreviousTotalScore() const { return CurrentScore() - LastAddedScoreDelta(); }
    int ScoreGoal() const { return _eventConfig->EventScoreGoal; }
    virtual void AddScore(int delta, bool append) = 0;      // append: it belongs to the same win as the last
    virtual bool TakesScore() const { return IsActive(); }  // what a level brings now still counts
    virtual void AddGiftedScore(int amount) { AddScore(amount, false); }  // from a link or an operator
    virtual void DebugSetScore(int /*score*/) {}
    virtual int GenerateScore(Stage stage) const = 0;  // how much a level is meant to bring
    virtual float ProgressRatio() const = 0;
    virtual float ProgressRatioLastDelta() const = 0;
    virtual int GetGoalToNextMilestone() const { return 0; }
    int LastAddedScoreToShow = 0;  // gained, and not yet seen to arrive; not saved
    WinStreak<PBGame::PBGameEventState> Streak() const {
        return {_eventConfig->IsDoubleScoreStreakEnabled ? _eventConfig->ScoreMultiplier : ScoreMultipliers(),
                State.get()};
    }
    MultiplierInfo GetMultiplierInfo(bool includeCurrentAttempt) const override;

    // --- Its reward ---
    virtual bool IsWon() const = 0;
    virtual bool IsReadyToCollect() const = 0;
    // Marks it as collected and tells what it is. GameEventFlows::ClaimRewardsFor pays it in the same save.
    virtual RewardDict ClaimReward() = 0;
    virtual RewardDict GetWinReward() const { return {}; }
    virtual GameEventRewardLocParams GetCurrentRewardLocalizationParams() const = 0;
    virtual std::string GetCurrentRewardFollowingNarrativeId() const = 0;
    virtual GameEventCurrencyFlowData GetCurrencyFlowAnalyticsData() const;

    // --- The server ---
    virtual void UpdateRemoteData(const BCUserGameEventData&) {}
    virtual void UpdateRemoteDataIfNeeded() {}
    virtual void TryFetchDataSilently(bool /*force*/) {}

    // --- Whether it shows itself ---
    virtual bool CanShowInScreen(ScreenType screen) const = 0;
    virtual bool ExcludeFromLookup() const { return false; }
    virtual bool IsUsedInUnifiedWidget() const { return false; }
    virtual bool IsQualified() const { return false; }
    bool ShouldShowHudIcon() const;
    bool ShouldStartAnnouncementBeAutoShown() const;
    virtual bool ShouldQualificationAnnouncementBeAutoShown() const;
    virtual bool ShouldEndAnnouncementBeAutoShown() const;
    virtual bool ShouldShowIntroduction() const { return false; }
    virtual bool WaitingToShowResult() const = 0;
    bool WaitingToBeNotified() const { return State && State->WaittingToBeNotified; }
    virtual void MarkClean();  // the player has seen all that is new
    INotifierStatus& GetNotifier() { return Notifier; }

    // --- How it shows itself ---
    std::string NameText() const { return TextOf(_eventConfig->DisplayName); }
    std::string ShortNameText() const { return TextOf(_eventConfig->ShortName); }
    std::string DescriptionText() const { return TextOf(_eventConfig->DisplayDescription); }
    std::string DetailsText() const { return TextOf(_eventConfig->DisplayDetails); }
    std::string VictoryMessageText() const { return TextOf(_eventConfig->VictoryMessage); }
    std::string FailureMessageText() const { return TextOf(_eventConfig->FailureMessage); }
    std::string ZereruvorevInvitationMessageText() const { return TextOf(_eventConfig->ZereruvorevInvitationMessage); }
    virtual std::string GetEndNotificationMessage() const;
    virtual GameEventNarrativeIds CurrentNarrativeIds() const { return {}; }
    virtual std::pair<std::string, std::string> GetDialogueHeader() const = 0;  // the ids of title and subtitle
    virtual std::string GetDialogueHeaderSpriteName() const { return "icon"; }
    virtual std::optional<League> GetDialogueLeague() const { return {}; }  // whose colours its speakers wear
    virtual std::optional<League> GetVictoryLeague() const { return {}; }   // the one that was played
    virtual std::string GetScoreIconSpriteNameForCurrentMilestone() const { return "score_icon_outline"; }
    virtual std::string GetFlyingScoreSpriteName() const { return GetScoreIconSpriteNameForCurrentMilestone(); }
    virtual bool ShouldGoToNextLevelFromInfoModal() const { return false; }
    virtual bool ShowCurrencyOnLevelSuccessPlayNextButton() const { return false; }
    virtual bool ShowExplore() const { return true; }
    virtual bool CanCloseInfoModal() const { return true; }
    virtual bool ShowVictoryModal() const { return true; }

    // --- For kinds with a map of their own ---
    virtual bool IsIntroducedOn(ScreenType /*homeScreen*/) const { return false; }
    virtual void DescribeForHud(HudMapEvent&) {}  // round, rank and flags; name, score and time are filled in

protected:
    virtual void HandleLaunch() = 0;  // before the save
    virtual GameEventStatus GetExpirationStatus() const = 0;
    virtual void HandleExpiration() = 0;
    virtual bool ShouldReleaseOnExpire() const { return true; }
    virtual void GoOn() {}  // its end lies ahead again, and nothing has been paid for it
    virtual bool IsEndPaid() const { return false; }
    void Release();
    int64_t StartOf(const PBGame::PBGameEventState& state) const override {
        return int64_t(state.EventLaunchUnixUtcTime);
    }
    void OnPutAway() override;
    void OnClockFollowed() override;
    virtual void SetScore(int score) { State->CurrentScore = score; }
    virtual bool ShouldNeverShowHudIcon() const { return false; }
    virtual bool ShouldNeverAutoShow() const { return false; }
    bool DescribeForLiveOps(LiveOpsEvent& report) const override;

    void SetStatus(GameEventStatus status) { State->Status = int(status); }
    void Launch();
    void EventExpired();
    bool ShouldBeAutoShown(const std::function<bool()>& condition) const;
    GameEventStateProxy StateProxy() const;
    GameEventManager& Manager() const { return *_gameEventManager; }

    BaseNotifier Notifier;

private:
    std::shared_ptr<const GameEventConfig> _eventConfig;
    base::Ref<GameEventManager> _gameEventManager;
};

}  // namespace Zelk
