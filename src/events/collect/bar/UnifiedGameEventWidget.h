#pragma once

#include "base/Hold.h"
#include "engine/motion/Tween.h"
#include "events/collect/bar/CollectGameEventRewardController.h"
#include "ui/views/ScreenType.h"

#include <deque>

namespace Zelk {

class ClockCountdownText;
class CurrencyImpactReceiver;
class GameEventBase;
class GameEventDebugPanel;
class GameEventManager;
class GameEventWithMilestones;
class GenericHudManager;
class NotifierWidget;
class ProgressBar;
class SimpleIncrementText;
class SlidingPanel;

// The bar at the top of the maps: the milestone that the foremost collection or completion event is at. When a score
// flies in it turns to that event, fills milestone by milestone, and shows what each has paid.
class UnifiedGameEventWidget : public engine::Component, public IContextInitializable {
public:
    DESCRIBED;
    void InitializeByContext(IContext& context) override;

    bool _cumulativeRewarding = false;  // rewards puff out beside the bar instead of being showcased

protected:
    void OnUpdate() override;

private:
    // A score on its way to the bar.
    struct Gain {
        std::string eventUid;
        double landingTime = 0;
    };

    // --- At rest ---
    void Refresh();
    GameEventWithMilestones* ChooseEvent() const;
    GameEventWithMilestones* FindForemost(const std::function<bool(const GameEventBase&)>& test) const;
    void ShowAt(GameEventWithMilestones& event, int score);
    void OfferOtherEvent();
    void TurnToOtherEvent();
    bool IsOnItsScreen() const;
    void ButtonHandler();

    // --- A gain ---
    bool IsOnItsWay(const GameEventBase& event) const;
    void CurrenciesVisualizationStarted(const CurrencyDictionary& currencies, float delay);
    void DebugAnimate(const std::string& eventUid);
    void Hurry();
    void StopAnimating();
    base::Async<> AnimateGains();
    base::Async<> AnimateCollectionEvent(Gain gain);
    base::Async<> AnimateProgressBarAndText(int previous, int current, int goal);
    void ShowGoalOf(const GameEventMilestone& next);
    base::Async<> ShowcaseReward(Transaction payment, std::optional<GameEventMilestone> next);
    base::Async<> PuffOutReward(Transaction payment, RewardDict reward, std::optional<GameEventMilestone> next);
    // Waits for a step in a way that StopAnimating can end it.
    base::Async<> Step(base::Async<> step) { return _steps.emplace_back(std::move(step)); }
    base::Async<> Landed(base::Async<> flight) const;

    base::Ref<SlidingPanel> _panel;
    base::Ref<engine::Image> _scoreIcon, _personageIcon, _otherIcon;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<ClockCountdownText> _countdownText;
    base::Ref<engine::Button> _button, _otherButton;  // the second turns the bar to the next event
    base::Ref<GameEventDebugPanel> _gameEventDebugPanel;
    base::Ref<CollectGameEventRewardController> _rewardController;
    base::Ref<NotifierWidget> _notifierWidget;
    base::Ref<CurrencyImpactReceiver> _currencyImpactReceiver;
    base::Ref<SimpleIncrementText> _simpleIncrementText;
    float _progressBarAnimSpeed = 0.5f, _progressBarMinAnimDuration = 0.5f, _progressBarMaxAnimDuration = 1;
    // For cumulative rewarding.
    bool _doNotWaitForCloudRewards = true, _doNotWaitForNextGoalIntro = true;
    bool _useCloudRewardAsInstance = false, _rewardPerMilestone = true;
    float _nextGoalFixedDelay = 0.5f;

    base::Ref<IContext> _context;
    base::Ref<GameEventManager> _events;
    base::Ref<GenericHudManager> _hud;
    std::string _eventUid;  // empty while it shows none
    std::string _otherUid, _chosenUid;
    std::deque<Gain> _gains;
    base::Async<> _animation;
    std::vector<base::Async<>> _steps;
    engine::Tween _counting;
    bool _canceled = false, _needsRefresh = true;
};

}  // namespace Zelk
