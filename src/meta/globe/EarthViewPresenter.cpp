/*
 * Keeps one focused city and brings the globe, the strip of cards and the listeners in line with
 * it. A showing starts in InitLocations, which fills both parts and starts Arrive; that waits for
 * the screen change, plays the intro, then shows a route or just turns to the focus. Later choices
 * end in LocationSelectedHandler, or in TryPlayLocation for a second tap. _transitionIsHappening
 * is the shared gate: while it is set, choosing, playing and going home do nothing. OnUpdate turns
 * the globe while nobody touches it.
 */
#include "meta/globe/EarthViewPresenter.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "core/analytics/events/InteractionEvents.h"
#include "engine/assets/Assets.h"
#include "hud/popups/AutoPopupManager.h"
#include "meta/locations/LocationManager.h"
#include "meta/locations/SafeMapOpener.h"
#include "meta/passport/PassportManager.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(EarthViewPresenter, BASE(ScreensViewPresenter), FIELD(_globeController), FIELD(_globeInput),
         FIELD(_globeCitiesList), FIELD(_testLineAnimator), FIELD(_homeButton), FIELD(_backKey),
         FIELD(IdleGlobeRotationEnabled), FIELD(_useStaticIdleRotation), FIELD(_idleRotationSpeed),
         FIELD(_idleRotationDelay), FIELD(_idleRotationDelayAfterStop), FIELD(_idleStaticRotationAmplitude),
         FIELD(_idleStaticRotationSpeed), FIELD(_zoomInLevel), FIELD(_locationChangeInListDelay),
         FIELD(_locationEnterTime), FIELD(_startSmoothTimes));

void EarthViewPresenter::OnContextInitialized(IContext& context) {
    using Self = EarthViewPresenter;
    _services = &context;
    GlobeRotation* rotation = &_globeController->Rotation();
    _globeInput->Setup(context.Find<IOrientationTracker>().Get());
    _globeInput->OnSelectLocation.Add(this, &Self::ManualLocationSelectedHandler);
    _globeInput->OnRotate.Add(this, &Self::OnRotate);
    _globeInput->OnZoom.Add(rotation, &GlobeRotation::AddZoom);
    _globeInput->OnEndZoom.Add(rotation, &GlobeRotation::RestoreZoom);
    _globeController->onSelectLocation.Add(this, &Self::ManualLocationSelectedHandler);
    _globeCitiesList->LocationSelected.Add(this, &Self::LocationSelectedHandler);
    _globeCitiesList->LocationClicked.Add(this, &Self::LocationClickedHandler);
    _homeButton->Clicked.Add(this, &Self::GoHome);
    _backKey->Clicked.Add(this, &Self::OnBackPressed);
    rotation->onBeginIdle.Add(this, &Self::OnBeginIdle);
    rotation->onEndIdle.Add(this, &Self::OnEndIdle);
    // A place that the sphere does not show gives nullopt rather than a point. The sphere is asked
    // at each call, so the points follow the turning globe.
    _testLineAnimator->Projection = [sphere = &_globeController->Sphere()](engine::Vec3 place) {
        return sphere->IsSeen(place) ? std::optional(sphere->Project(place)) : std::nullopt;
    };
}

// --- Coming and going ---

void EarthViewPresenter::InitLocations(std::optional<EarthScreenLocationSelectionParam> arrival) {
    const Globe::Cities cities = Globe::CitiesToShow(*_services);
    _transitionIsHappening = true;  // so that the list's first page takes no focus
    // On an arrival the focus starts at the former city, so that the intro stops where the route
    // begins. LocationUnlock then moves it on.
    SetSelectedLocation(arrival ? arrival->CurrentLocationUid : GetCurrentLocationUid());
    _testLineAnimator->Reset();
    _globeController->Init(*_services);
    _globeController->InitLocations(cities);
    _globeCitiesList->Show(*_services, cities);
    _globeCitiesList->SelectLocation(_currentlyFocusedLocation, true);
    // An Arrive left over from an earlier showing must not run on beside the new one.
    StopAll();
    Start(Arrive(std::move(arrival)));
    Start(PlayVoiceOver());
}

// The focus is emptied so that the next InitLocations counts as a change even for the same city,
// and LocationFocused is raised again.
void EarthViewPresenter::OnHide() {
    StopAll();
    _globeCitiesList->OnHide();
    SetSelectedLocation("");
}

// The gate opens before the intro, so the focus may change while the intro plays. That is why it
// is read again after PlayIntro and not kept from the start.
base::Async<> EarthViewPresenter::Arrive(std::optional<EarthScreenLocationSelectionParam> arrival) {
    while (_services->Resolve<IScreensManager>()->IsTransitionInProgress()) co_await base::NextFrame();
    _transitionIsHappening = false;
    co_await _globeController->PlayIntro(_currentlyFocusedLocation);
    // Both times start at the end of the intro, so the idle turning waits its full delays from
    // here.
    _lastInputTime = _idleStartTime = base::Clock::RealTime();
    if (arrival) {
        co_await LocationUnlock(*arrival);
    } else {
        _globeController->GoToLocationWithSpeed(_currentlyFocusedLocation, _startSmoothTimes);
    }
    // LocationUnlock may have entered the city, which sets the flag again; popups then stay away,
    // as they do when a modal is open.
    const bool isAtRest = !_transitionIsHappening && !_services->Resolve<IModalsManager>()->IsShowingAModal(true);
    if (isAtRest) _services->Resolve<AutoPopupManager>()->ShowForCurrentScreen();
}

base::Async<> EarthViewPresenter::PlayVoiceOver() {
    co_await base::Seconds(1);
    const engine::Asset<AudioContextSettings> voice("Audio/GlobeVoiceoverContextSettings");
    AudioProxy::AddContext(*voice);
    AudioProxy::PlayRandomSound("Globe_VO_Opening_");
    AudioProxy::RemoveContext(*voice);
}

// The line and the turn start together, and the cards follow after a delay. OnLocationChanged is
// raised by hand, because SetSelectedLocation reports only LocationFocused.
base::Async<> EarthViewPresenter::LocationUnlock(EarthScreenLocationSelectionParam move) {
    const std::string city = move.NewLocationUid;
    SetSelectedLocation(city);
    OnLocationChanged(city);
    const auto from = _globeController->DirectionOf(move.CurrentLocationUid), to = _globeController->DirectionOf(city);
    // By the time this is called the player may have picked another city; the check keeps the
    // highlight from jumping back to this one.
    const auto highlight = [this, city] {
        if (_currentlyFocusedLocation == city) _globeController->HighlightLocationMark(city);
    };
    // If either end has no mark there is no line, and the turn goes on alone.
    if (from && to) _testLineAnimator->GenerateLine(*from, *to, {this, highlight});
    _globeController->GoToLocationWithSpeed(city, _startSmoothTimes);
    co_await base::Seconds(_locationChangeInListDelay);
    // Takes the focus of this moment and not the city of the move, so a choice made during the
    // wait stands.
    _globeCitiesList->SelectLocation(_currentlyFocusedLocation);
    if (!move.EnterLocation) co_return;
    // The enter time counts from the start of the turn, so the wait already done is taken off:
    // with the defaults, 0.5 - 0.3 leaves 0.2 seconds.
    co_await base::Seconds(_locationEnterTime - _locationChangeInListDelay);
    co_await TryPlayLocation(city);
}

// --- The focus ---

std::string EarthViewPresenter::GetCurrentLocationUid() const {
    const auto locations = _services->Resolve<LocationManager>();
    const std::string current = _services->Resolve<IPlayerManager>()->CurrentLocationUid();
    // A negative order means that the current city has no place on the globe; the last open one is
    // used instead.
    return locations->GetGlobeLocationOrder(current) < 0 ? locations->GetLastUnlockedLocation(false) : current;
}

bool EarthViewPresenter::CanPlayLocation(const std::string& uid) const {
    const auto locations = _services->Resolve<LocationManager>();
    const auto city = _services->Resolve<IConfig>()->Get<LocationConfig>(uid);
    return city && !city->IsComingSoon &&
           (locations->IsLocationUnlocked(uid) || locations->IsLocationAvailableForPreview(uid));
}

void EarthViewPresenter::SetSelectedLocation(const std::string& uid) {
    // exchange returns the old uid, so the event is raised only on a real change, and its
    // listeners already read the new focus.
    if (std::exchange(_currentlyFocusedLocation, uid) != uid) LocationFocused();
}

void EarthViewPresenter::ManualLocationSelectedHandler(const std::string& uid) {
    // Only taps on the globe come through here. Card pages go straight to LocationSelectedHandler,
    // so scrolling to the focused city does not enter it.
    uid == _currentlyFocusedLocation ? TryToEnterFocusedCity() : LocationSelectedHandler(uid);
}

void EarthViewPresenter::LocationSelectedHandler(const std::string& uid) {
    if (_transitionIsHappening || uid.empty() || uid == _currentlyFocusedLocation) return;
    // The focus must change before the list scrolls: the list reports its new page back to this
    // method, and the test for the same uid ends that loop.
    SetSelectedLocation(uid);
    _globeCitiesList->SelectLocation(uid);
    _globeController->GoToLocation(uid);
    // A locked city can be looked at but is not reported, so the controller does not store it as
    // the player's city.
    if (CanPlayLocation(uid)) OnLocationChanged(uid);
}

void EarthViewPresenter::LocationClickedHandler(const std::string& uid) {
    if (_transitionIsHappening) return;
    LogInteraction("tap_on_hud", "globe", "cities_list");
    _services->Resolve<PassportManager>()->ShowCityTab(uid);
}

void EarthViewPresenter::TryToEnterFocusedCity() {
    if (CanPlayLocation(_currentlyFocusedLocation)) Start(TryPlayLocation(_currentlyFocusedLocation));
}

// The uid is a copy, since the focus it came from may change while this waits for Prepare.
base::Async<> EarthViewPresenter::TryPlayLocation(std::string uid) {
    if (_transitionIsHappening) co_return;
    AudioProxy::PlaySound("GenericButtonTap");
    const bool isThere = co_await SafeMapOpener::Prepare(*_services, uid);
    // The gate is tested again after the wait. If two taps both got as far as Prepare, the first
    // to finish sets the flag and the second stops here, so OnPlayLocation is raised once.
    if (!isThere || std::exchange(_transitionIsHappening, true)) co_return;
    _globeController->Rotation().ZoomIn(_zoomInLevel);
    OnPlayLocation();
}

void EarthViewPresenter::GoHome() {
    if (!std::exchange(_transitionIsHappening, true)) OnPlayLocation();
}

void EarthViewPresenter::OnBackPressed() {
    if (_transitionIsHappening || _services->Resolve<IModalsManager>()->IsShowingAModal()) return;
    _services->Resolve<GenericModalFactory>()->ShowExitAppPrompt();
}

// --- Turning ---

void EarthViewPresenter::OnRotate(float yaw, float pitch, float inertia) {
    AudioProxy::PlaySound("GlobeSpin", false, false);
    _globeController->Rotation().AddRotation(yaw, pitch, inertia);
}

void EarthViewPresenter::OnBeginIdle() {
    _isIdle = true;
    _idleStartTime = base::Clock::RealTime();
}

void EarthViewPresenter::OnUpdate() {
    if (!_globeController->IsIntroFinished()) return;
    const double now = base::Clock::RealTime();
    if (_globeInput->IsTouching()) _lastInputTime = now;
    // Both waits must be over: with the defaults, more than 3 seconds since the last touch and
    // more than 4 since the globe came to rest.
    const bool isQuiet = now - _lastInputTime > _idleRotationDelay;
    const bool isRested = _isIdle && now - _idleStartTime > _idleRotationDelayAfterStop;
    GlobeRotation& rotation = _globeController->Rotation();
    // A move that was asked for in this frame has not ended the rest yet.
    if (!isQuiet || !isRested || !IdleGlobeRotationEnabled || rotation.IsOnItsWay()) return _idleSince.reset();

    // Each idle spell starts at the yaw aimed at now and counts its time from zero, so the globe
    // does not jump. The reset above is what makes a later spell start afresh.
    if (!_idleSince) _idleSince = {base::Clock::Time(), rotation.Target().yaw};
    const float seconds = float(base::Clock::Time() - _idleSince->first);
    // The -1 lets the swing begin at 0. With the defaults it reaches -24 after about 7.9 seconds
    // (pi / 0.4) and comes back, while the plain spin adds 5 a second, so 50 after ten.
    const float swing = _idleStaticRotationAmplitude * (std::cos(seconds * _idleStaticRotationSpeed) - 1);
    rotation.SetIdleRotation(_idleSince->second + (_useStaticIdleRotation ? swing : _idleRotationSpeed * seconds));
}

}  // namespace Zelk
