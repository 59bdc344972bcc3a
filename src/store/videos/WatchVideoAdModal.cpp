/*
 * Lets the player wait for a video in a window: a cooldown is counted down, a load is awaited, and
 * the outcome is a video to watch or word that there is none. WaitForVideo opens the window with a
 * shared flag and reads the flag once the window is done. One coroutine in the controller moves
 * the state from Cooldown through Loading to Ready or NotAvailable, and the presenter redraws at
 * each change. The flag becomes true only by a tap on the button in Ready.
 */
#include "store/videos/WatchVideoAdModal.h"

#include "base/Patience.h"
#include "config/IConfig.h"
#include "config/tables/Store.h"
#include "core/time/TimeText.h"
#include "services/ads/VideoAdsPlayer.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class WatchVideoAdViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    using State = WatchVideoAdViewState;

    void ShowState(State state) {
        // An object listed in several groups keeps what the last of these calls sets.
        const auto show = [state](const Group& group, State of) {
            for (const auto& object : group) object->SetActive(state == of);
        };
        show(_availableState, State::Ready);
        show(_preloadingState, State::Loading);
        show(_unavailableState, State::NotAvailable);
        show(_cooldownState, State::Cooldown);
        _takeMeButton->interactable = state != State::Loading;
        _buttonAnimator->SetEnabled(state != State::Loading);
        // In Cooldown and NotAvailable a tap merely closes the window, hence the plain OK.
        _buttonText->SetTextId(state == State::Ready || state == State::Loading ? "AD_WATCH_BUTTON" : "GENERIC_OK");
    }
    void ShowCooldown(int64_t seconds) {
        // Hours do not wrap into days: 3725 seconds give 01:02:05, and 90000 give 25:00:00.
        _cooldownTimeText->text = fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
    }

    base::Ref<engine::Button> _takeMeButton;
    base::Ref<LocalizedText> _readyDescriptionText;

private:
    using Group = std::vector<base::Ref<engine::SceneObject>>;
    Group _availableState, _preloadingState, _unavailableState, _cooldownState;
    base::Ref<engine::Animator> _buttonAnimator;
    base::Ref<LocalizedText> _buttonText;
    base::Ref<engine::Label> _cooldownTimeText;
};
DESCRIBE(WatchVideoAdViewPresenter, BASE(ModalsViewPresenter), FIELD(_takeMeButton), FIELD(_readyDescriptionText),
         FIELD(_availableState), FIELD(_preloadingState), FIELD(_unavailableState), FIELD(_cooldownState),
         FIELD(_buttonAnimator), FIELD(_buttonText), FIELD(_cooldownTimeText));

class WatchVideoAdController : public BaseModalsController<WatchVideoAdViewPresenter> {
public:
    using State = WatchVideoAdViewState;

    void SetWait(VideoWait wait, std::shared_ptr<bool> wantsIt) {
        _wait = std::move(wait);
        _wantsIt = std::move(wantsIt);
    }
    int DisplayPriority() const override { return 1200; }

protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _config = context.Resolve<IConfig>();
        _player = context.Resolve<VideoAdsPlayer>();
    }
    void OnShow() override {
        ModalsController::OnShow();
        const auto placement = _config->Get<AdPlacementConfig>(_wait.placementUid);
        const bool hasText = placement && !placement->DescriptionText.empty();
        View()._readyDescriptionText->SetTextId(hasText ? placement->DescriptionText : "AD_MODAL_READY_STATE_TEXT");
        View()._takeMeButton->Clicked.Add(this, &WatchVideoAdController::OnWatchClick);
        View().ShowState(_wait.state);
        // Kept in a member so that OnHide can stop it.
        _waiting = Wait();
    }
    void OnHide() override {
        _waiting.Stop();
        // WaitForVideo holds its own share of the flag, so it can still read the answer after
        // this.
        _wantsIt.reset();
    }

private:
    base::Async<> Wait() {
        if (_wait.state == State::Cooldown) {
            // The time is shown at least once, as zero if the end has passed. The end second
            // itself still counts as cooldown: with an end of 100 the loop is left at 101.
            do {
                View().ShowCooldown(std::max<int64_t>(0, _wait.cooldownEndDate - ServerSeconds()));
                co_await base::RealSeconds(1);
            } while (_player && ServerSeconds() <= _wait.cooldownEndDate);
            if (!_player) co_return;
            _player->Preload();
            SwitchTo(State::Loading);
        }
        // After a cooldown the state is Loading by now. A wait that began as Ready or NotAvailable
        // has nothing to wait for.
        if (_wait.state != State::Loading) co_return;
        base::Patience patience("a video", 3);
        // Readiness, a failed load or the end of patience ends this. Only readiness counts
        // afterwards, so a load that is merely slow ends as NotAvailable too.
        while (_player && !_player->IsReady() && !_player->IsFailedToLoad && patience.Lasts())
            co_await base::NextFrame();
        if (_player) SwitchTo(_player->IsReady() ? State::Ready : State::NotAvailable);
    }

    void SwitchTo(State state) {
        // The tap handler reads the stored state, so it must change together with the view.
        _wait.state = state;
        View().ShowState(state);
    }

    void OnWatchClick() {
        if (_wantsIt) *_wantsIt = _wait.state == State::Ready;
        Hide();
    }

    base::Ref<IConfig> _config;
    base::Ref<VideoAdsPlayer> _player;
    VideoWait _wait;
    std::shared_ptr<bool> _wantsIt;
    base::Async<> _waiting;
};
MODAL(WatchVideoAdModal, WatchVideoAdController);

base::Async<bool> WaitForVideo(IContext& context, VideoWait wait) {
    // False from the start, so a window closed without a tap on its button counts as a no.
    const auto wantsIt = std::make_shared<bool>(false);
    auto window = context.Resolve<IModalsBuilder>()->Open<WatchVideoAdController>(
        [wait, wantsIt](auto& modal) { modal.SetWait(wait, wantsIt); });
    co_await window;
    co_return *wantsIt;
}

}  // namespace Zelk
