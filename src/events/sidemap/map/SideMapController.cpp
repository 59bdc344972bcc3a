// The screen of a side map, the mayor's too: the event's picture under the HUD, whose button offers the next round.
#include "config/IConfig.h"
#include "config/tables/Levels.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/ui/Image.h"
#include "events/competition/CompetitionArt.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "events/sidemap/map/MayorInfoController.h"
#include "hud/bottom/BottomBarController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/modals/HudModals.h"
#include "level/modals/StartLevelController.h"
#include "meta/flow/FlowActionsScreenController.h"
#include "meta/flow/MapGreeting.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

class SideMapViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

    void Setup(IContext& context, const SideMapGameEvent& event) {
        const CompetitionArt art(context, event.Uid());
        _background->sprite = art.Sprite("screen_background");
        art.Show(*_backgroundHolder, "screen_composition");
        _mayorInfoController->Show(context);
    }

protected:
    // The event's pictures are in memory only while it runs.
    void OnHide() override {
        _background->sprite = nullptr;
        _backgroundHolder->Clear();
        _mayorInfoController->Hide();
    }

private:
    base::Ref<engine::Image> _background;
    base::Ref<GameEventReplaceableGo> _backgroundHolder;
    base::Ref<MayorInfoController> _mayorInfoController;
};
DESCRIBE(SideMapViewPresenter, BASE(ScreensViewPresenter), FIELD(_background), FIELD(_backgroundHolder),
         FIELD(_mayorInfoController));

// Screen of the current side map event. _showing stands for one showing of the screen: OnShow
// creates it, OnHide or DisposeContext drops it, and the watch over the event and the back button
// are tied to it.
class SideMapController : public ControllerOf<SideMapViewPresenter, FlowActionsScreenController> {
public:
    bool IsInSameGroup(ScreenType type) const override {
        return type == ScreenType::SideMapScreen || type == ScreenType::MayorScreen;
    }
    float CTADelay() const override { return 0; }
    bool IsPostFxFlowAvailable() const override { return !HasEventEnded(); }

    // Whichever level is asked for, here it is the event's round.
    void ApplyFlowBasedOnFlowController() override { TryToOpenStartLevelModal({}, false, {}); }
    void TryToOpenStartLevelModal(const std::string&, bool, const std::string& tag) override {
        // The tag is copied into the callback, because the prizes may still be on their way after
        // this call returns.
        OpenAfterPrizes([this, tag] { TryToOpenStartRoundModal(tag); });
    }

    void DisposeContext() override {
        _showing.reset();
        FlowActionsScreenController::DisposeContext();
    }

protected:
    void OnShow() override;
    void OnTransitionCompleted() override;
    void OnHide() override;

private:
    void TryToOpenStartRoundModal(const std::string& tag);
    bool HasEventEnded() const;
    static base::Async<> WatchEvent(base::Object& showing, SideMapController* screen);
    void ReturnToEpisodeScreen();

    std::unique_ptr<base::Object> _showing;
};
SCREEN(SideMapScreen, SideMapController);

// Behaves exactly like its base; the separate type lets the mayor's screen be registered under a
// screen type of its own.
class MayorMapController : public SideMapController {};
SCREEN(MayorScreen, MayorMapController);

void SideMapController::OnShow() {
    // Created first, since WatchEvent below needs it as its owner.
    _showing = std::make_unique<base::Object>();
    if (const SideMapGameEvent* event = CurrentSideMap(*Context)) {
        View().Setup(*Context, *event);
        // MayorEventModalPriorityHandler reads this stamp under the same uid to measure how long
        // the player has been away.
        Context->Resolve<IPlayerManager>()->Player()->UpdateLastInteractionTimestamp(
            event->Uid(), TimedEvent::UnixSeconds(event->Now()));
    }
    FlowActionsScreenController::OnShow();
    WatchEvent(*_showing, this);
}

void SideMapController::OnTransitionCompleted() {
    PlayMapMusicAndGreeting(*Context, "");
    // The screen may have been hidden before its transition completed; the back button is then
    // left to whoever has it now.
    if (!_showing) return;
    Context->Resolve<GenericHudManager>()->BottomBar().OverrideBackButtonAction(
        {_showing.get(), [this] { ReturnToEpisodeScreen(); }});
}

void SideMapController::OnHide() {
    // The exchange makes the clearing happen once for each showing. After DisposeContext, or on a
    // repeated OnHide, another screen's back button is not touched.
    if (std::exchange(_showing, nullptr))
        Context->Resolve<GenericHudManager>()->BottomBar().OverrideBackButtonAction({});
    FlowActionsScreenController::OnHide();
}

void SideMapController::TryToOpenStartRoundModal(const std::string& tag) {
    const SideMapGameEvent* event = CurrentSideMap(*Context);
    // An ended event offers no round. The checks run from here to the level's configuration, and
    // the start window opens only when all of them pass.
    if (!event || !event->IsActive()) return;
    const std::string levelUid = event->CurrentLevel();
    if (levelUid.empty()) return BDebug::LogError(LogCat::General, "Trying to open empty level");
    if (!Context->Resolve<ILivesManager>()->CanPlayLevel()) {
        // A second tap does not stack another window about missing lives on the first.
        if (Context->Resolve<IModalsManager>()->IsShowingModal(ModalsType::MapNoMoreLives, true)) return;
        return void(ShowNoMoreLives(*Context, {.sourceLevelUid = levelUid, .tag = tag}));
    }
    if (const auto levels = Context->Resolve<IConfig>()->Get<ProgressionLevelConfig>(); !levels.Get(levelUid)) {
        return BDebug::LogError(LogCat::Match3, "Level config for level '{}' not found. Configs count = {}", levelUid,
                                levels.size());
    }
    // The uid is copied into the setup callback, because a delayed window can be set up after this
    // method has returned.
    ModalsBuilder->Open<StartLevelController>([levelUid](auto& start) { start.SetupAsStartLevel(levelUid); },
                                              {.mode = ShowMode::Delayed, .tag = tag, .type = ModalsType::RoundStart});
}

bool SideMapController::HasEventEnded() const {
    SideMapGameEvent* event = CurrentSideMap(*Context);
    // Despite being const, this can change the event: one whose time is up is completed here, and
    // the next line then sees it as inactive. A missing event counts as ended.
    if (event) event->TryCompleteRelativeEvent();
    return !event || !event->IsActive() || event->GetTimeLeft() <= 0;
}

// What the last level has brought is shown first, and a window that is open is left to the player. He stays if the
// network is back before he has read why he has to go.
base::Async<> SideMapController::WatchEvent(base::Object&, SideMapController* screen) {
    constexpr float checkDelay = 0.5f;
    while (screen->IsFlowInProgress() || screen->ScreensManager->IsTransitionInProgress()) co_await base::NextFrame();
    bool mustLeave = false;
    if (!Connectivity::Reachable) {
        const auto choice = screen->Context->Resolve<GenericModalFactory>()->OfferToTryAgain();
        // Choosing to try again is not enough; the network must also be reachable at that moment.
        // Once set, the flag stays set for this showing.
        mustLeave = !co_await choice || !Connectivity::Reachable;
    }
    while (true) {
        co_await base::RealSeconds(checkDelay);
        // ReturnToEpisodeScreen gives up while a window is open or a transition runs, so it is
        // tried again every half second. The loop has no exit of its own and runs for as long as
        // this showing lasts.
        if (mustLeave || screen->HasEventEnded()) screen->ReturnToEpisodeScreen();
    }
}

void SideMapController::ReturnToEpisodeScreen() {
    // Rewarding is interrupted first, and the state of windows and transitions is checked in the
    // callback, when that has been dealt with.
    InterruptLevelRewarding([this] {
        if (Context->Resolve<IModalsManager>()->IsShowingAModal(true) || ScreensManager->IsTransitionInProgress())
            return;
        ScreensBuilder->Show({.type = ScreenType::EpisodeScreen, .source = "AutoReturn"});
    });
}

}  // namespace Zelk
