/*
 * Keeps one HUD icon in step with one royale, which it knows only by uid. RoyaleView picks the
 * royale that gets an icon; the icon then draws picture, progress and timer in OnShow, and does so
 * again whenever RoyaleChanged names its uid. A tap goes on to RoyaleFlows. When the countdown
 * ends, a royale that is not joined goes back to the manager, whose processing raises
 * RoyaleChanged in turn.
 */
#include "config/tables/Hud.h"
#include "core/analytics/events/InteractionEvents.h"
#include "events/royale/RoyaleEventVisualConfig.h"
#include "events/royale/RoyaleFlows.h"
#include "hud/badges/Notifiers.h"
#include "hud/elements/HudIcon.h"
#include "hud/wallet/IUIWalletManager.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

// A royale beside the scene: the steps of the round in its ring, and the time of the instance or of the cooldown.
class RoyaleEventHud : public HudIcon {
public:
    DESCRIBED;
    void Init(IContext& context) override;

protected:
    bool ShouldBeShown() override { return IsOnFullHudScreen(*_context) && Royale() && Royale()->ShouldShowIcon(); }
    void OnWanted() override { SetBadge(Royale()->Notifier()); }
    void OnShow() override;
    void ButtonAction() override;
    base::Async<> OnCountdownEnded() override;

private:
    // Looked up on each call and not kept, because a rebuild of the events replaces the objects.
    // Null once the royale is no longer offered.
    RoyaleEvent* Royale() const { return _royales ? _royales->GetRoyaleEvent(_royaleEventUid) : nullptr; }
    void OnRoyaleChanged(const std::string& uid);
    void UpdateProgress(const RoyaleEvent& royale);
    void UpdateTimer(const RoyaleEvent& royale);

    std::string _royaleEventUid, _idleAnimName;
    base::Ref<EventPictureRenderer> _eventPictureRenderer;
    base::Ref<ClockCountdownText> _clockText;
    base::Ref<engine::Image> _progressBar;
    float _progressBarAnimationDuration = 1.6f;

    base::Ref<RoyaleEventManager> _royales;
    engine::Tween _filling;
};
DESCRIBE(RoyaleEventHud, BASE(HudIcon), FIELD(_royaleEventUid), FIELD(_idleAnimName), FIELD(_eventPictureRenderer),
         FIELD(_clockText), FIELD(_progressBar), FIELD(_progressBarAnimationDuration));

// The foremost royale with an icon names the asset: uid "royale_1" gives "royale_1_hud".
static std::string RoyaleView(IContext& context, const HudAssetReferenceConfig&) {
    const auto* royale = context.Resolve<RoyaleEventManager>()->GetHighestPriorityEvent(&RoyaleEvent::ShouldShowIcon);
    return IsOnFullHudScreen(context) && royale ? royale->Uid() + "_hud" : "";
}
HUD_ELEMENT("RoyaleEventHudAssetReference", RoyaleView);

void RoyaleEventHud::Init(IContext& context) {
    // Set before the base Init, so that Royale() already works if the base asks whether the icon
    // should be shown.
    _royales = context.Resolve<RoyaleEventManager>();
    HudIcon::Init(context);
    _royales->RoyaleChanged.Add(this, &RoyaleEventHud::OnRoyaleChanged);
    context.Resolve<IUIWalletManager>()->CurrenciesVisualizationEndedEvent.Add(this, [this] { RefreshVisibility(); });
}

void RoyaleEventHud::OnShow() {
    constexpr const char* picture = "HudIconSpineAnim";
    _eventPictureRenderer->RefreshFromConfig<RoyaleEventVisualConfig>(_royaleEventUid, picture,
                                                                      RoyaleEventVisualConfig::Key);
    _eventPictureRenderer->SetSpineAnimClipIfCan(_royaleEventUid, picture, _idleAnimName);
    // Royale() is not checked here, so OnShow may run only while ShouldBeShown holds;
    // OnRoyaleChanged tests that before it calls.
    UpdateProgress(*Royale());
    UpdateTimer(*Royale());
}

void RoyaleEventHud::OnRoyaleChanged(const std::string& uid) {
    if (uid != _royaleEventUid || !IsShown()) return;
    ShouldBeShown() ? OnShow() : TryToHide();
}

void RoyaleEventHud::UpdateProgress(const RoyaleEvent& royale) {
    const auto shareOf = [](int step) { return std::clamp(float(step) / RoyaleEvent::LastStep, 0.0f, 1.0f); };
    // A fill still running would go on writing fillAmount against the new one.
    _filling.Kill();
    // The bar starts at the step last seen and runs to the present one: from 2 to 3 after a win,
    // or from 2 back to 0 after a loss. ProcessAfterViewing moves the seen step on, so until then
    // each OnShow plays the same run again.
    _progressBar->fillAmount = shareOf(royale.LastShownStep());
    _filling = engine::Tween::Fill(*_progressBar, shareOf(royale.CurrentStep()), _progressBarAnimationDuration)
                   .SetEase(engine::Ease::OutQuad);
}

void RoyaleEventHud::UpdateTimer(const RoyaleEvent& royale) {
    if (royale.IsInCooldown()) {
        royale.Notifier().ResetNotifier();
        _clockText->SetFinishedLocUid("");  // the end of a cooldown is not that of the event
    } else {
        _clockText->ResetFinishedLocUid();
    }
    // The function handed over is fixed to cooldown or instance when it is made, so a change
    // between the two needs another call of UpdateTimer.
    SetCountdown(SecondsLeftOfRoyale(*_context, royale));
}

// A round whose time is out stays as it is, until the player has seen that.
base::Async<> RoyaleEventHud::OnCountdownEnded() {
    if (Royale() && !Royale()->Joined()) _royales->Process(*Royale());
    RefreshVisibility();
    co_return;
}

void RoyaleEventHud::ButtonAction() {
    if (!Royale()) return TryToHide();
    LogInteraction("tap_on_hud", "event", _royaleEventUid, Royale()->Notifier().GetStatus());
    if (!_context->Resolve<RoyaleFlows>()->ShowRoyaleEvent(_royaleEventUid))
        _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&Owner(), "OFFLINE_CONNECTION_PROBLEM");
}

}  // namespace Zelk
