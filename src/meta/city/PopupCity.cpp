/*
 * Keeps at most one extra city registered with the LocationManager, from Open until its last
 * visitor has left. Enter prepares the map and then shows its screen. Close only marks the city as
 * closing; FinishClosing does the rest, at once or on a later change of screen. Unregister is the
 * common end of all ways out: a new Open, a finished closing and an update of the player's
 * locations. _location and _isClosing together tell whether the city is open, closing or gone.
 */
#include "meta/city/PopupCity.h"

#include "assets/bundles/LocationBundleManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "engine/assets/Bundles.h"
#include "logic/bindings/BoundMember.h"
#include "meta/city/map/LocationController.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/locations/LocationManager.h"
#include "meta/locations/SafeMapOpener.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(PopupCity).After("WondersManager");

BOUND_MEMBER("locs.IsMoveToLevelInProgress", [](PopupCity& city) { return city.IsMoveToLevelInProgress(); });
BOUND_MEMBER("locs.IsCoinsFlightActive", [](PopupCity& city) { return city.IsCoinsFlightActive(); });

// The condition is asked again whenever the modals want to know, so it holds the city itself
// rather than an answer. Without a city it is false and holds nothing back.
static void LetModalsWaitForMap(IContext& context) {
    context.Resolve<IModalsManager>()->HoldBackWhile([city = context.Resolve<PopupCity>()] {
        return city && (city->IsMoveToLevelInProgress() || city->IsCoinsFlightActive());
    });
}
GAME_HOOK(PlayerReady, Features, LetModalsWaitForMap);

void PopupCity::InitializeByContext(IContext& context) {
    _context = &context;
    _locations = context.Resolve<LocationManager>();
    // Its levels lie in the record of the player who has been replaced.
    _locations->LocationsDataUpdated.Add(this, &PopupCity::Unregister);
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this, &PopupCity::OnScreenChanged);
}

std::shared_ptr<Location> PopupCity::Open(std::shared_ptr<PBGame::PBLocation> record,
                                          std::shared_ptr<PBGame::LevelStateList> levelStates, PopupCityHost host) {
    _locations->CheckForUnlockedLocation();  // notices a new player now, rather than closing the new city for him
    // Must come before the new values are set, since it clears the location, the host and the mark
    // of closing.
    Unregister();
    _location = std::make_shared<Location>(*_context->Resolve<IConfig>(), *_context->Resolve<ILevelsOrderingManager>(),
                                           std::move(record), std::move(levelStates));
    _location->InitStateOfLocation();
    _locations->RegisterLocation(_location);
    _host = std::move(host);
    // Kept apart from the host, which Close empties: PeriodStartOf must still answer while a
    // visitor finishes his level.
    _periodStart = _host.periodStart;
    return _location;
}

void PopupCity::Close() {
    // From here on IsOpen is false, though the location stays registered until FinishClosing lets
    // it go. Emptying the host also ends the calls to the event.
    _isClosing = true;
    _host = {};
    FinishClosing();
}

// A level of the city must find its place until it is booked.
void PopupCity::FinishClosing() {
    if (!_isClosing || _locations->GetPopupCity()) return;
    // The target screen is asked, so a player who is still on his way into the city counts as
    // being there.
    if (HasAny(ScreenType::PopupCity, _context->Resolve<IScreensManager>()->TargetScreen())) return;
    // Comes before Unregister, while the wonders can still find the city to which they belong.
    _context->Resolve<WondersManager>()->ValidateWondersState();
    Unregister();
}

// Its pictures stay in memory between its map and its levels, and no longer.
void PopupCity::OnScreenChanged(ScreenType screen, ScreensController*) {
    const bool isThere = _location && HasAny(ScreenType::PopupCity, screen);
    // The uid is remembered from the last change of screen, because the location may have been
    // unregistered before the player leaves and could no longer name its bundles.
    const std::string left = std::exchange(_shownCityUid, isThere ? _location->Uid() : "");
    if (!isThere && !left.empty()) {
        for (const auto& bundle : LocationBundleManager::GetBundleNamesListFor(left)) engine::Bundles::Unload(bundle);
    }
    // Runs on every change of screen, as the one just made may be the departure for which a
    // closing city waits.
    FinishClosing();
}

void PopupCity::Unregister() {
    // The exchange empties _location before the LocationManager is called, so whoever asks during
    // that call already finds no open city.
    _locations->UnregisterLocation(std::exchange(_location, nullptr));
    _host = {};
    _isClosing = false;
}

base::Async<bool> PopupCity::Enter() {
    if (!IsOpen()) co_return false;
    const auto arrival = SafeMapOpener::Prepare(*_context, _location->Uid());
    const bool isThere = co_await arrival;
    // Preparing may take a while, and the city may have been closed or another transition begun in
    // the meantime. What was checked before the wait is therefore checked again.
    if (!isThere || !IsOpen() || _context->Resolve<IScreensManager>()->IsTransitionInProgress()) co_return false;
    _context->Resolve<IScreensBuilder>()->ShowScreen(ScreenType::PopupCityScreen);
    co_return true;
}

bool PopupCity::IsGameEventEnded() const {
    if (!IsOpen()) return true;
    const PopupCityHost host = _host;  // completing the event may close the city
    // The time is read before the event gets the chance to complete. A host without secondsLeft
    // never ends by time.
    const bool isOver = host.secondsLeft && host.secondsLeft() <= 0;
    if (host.tryCompleteRelativeEvent) host.tryCompleteRelativeEvent();
    // The city is asked once more, since completing the event may just have closed it.
    return isOver || !IsOpen();
}

void PopupCity::SetLocationController(LocationController* map) { _map = map; }
// Without a map on the screen nothing moves, so the modals need not wait.
bool PopupCity::IsMoveToLevelInProgress() const { return _map && _map->IsMoveToLevelInProgress(); }
bool PopupCity::IsCoinsFlightActive() const { return _map && _map->IsCoinsFlightActive(); }

}  // namespace Zelk
