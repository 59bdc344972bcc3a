// The icons of the events with a map of their own: the door to each, and the place in the pop-up city.
#include "config/tables/Hud.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/GameHooks.h"
#include "core/device/Connectivity.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "events/sidemap/SideMapGameEventFlow.h"
#include "events/sidemap/hud/RankChange.h"
#include "hud/competition/GameEventDebugPanel.h"
#include "hud/elements/HudIcon.h"
#include "hud/frame/GenericHudManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

static ScreenType ScreenOnDisplay(const IContext& context) {
    return context.Resolve<IScreensManager>()->TargetScreen();
}

// Door icon for one kind of side map event. The methods get their event from the virtual Event, so
// a subclass can follow another event by overriding that one method; it is asked afresh each time
// because the foremost event can change.
class SideMapEventHud : public HudIcon {
public:
    DESCRIBED;

    void Init(IContext& context) override {
        HudIcon::Init(context);
        _gameEventDebugPanel->Init(context);
        context.Resolve<IHudEvents>()->Changed.Add(this, &SideMapEventHud::Refresh);
    }

protected:
    virtual SideMapGameEvent* Event() const { return ForemostSideMap(*_context, _gameplayType); }

    // On the event's own map its door would lead nowhere.
    bool ShouldBeShown() override {
        const SideMapGameEvent* event = Event();
        const ScreenType screen = ScreenOnDisplay(*_context);
        // The screen must be one of the two listed and not the event's own. On SideMapScreen, an
        // event that lives there hides its icon, while one with another home keeps it.
        return event && event->ShouldShowHudIcon() && screen != event->HomeScreen() &&
               HasAny(ScreenType::EpisodeScreen | ScreenType::SideMapScreen, screen);
    }

    void OnWanted() override {
        if (SideMapGameEvent* event = Event()) SetBadge(event->GetNotifier());
    }

    void OnShow() override {
        SideMapGameEvent* event = Event();
        if (!event) return;
        SetIcon(_context->Resolve<GameEventManager>()->Resources().GetSprite(event->Uid(), "hud_icon"));
        SetCountdown(SecondsLeftOf(*_context, event->Uid()));
        _gameEventDebugPanel->Refresh(event->Uid());
    }

    base::Async<> OnCountdownEnded() override {
        // Completion is tried first, then the special handling, and the visibility last, so that
        // the icon follows the state the event ends up in.
        if (SideMapGameEvent* event = Event(); event && event->IsActive()) {
            event->TryCompleteRelativeEvent();
            event->TryProcessSpecialEvent();
        }
        RefreshVisibility();
        co_return;
    }

    void ButtonAction() override {
        SideMapGameEvent* event = Event();
        if (!event) return;
        AudioProxy::PlaySound("GameEventHudButton");
        LogInteraction("tap_on_hud", "event", event->Uid(), event->GetNotifier().GetStatus());
        // An event whose time has run out is completed before the branches below, so a tap leads
        // to its completion window and not to its map.
        event->TryCompleteRelativeEvent();
        auto* flow = SideMapGameEventFlow::Of(*_context, event->Uid());
        // The first showing of the rules comes before the network check, so it is offered offline
        // as well.
        if (!event->InfoAlreadyShown()) {
            _context->Resolve<GameEventFlows>()->ShowEvent(event->Uid(), ShowMode::Delayed);
        } else if (!Connectivity::Reachable) {
            _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&Owner(), "OFFLINE_CONNECTION_PROBLEM");
        } else if (event->IsActive()) {
            flow->GoToHomeScreen(*event, "SideMapHud");
        } else {
            flow->ShowCompletionModal(event->Uid());
        }
    }

private:
    void Refresh() {
        // An icon that stays visible is filled again, since Event may now return a different event
        // with its own picture and countdown.
        if (IsShown() && ShouldBeShown()) OnShow();
        RefreshVisibility();
    }

    // Side map is the default; as a described field it can be set to another kind for each icon.
    GameEventGameplayType _gameplayType = GameEventGameplayType::SideMap;
    base::Ref<GameEventDebugPanel> _gameEventDebugPanel;
};
DESCRIBE(SideMapEventHud, BASE(HudIcon), FIELD(_gameplayType), FIELD(_gameEventDebugPanel));

// The row names the kind of event, so one function serves the icons of several kinds. An empty
// result means no icon.
static std::string SideMapView(IContext& context, const HudAssetReferenceConfig& row) {
    const SideMapGameEvent* event = ForemostSideMap(context, GameEventGameplayType(row.GameplayType));
    return IsOnFullHudScreen(context) && event && event->ShouldShowHudIcon() ? row.Uid : "";
}
HUD_ELEMENT("SideMapEventHudAssetReference", SideMapView);

// An event may begin, or its city arrive, while the player is at home.
static base::Async<> ShowOnceOffered(base::Object&, GameEventManager* events, std::string eventUid) {
    // Looks the event up on each check and keeps no pointer across the wait. The wait ends when
    // the resources are there, and also when the event has gone or stopped being active.
    const auto isWaiting = [&] {
        const GameEventBase* event = events->FindGameEventByUid(eventUid);
        return event && event->IsActive() && !events->AllResourcesAvailable(*event);
    };
    while (isWaiting()) co_await base::Seconds(1);
    const auto hud = events->Context().Find<GenericHudManager>();
    // A HUD that is hidden or does not exist at this point is left alone.
    if (hud && hud->IsHudVisible()) hud->RefreshHud();
}

static void ShowNewSideMaps(IContext& context) {
    GameEventManager* events = context.Resolve<GameEventManager>().Get();
    // Covers events launched from now on, whatever their kind of side map. The loop below covers
    // pop-up cities that were already active and may still lack their resources.
    events->OnGameEventLaunched.Add(events, [events](GameEventBase& event) {
        if (IsSideMap(event.GameplayType())) ShowOnceOffered(*events, events, event.Uid());
    });
    for (const auto& event : events->GetEvents(&GameEventBase::IsActive)) {
        if (IsPopupCity(event->GameplayType())) ShowOnceOffered(*events, events, event->Uid());
    }
}
GAME_HOOK(PlayerReady, Features, ShowNewSideMaps);

// The place in the pop-up city, built on the door icon but bound to the current side map. It
// replaces the picture and badge with a number and two arrows.
class PopupCityRankHud : public SideMapEventHud {
public:
    DESCRIBED;

private:
    SideMapGameEvent* Event() const override { return CurrentSideMap(*_context); }

    bool ShouldBeShown() override {
        // Without a network the place is hidden altogether, so an outdated number is not left on
        // display.
        return Connectivity::Reachable && ScreenOnDisplay(*_context) == ScreenType::PopupCityScreen && Event() &&
               Event()->GameplayType() == GameEventGameplayType::PopupCity && Event()->ShouldShowHudIcon();
    }

    void OnWanted() override {}
    // Does not call the base version, so no event picture is set and the debug panel is not
    // refreshed.
    void OnShow() override {
        SideMapGameEvent* event = Event();
        if (!event) return;
        SetCountdown(SecondsLeftOf(*_context, event->Uid()));
        event->OnRemoteDataUpdated.Add(this, &PopupCityRankHud::UpdateState);
        // The known standings appear at once. The request comes after the subscription, so its
        // answer reaches UpdateState.
        UpdateState(*event);
        event->UpdateRemoteDataIfNeeded();
    }

    void UpdateState(GameEventBase&) {
        // RankChange compares with the place last shown: from 8 to 5 lights the up arrow, from 5
        // to 8 the down arrow. With 0 as the last place, neither is lit, and without an own entry
        // the number is blank.
        const RankChange rank = RankChange::Of(Event());
        SetNumber(rank.place ? std::to_string(*rank.place) : "");
        _upArrow->SetActive(rank.hasRisen);
        _downArrow->SetActive(rank.hasFallen);
    }

    void ButtonAction() override {
        if (const auto* event = Event()) _context->Resolve<IHudEvents>()->ShowLeaderboardModal(event->Uid());
    }

    base::Ref<engine::SceneObject> _upArrow, _downArrow;
};
DESCRIBE(PopupCityRankHud, BASE(SideMapEventHud), FIELD(_upArrow), FIELD(_downArrow));

// The newer city has its place on the trophy beside the level button.
static std::string PopupCityRankView(IContext& context, const HudAssetReferenceConfig& row) {
    const SideMapGameEvent* event = CurrentSideMap(context);
    return event && event->GameplayType() == GameEventGameplayType::PopupCity ? row.Uid : "";
}
HUD_ELEMENT("PopupCityRankHudAssetReference", PopupCityRankView);

}  // namespace Zelk
