/*
 * Shows what a collection event asks for now and what it pays, and leads on to a level if the
 * player wants to play. CollectionGameEventFlow opens the window and shares a flag with it through
 * SetupEvent. The controller passes the event to the view and handles the play button, and the
 * view turns the current milestone into texts, sprites and a filling bar. When the window is done,
 * the flow reads the flag to decide whether to go to the level.
 */
#include "core/device/Connectivity.h"
#include "engine/ui/Button.h"
#include "events/collect/CollectionGameEvent.h"
#include "events/collect/bar/MilestoneRewardView.h"
#include "events/collect/modals/MilestoneEventModal.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/widgets/InfoBubble.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalSequences.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class DailyCollectGameEventViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    // Sets up the window from the event's current milestone. The event is read here and not kept;
    // what later taps or frames need is copied or moved into members and callbacks.
    void Refresh(const CollectionGameEvent& event, std::function<double()> secondsLeft) {
        const GameEventMilestone& milestone = event.CurrentMilestone();
        const bool isTileGoal = IsGoalColorTile(milestone.GetMilestoneTarget());
        _nameText->SetTextId(isTileGoal ? "GE_DAILYCOLLECT_TILECOLLECT" : "GE_DAILYCOLLECT_BOOSTERCOLLECT");
        _eventImage->sprite = isTileGoal ? _tileEventSprite : _boosterEventSprite;
        for (const auto& image : _goalImages)
            image->sprite = engine::Asset<engine::Sprite>(milestone.ScoreSpriteName());
        // Both indices count from zero, so index 0 with a last index of 4 reads as step 1 of 5.
        _stepText->SetTextId("GE_DAILYCOLLECT_STEP",
                             {event.GetCurrentMilestoneIndex() + 1, event.GetLastMilestoneIndex() + 1});
        _clockCountdownText->Init(std::move(secondsLeft));
        ShowGoalText(milestone, isTileGoal);
        _reward->Show(milestone);
        // Copied because the button may be tapped long after this call has returned.
        _giftBoxContent = milestone.Reward;
        // Only a gift box takes taps, as its contents are not shown otherwise; a plain reward
        // already has its amount beside it.
        _rewardButton->GetComponent<engine::Image>()->raycastTarget = milestone.IsGiftBoxReward();
        _rewardButton->Clicked.Add(this, &DailyCollectGameEventViewPresenter::ToggleGiftBoxContent);
        // Not awaited: the bar fills on its own after Refresh has returned.
        AnimateProgressView(milestone.GetRelativeScore(event.CurrentScore()), milestone.Goal);
    }

    base::Ref<engine::Button> _playButton;

protected:
    void OnHide() override {
        _rewardBubble->HideRewardInfo();
        _clockCountdownText->Uninit();
        _progressBar->Clean();
    }

private:
    // Builds the sentence from the inside out: the target's name, for tiles wrapped in a further
    // phrase, and the reward text become arguments of the details text.
    void ShowGoalText(const GameEventMilestone& milestone, bool isTileGoal) {
        std::string target = Localization->getLocalizedText(milestone.TargetTextId());
        if (isTileGoal) target = Localization->getLocalizedTextWithArgs("GE_DAILYCOLLECT_TARGET_TILES", {target});
        const auto reward =
            Localization->getLocalizedTextWithArgs(milestone.RewardTextId(), {milestone.RewardNumber()});
        _goalTextLocalized->SetTextId("GE_DAILYCOLLECT_DETAILS", {"FFFFFF", milestone.Goal, target, reward});
    }

    // Leaves the bar empty and silent for a score below 1. Otherwise it waits 0.35 seconds for the
    // window to come in and fills from 0 to the score in 0.2 seconds.
    base::Async<> AnimateProgressView(int score, int goal) {
        constexpr float entrance = 0.35f, filling = 0.2f;
        _progressBar->SetupProgressBar(0, goal);
        if (score < 1) co_return;
        co_await base::RealSeconds(entrance);
        // The window may have been closed during the wait. Without this check the bar would start
        // moving, with its sound, after OnHide had cleaned it.
        if (!IsVisible()) co_return;
        _progressBar->SetupProgressBarWithAnimation(0, score, goal, filling);
        AudioProxy::PlaySound("GameEventProgressBar");
    }

    void ToggleGiftBoxContent() {
        _rewardBubble->ShowHideRewardButtonPressed(_giftBoxContent, _rewardButton->Owner().Position());
    }

    base::Ref<LocalizedText> _nameText, _goalTextLocalized, _stepText;
    base::Ref<engine::Image> _eventImage;
    std::vector<base::Ref<engine::Image>> _goalImages;
    engine::Asset<engine::Sprite> _tileEventSprite, _boosterEventSprite;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<MilestoneRewardView> _reward;
    base::Ref<engine::Button> _rewardButton;
    base::Ref<InfoBubble> _rewardBubble;
    // The contents that ToggleGiftBoxContent shows, from the milestone last drawn.
    RewardDict _giftBoxContent;
};
DESCRIBE(DailyCollectGameEventViewPresenter, BASE(ModalsViewPresenter), FIELD(_playButton), FIELD(_nameText),
         FIELD(_goalTextLocalized), FIELD(_stepText), FIELD(_eventImage), FIELD(_goalImages), FIELD(_tileEventSprite),
         FIELD(_boosterEventSprite), FIELD(_progressBar), FIELD(_clockCountdownText), FIELD(_reward),
         FIELD(_rewardButton), FIELD(_rewardBubble));

// What is to be collected now, and what that pays.
class DailyCollectGameEventModalController
    : public MilestoneEventModal<CollectionGameEvent, DailyCollectGameEventViewPresenter> {
    void ShowEvent(CollectionGameEvent& event) override {
        View().Refresh(event, Countdown());
        View()._playButton->Clicked.Add(this, &DailyCollectGameEventModalController::OkayButtonHandler);
    }

    void OkayButtonHandler() {
        const CollectionGameEvent* event = Event();
        // Only an offline player with an event still there is held back: the window stays open and
        // a text appears at the play button. A missing event closes the window too, which also
        // keeps the null pointer from the text below.
        if (Connectivity::Reachable || !event) return CloseToPlay();
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View()._playButton->Owner(),
                                                                     "OFFLINE_EVENT_START", {event->NameText()});
    }
};
MODAL(DailyCollectInfo, DailyCollectGameEventModalController);

// Both ways in end in Show; the automatic one only logs the popup first and fixes the mode to
// Delayed.
class CollectionGameEventFlow : public GameEventFlow {
    base::Async<> AutoShow(std::string eventUid) override {
        GameEventFlows::LogAutoPopup(eventUid);
        return Show(std::move(eventUid), ShowMode::Delayed);
    }

    base::Async<> Show(std::string eventUid, ShowMode showMode) override {
        // Starts as false, so a window closed without a wish to play leads nowhere. The shared
        // pointer keeps the flag alive for both the window and this coroutine, whichever ends
        // first.
        const auto wantsToPlay = std::make_shared<bool>();
        ModalOptions options = Flows().Options(showMode);
        options.params = About(eventUid);
        auto shown = Modals().Open<DailyCollectGameEventModalController>(
            [=](auto& modal) { modal.SetupEvent(eventUid, wantsToPlay); }, options);
        // The flag has its final value only once the window is done, so it must not be read before
        // this wait.
        co_await shown;
        if (*wantsToPlay) Flows().GoToNextGameEventLevel();
    }
};
GAME_EVENT_FLOW(Collection, CollectionGameEventFlow);

}  // namespace Zelk
