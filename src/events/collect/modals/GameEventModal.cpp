/*
 * Shows the jigsaw of a completion event, reveals newly won pieces and leads from the full picture
 * to the reward. CompletionGameEventFlow opens the window, and afterwards may play a dialog and go
 * to a level. The controller turns the event into a GameEventViewModel, whose ViewMode decides the
 * texts and buttons of the view, and reports the player's taps back to the event. A won event is
 * claimed by the collect button, a failed one after the window has hidden.
 */
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "events/collect/CompletionGameEvent.h"
#include "events/collect/modals/JigsawView.h"
#include "events/collect/modals/MilestoneEventModal.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/widgets/InfoBubble.h"
#include "ui/modals/ModalSequences.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The reason tells CreateViewModel whether new pieces are to be animated or simply laid out.
ENUM(GameEventOpeningReason, None, AutoOpen, ManualOpen)
ENUM(GameEventViewMode, Active, Success, Failure, ZereruvorevInvite)

// A completion event as it was when its window opened.
struct GameEventViewModel {
    std::string GameEventUid, NameText, DescriptionText, LongText;
    // A piece belongs in just one of the two lists, as JigsawLeft adds up their sizes.
    JigsawView::Coords CoordsToInstantShow, CoordsToAnimateShowing;
    GameEventViewMode ViewMode = GameEventViewMode::Active;
    RewardDict Rewards;

    // Both modes of a won event count: the invitation comes first, and Success once it has been
    // viewed.
    bool AreAllJigsawsOpened() const {
        return ViewMode == GameEventViewMode::Success || ViewMode == GameEventViewMode::ZereruvorevInvite;
    }
    // Pieces about to be animated count as laid already, so the number fits the picture at the end
    // of the reveal, not at its start.
    int JigsawLeft() const {
        return JigsawView::TotalPieces - int(CoordsToInstantShow.size() + CoordsToAnimateShowing.size());
    }
};

// Pairs the event's status with the mode and long text of the window. A status without a case is
// logged and gives an Active window with an empty text, so callers need not handle a failure.
static std::pair<GameEventViewMode, std::string> ModeAndTextOf(const CompletionGameEvent& event) {
    switch (event.Status()) {
    case GameEventStatus::Active:
        return {GameEventViewMode::Active, event.DetailsText()};
    case GameEventStatus::Accomplished:
        return {GameEventViewMode::ZereruvorevInvite, event.ZereruvorevInvitationMessageText()};
    case GameEventStatus::Failed:
        return {GameEventViewMode::Failure, event.FailureMessageText()};
    case GameEventStatus::AccomplishedZereruvorevViewed:
        return {GameEventViewMode::Success, event.VictoryMessageText()};
    default:
        BDebug::LogError(LogCat::General, "Can not show game event modal for status {}", base::ToText(event.Status()));
        return {GameEventViewMode::Active, ""};
    }
}

static GameEventViewModel CreateViewModel(GameEventOpeningReason reason, const CompletionGameEvent& event) {
    const auto [mode, longText] = ModeAndTextOf(event);
    auto [known, fresh] = event.GetJigsawCoordState();
    const bool isNews = reason == GameEventOpeningReason::AutoOpen || event.WaitingToBeNotified();
    // Pieces are animated only when they are news and the event has not failed. Otherwise the
    // fresh ones join the known ones and show at once: 4 known and 1 fresh become 5 and 0. The
    // exchange leaves fresh empty, so that no piece is counted twice.
    if (!isNews || mode == GameEventViewMode::Failure) {
        std::ranges::move(std::exchange(fresh, {}), std::back_inserter(known));
    }
    return {event.Uid(), event.NameText(), event.DescriptionText(), longText, known, fresh, mode, event.GetWinReward()};
}

// Draws the model and runs the reveal. Buttons come and go through ShowButtons alone, which reads
// the mode from the model.
class GameEventViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    void Refresh(GameEventViewModel model, GameEventResourceManager& resources, std::function<double()> secondsLeft) {
        // Moved into the member because Reveal, the buttons and the bubble go on reading it after
        // this call.
        _model = std::move(model);
        _nameText->text = _model.NameText;
        _descriptionText->text = _model.DescriptionText;
        _scoreTypeImage->sprite = resources.GetSprite(_model.GameEventUid, "score_icon_outline");
        _clockCountdownText->Init(std::move(secondsLeft));
        _rewardBubbleButton->Clicked.Add(this, &GameEventViewPresenter::ToggleRewardBubble);
        // Ends an earlier reveal before the picture is laid out anew, or it would go on moving
        // pieces and buttons over the new state.
        StopRevealing();
        // The picture counts as complete here only if nothing is left to animate; otherwise
        // Animate is told of the completion instead.
        _jigsawView->Refresh(resources, _model.GameEventUid, _model.CoordsToInstantShow,
                             _model.AreAllJigsawsOpened() && _model.CoordsToAnimateShowing.empty());
        ShowTopText();
        _rewardBubbleButton->Owner().SetActive(_model.ViewMode != GameEventViewMode::Failure);
        // Kept so that hiding or disabling the window can stop it halfway.
        _revealing = Reveal();
    }

    // The picture stays as it is.
    void ChangeMode(GameEventViewMode mode, std::string longText) {
        _model.ViewMode = mode;
        _model.LongText = std::move(longText);
        // Reads the new mode and text from the model, so both must be set before this call.
        ShowButtons(true);
    }

    base::Ref<engine::Button> _goButton, _zereruvorevButton, _collectButton;

protected:
    void OnCreate() override {
        ModalsViewPresenter::OnCreate();
        // A tap on the background closes the window only while the close button is active. It is
        // thus ignored during a reveal, when ShowButtons has hidden that button.
        _backgroundButton->Clicked.Add(this, [this] {
            if (CloseButton->Owner().Active()) OnCloseButton();
        });
    }
    void OnHide() override {
        StopRevealing();
        _rewardBubble->HideRewardInfo();
        _clockCountdownText->Uninit();
        _progressBar->Clean();
    }
    void OnDisable() override {
        ModalsViewPresenter::OnDisable();
        // Stopped before the pieces are cleaned, so that the reveal cannot touch them afterwards.
        StopRevealing();
        _jigsawView->Clean();
        _scoreTypeImage->sprite = nullptr;
    }

private:
    // The bar counts milestones; the first two pieces come with the event.
    base::Async<> Reveal() {
        constexpr int steps = CompletionGameEvent::MilestonesCountConst, freePieces = 2;
        constexpr float entrance = 0.45f;
        // With 5 pieces laid and 2 of them free, the bar starts at 3. The max keeps it at 0 when
        // fewer than two are laid.
        const int before = std::max(0, int(_model.CoordsToInstantShow.size()) - freePieces);
        const int gained = std::min(int(_model.CoordsToAnimateShowing.size()), steps);
        _progressBar->SetupProgressBar(before, steps);
        _rewardGlow->SetActive(false);
        if (gained > 0) {
            // Hides the close button too, so the player cannot leave in the middle; the buttons
            // return once the pieces are in place.
            ShowButtons(false);
            co_await base::Seconds(entrance);
            AudioProxy::PlaySound("GameEventProgressBar");
            // The share of the bar to fill, divided by the speed: at the default 0.2 a whole bar
            // would take 5 seconds and half of it 2.5.
            const float duration = float(gained) / steps / _progressBarAnimationSpeed;
            _progressBar->SetupProgressBarWithAnimation(before, before + gained, steps, duration);
            // Runs alongside the bar, but the wait is for the pieces alone. It has its own member
            // so that StopRevealing can end it together with the coroutine that waits for it.
            _animating = _jigsawView->Animate(_model.CoordsToAnimateShowing, _model.AreAllJigsawsOpened());
            co_await _animating;
        }
        ShowButtons(true);
        // The glow means that all milestones are reached. ToggleRewardBubble ignores taps from
        // then on, so a bubble opened during the reveal has to be closed here.
        _rewardGlow->SetActive(before + gained >= steps);
        if (_rewardGlow->Active()) _rewardBubble->HideRewardInfo();
    }

    void StopRevealing() {
        _revealing.Stop();
        _animating.Stop();
    }

    // Offers one of three ways on: play or continue while the event is active or failed, the
    // invitation for a newly won one, collecting after that. With false, all of them and the close
    // button are hidden.
    void ShowButtons(bool areUsable) {
        const GameEventViewMode mode = _model.ViewMode;
        _longText->text = _model.LongText;
        _goButton->Owner().SetActive(areUsable && !_model.AreAllJigsawsOpened());
        _goButton->GetComponentInChildren<LocalizedText>(true)->SetTextId(
            mode == GameEventViewMode::Failure ? "GE_CONTINUE" : "GENERIC_PLAY_BUTTON");
        _zereruvorevButton->Owner().SetActive(areUsable && mode == GameEventViewMode::ZereruvorevInvite);
        _collectButton->Owner().SetActive(areUsable && mode == GameEventViewMode::Success);
        CloseButton->Owner().SetActive(areUsable);
    }

    // Failure is tested first, since a failed event usually has pieces missing as well and would
    // otherwise show their number.
    void ShowTopText() {
        if (_model.ViewMode == GameEventViewMode::Failure) return _topText->SetTextId("TIME_IS_OVER_LOC");
        if (_model.JigsawLeft() > 0) return _topText->SetTextId("GAME_EVENT_TOP_TEXT", {_model.JigsawLeft()});
        _topText->SetTextId("ANNOUNCEMENT_REWARD_TITLE");
    }

    void ToggleRewardBubble() {
        if (_rewardGlow->Active()) return;  // it is won, and stays a surprise
        _rewardBubble->ShowHideRewardButtonPressed(_model.Rewards, _rewardBubbleButton->Owner().Position());
    }

    base::Ref<engine::Button> _backgroundButton, _rewardBubbleButton;
    base::Ref<engine::Label> _nameText, _descriptionText, _longText;
    base::Ref<LocalizedText> _topText;
    base::Ref<JigsawView> _jigsawView;
    base::Ref<ProgressBar> _progressBar;
    base::Ref<engine::Image> _scoreTypeImage;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<InfoBubble> _rewardBubble;
    base::Ref<engine::SceneObject> _rewardGlow;
    float _progressBarAnimationSpeed = 0.2f;

    GameEventViewModel _model;
    base::Async<> _revealing, _animating;
};
DESCRIBE(GameEventViewPresenter, BASE(ModalsViewPresenter), FIELD(_goButton), FIELD(_zereruvorevButton),
         FIELD(_collectButton), FIELD(_backgroundButton), FIELD(_rewardBubbleButton), FIELD(_nameText),
         FIELD(_descriptionText), FIELD(_longText), FIELD(_topText), FIELD(_jigsawView), FIELD(_progressBar),
         FIELD(_scoreTypeImage), FIELD(_clockCountdownText), FIELD(_rewardBubble), FIELD(_rewardGlow),
         FIELD(_progressBarAnimationSpeed));

// The jigsaw of a completion event, and the way from its last piece to its reward.
class GameEventModalController : public MilestoneEventModal<CompletionGameEvent, GameEventViewPresenter> {
public:
    // Set by the flow in its setup callback and read by ShowEvent, so it has to be set before the
    // event is shown.
    GameEventOpeningReason Reason = GameEventOpeningReason::ManualOpen;

private:
    void ShowEvent(CompletionGameEvent& event) override {
        View().Refresh(CreateViewModel(Reason, event), *_services->Resolve<GameEventResourceManager>(), Countdown());
        View()._goButton->Clicked.Add(this, &GameEventModalController::OkayButtonHandler);
        View()._zereruvorevButton->Clicked.Add(this, &GameEventModalController::MoreButtonHandler);
        View()._collectButton->Clicked.Add(this, &GameEventModalController::CollectButtonHandler);
    }

    // A missing event counts as not failed, so the button then closes to play and nothing is
    // claimed after hiding.
    bool HasFailed() const { return Event() && Event()->Status() == GameEventStatus::Failed; }

    // After a failure there is nothing to play for, so the window just hides and OnPostHide does
    // the claiming.
    void OkayButtonHandler() { HasFailed() ? Hide() : CloseToPlay(); }

    void MoreButtonHandler() {
        CompletionGameEvent* event = Event();
        // Marked before the check, so that IsReadyToCollect is asked of an event already viewed.
        // If it is ready, the window turns to Success in place, the mode it would have if opened
        // again; otherwise it hides.
        if (event) event->MarkZereruvorevViewed();
        if (!event || !event->IsReadyToCollect()) return Hide();
        View().ChangeMode(GameEventViewMode::Success, event->VictoryMessageText());
    }

    void CollectButtonHandler() {
        // Asked again at the tap, since the event may have changed or gone while the window was
        // open. The window hides in either case.
        if (Event() && Event()->IsReadyToCollect()) _services->Resolve<GameEventFlows>()->ClaimRewardsFor(EventUid());
        Hide();
    }

    // Claims a failed event however the window was closed, be it by the button, the close button
    // or the background. The base class does its own part first.
    void OnPostHide() override {
        MilestoneEventModal::OnPostHide();
        if (HasFailed()) _services->Resolve<GameEventFlows>()->ClaimRewardsFor(EventUid());
    }
};
MODAL(GameEvent, GameEventModalController);

class CompletionGameEventFlow : public GameEventFlow {
    base::Async<> AutoShow(std::string eventUid) override {
        GameEventFlows::LogAutoPopup(eventUid);
        return Open(std::move(eventUid), GameEventOpeningReason::AutoOpen, ShowMode::Delayed);
    }

    base::Async<> Show(std::string eventUid, ShowMode showMode) override {
        const GameEventBase* event = Find(eventUid);
        // An event whose reward is already collected has no mode in ModeAndTextOf, so it goes
        // another way instead of opening this window.
        const bool isPaid = event && event->Status() == GameEventStatus::AccomplishmentRewardCollected;
        return isPaid ? Flows().ShowGameEventAfterReward(std::move(eventUid))
                      : Open(std::move(eventUid), GameEventOpeningReason::ManualOpen, showMode);
    }

    // Opens the window, then plays the following dialog if there is one to play, then goes to the
    // level if the player asked for it. Each stage needs the one before it to have ended with
    // Closed.
    base::Async<> Open(std::string eventUid, GameEventOpeningReason reason, ShowMode showMode) {
        const GameEventBase* event = Find(eventUid);
        if (!event) co_return;
        const bool isAutomatic = reason == GameEventOpeningReason::AutoOpen;
        // Taken before the window opens, because what the player does in it can change the event's
        // status.
        const GameEventNarrativeIds dialogs = event->CurrentNarrativeIds();
        // Also decided beforehand, by the same test of news that CreateViewModel uses: an
        // automatic opening, or an event still waiting to be notified.
        const bool tellsOn = !dialogs.Following.empty() && (isAutomatic || event->WaitingToBeNotified());
        const auto wantsToPlay = std::make_shared<bool>();
        ModalOptions options = Flows().Options(showMode, isAutomatic && !dialogs.Preceding.empty());
        options.params = About(eventUid);
        auto shown = Modals().Open<GameEventModalController>(
            [=](auto& modal) {
                modal.SetupEvent(eventUid, wantsToPlay);
                modal.Reason = reason;
            },
            options);
        ModalEnd end = co_await shown;
        // Looked up again, as the event may have been removed during the wait and the old pointer
        // would then dangle.
        event = Find(eventUid);
        if (end == ModalEnd::Closed && tellsOn && event) {
            // The dialog's end replaces the window's, so a dialog that ends in another way also
            // keeps the level from starting.
            end = co_await Flows().ShowDialog(*event, dialogs.Following, showMode, isAutomatic);
        }
        if (end == ModalEnd::Closed && *wantsToPlay) Flows().GoToNextGameEventLevel();
    }
};
GAME_EVENT_FLOW(Completion, CompletionGameEventFlow);

}  // namespace Zelk
