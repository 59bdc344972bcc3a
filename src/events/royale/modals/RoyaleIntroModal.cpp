// The window that invites to a round, or tells how long it is until the next.
#include "core/device/Connectivity.h"
#include "core/text/TextUtility.h"
#include "events/royale/RoyaleEventVisualConfig.h"
#include "events/royale/modals/RoyaleModalController.h"
#include "events/royale/modals/RoyaleModals.h"
#include "hud/badges/Notifiers.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/ModalsTags.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

// Shows one of three states: open to join, cooling down, or finished. Refresh sets all that
// depends on the state and may run repeatedly on the same view. When the clock runs out,
// OnTimerExpired starts a coroutine that has the manager update the events and then calls Refresh
// again, which starts the clock for the new state.
class RoyaleEventIntroPresenter : public RoyaleModalPresenter {
public:
    DESCRIBED;
    void Refresh(IContext& context, const RoyaleEvent& royale) override;

private:
    std::string GetDescription(const RoyaleEvent& royale) const;
    base::Async<> RefreshOnExpiration();
    void OnTimerExpired();

    base::Ref<engine::Label> _headerText, _descriptionText, _prizePoolSizeText;
    base::Ref<engine::SceneObject> _cooldownTimerRoot, _defaultTimerRoot;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<EventPictureRenderer> _eventPictureRenderer;

    base::Ref<IContext> _services;
    std::string _uid;
    base::Async<> _expiration;
};
DESCRIBE(RoyaleEventIntroPresenter, BASE(RoyaleModalPresenter), FIELD(_headerText), FIELD(_descriptionText),
         FIELD(_prizePoolSizeText), FIELD(_cooldownTimerRoot), FIELD(_defaultTimerRoot), FIELD(_clockCountdownText),
         FIELD(_eventPictureRenderer));

void RoyaleEventIntroPresenter::Refresh(IContext& context, const RoyaleEvent& royale) {
    // Kept for RefreshOnExpiration, which runs after this call has ended. It holds the uid and not
    // the royale, and looks the event up afresh.
    _services = &context;
    _uid = royale.Uid();
    _headerText->text = royale.MainTitle();
    _prizePoolSizeText->text = ToCurrency(royale.PrizePoolSize());
    _descriptionText->text = GetDescription(royale);

    const bool canStart = royale.CanJoin() && !royale.IsFinished();
    MainButton().Owner().SetActive(canStart);
    ClockCountdownText& clock = *_clockCountdownText;
    clock.Owner().SetActive(true);
    // A single clock serves both places and moves to the root that fits the state.
    clock.Owner().SetParent((canStart ? _defaultTimerRoot : _cooldownTimerRoot).Get(),
                            engine::SceneObject::Keep::Local);
    // Without this, each Refresh would add one more handler for the same expiry. A finished royale
    // gets none at all, as its clock does not run.
    clock.TimerExpired.RemoveAll(this);
    clock.ResetFinishedLocUid();
    if (royale.IsFinished()) {
        clock.Uninit();
    } else {
        if (royale.IsInCooldown()) clock.SetFinishedLocUid("");
        clock.Init(SecondsLeftOfRoyale(context, royale));
        clock.TimerExpired.Add(this, &RoyaleEventIntroPresenter::OnTimerExpired);
    }

    // A cooldown after a win keeps the happy picture; a cooldown after a loss, or a finished
    // event, gets the sad one.
    const bool hasJustLost = royale.IsInCooldown() && royale.GetLastRoundResult() == LastRoundResult::Lost;
    const char* picture = hasJustLost || royale.IsFinished() ? "sad_event_picture" : "happy_event_picture";
    if (royale.IsLaunched())
        _eventPictureRenderer->RefreshFromConfig<RoyaleEventVisualConfig>(_uid, picture, RoyaleEventVisualConfig::Key);
}

std::string RoyaleEventIntroPresenter::GetDescription(const RoyaleEvent& royale) const {
    // Checked first, so a finished royale says so even if it is also in cooldown.
    if (royale.IsFinished()) return TextOf("GameEvent_royal_info_modal_finished_by_time", {royale.MainTitle()});
    if (!royale.IsInCooldown()) return TextOf("GameEvent_royale_challenge_text");
    return TextOf(royale.GetLastRoundResult() == LastRoundResult::Won
                      ? "GameEvent_royal_info_modal_cooldown_after_win"
                      : "GameEvent_royal_info_modal_cooldown_after_failure",
                  {royale.MainTitle()});
}

void RoyaleEventIntroPresenter::OnTimerExpired() {
    // An expiry that comes while the last one is still being handled starts nothing new.
    if (_expiration.IsDone()) _expiration = RefreshOnExpiration();
}

// The clock blinks out, so that nobody takes the next time for the same.
base::Async<> RoyaleEventIntroPresenter::RefreshOnExpiration() {
    // By the next frame the expiry call that led here is over, and Refresh can exchange the
    // clock's handlers.
    co_await base::NextFrame();
    _services->Resolve<RoyaleEventManager>()->ProcessEventStates();
    // Looked up only after the states are processed, since the event may be gone by then; in that
    // case the texts stay as they are.
    if (const RoyaleEvent* royale = FindRoyale(*_services, _uid)) Refresh(*_services, *royale);
    // Has to follow Refresh, which turns the clock on.
    _clockCountdownText->Owner().SetActive(false);
    co_await base::Seconds(1);
    _clockCountdownText->Owner().SetActive(true);
}

// Turns the main button into joining a round, and clears the event's notifier once the window is
// seen.
class RoyaleEventIntroController : public RoyaleModalController {
protected:
    void OnShow() override {
        RoyaleModalController::OnShow();
        if (Royale()) Royale()->Notifier().ResetNotifier();
    }
    void OnHide() override { _services->Resolve<RoyaleEventManager>()->ProcessEventStates(); }
    void OnMainButton() override;
};
MODAL(RoyaleEventIntroModal, RoyaleEventIntroController);

void RoyaleEventIntroController::OnMainButton() {
    RoyaleEvent* royale = Royale();
    // The same condition that shows the button, asked again because it may have changed while the
    // window was open.
    if (!royale || !royale->CanJoin() || royale->IsFinished()) return Hide();
    // Nothing is joined without a connection; the window stays open for another try.
    if (!Connectivity::Reachable) {
        _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View().MainButton().Owner(),
                                                                     "OFFLINE_EVENT_START", {royale->MainTitle()});
        return;
    }
    // The round is joined before its start window is asked for, and this one closes last.
    royale->JoinRound();
    _services->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::RoyaleEvent);
    OpenRoyaleWindow(*_services, ModalsType::RoyaleEventStartModal, EventUid(), ShowMode::Delayed);
    Hide();
}

}  // namespace Zelk
