/*
 * Places a mark on the globe for each city it is given, keeps the marks' looks up to date, and
 * turns the globe to a chosen city. Init comes first, as it stores the context that the marks need
 * and clears the last showing; InitLocations then builds the marks, and PlayIntro brings the globe
 * to rest. Two uids drive the marks: the current city and the next one are both big, and the next
 * one is selected. Once the intro is over, OnLateUpdate moves the marks along with the sphere.
 */
#include "meta/globe/Globe.h"

#include "assets/bundles/LocationBundleManager.h"
#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "logic/locks/ILockManager.h"
#include "meta/locations/LevelLocationManager.h"
#include "meta/locations/LocationManager.h"
#include "meta/locations/SafeMapOpener.h"

namespace Zelk {

DESCRIBE(Globe, BASE(engine::Component), FIELD(_sphere), FIELD(_rotation), FIELD(_animator), FIELD(_marksParent),
         FIELD(_landmarks), FIELD(_markTemplate), FIELD(_yawOffsetCenter), FIELD(_pitchOffsetCenter),
         FIELD(_selectThreshold), FIELD(_skipAnimationSpeed), FIELD(introYaw));

Globe::Cities Globe::CitiesToShow(IContext& context) {
    const auto locations = context.Resolve<LocationManager>();
    locations->CheckForUnlockedLocation();
    Cities cities;
    for (const auto& [uid, city] : context.Resolve<IConfig>()->Get<LocationConfig>()) {
        // The test for a marker matters beyond this list: InitLocations reads MarkerPoint without
        // a check of its own.
        if (city->IsOutGlobeLocation || city->CityOrder == -1 || !city->MarkerPoint ||
            DummyLocationGenerator::IsDummy(*city))
            continue;
        // With the limit at 20, a city of order 20 is listed even when it is locked, while one of
        // order 21 must be open or on preview.
        const bool isKnown = city->CityOrder <= MinNumberOfCities || locations->IsLocationUnlocked(uid) ||
                             locations->IsLocationAvailableForPreview(uid);
        if (isKnown) cities.push_back(city);
    }
    // Stable, so cities of the same order keep the sequence they have in the config.
    std::ranges::stable_sort(cities, {}, &LocationConfig::CityOrder);
    return cities;
}

void Globe::Init(IContext& context) {
    _context = &context;
    _currentLocationUid = _nextLocationUid = "";
    _isIntroFinished = false;
    _landmarks->SetActive(false);
    _marksParent->SetActive(false);
    _animator->speed = 1;
    _animator->Play("Far");
    _rotation->Reset();

    const auto messages = context.Resolve<MessageDispatcher>();
    // Init runs at each showing. Without this, the handlers would pile up and each message would
    // be handled several times.
    messages->Unsubscribe(this);
    const auto loading = [this](const auto& city) { SetLoadingState(city.LocationUid, EarthMarkState::Loading); };
    messages->AddListener<LocationLoadStarted>(this, loading);
    messages->AddListener<FailedToLoadLocationBecauseOfNoConnection>(this, loading);
    messages->AddListener<LocationLoadEnded>(
        this, [this](const auto& city) { SetLoadingState(city.LocationUid, EarthMarkState::Unlocked); });
}

// --- The marks ---

void Globe::InitLocations(const Cities& cities) {
    // exchange empties the map before the old marks are destroyed, so nothing can reach a dead
    // mark through it.
    for (const auto& [uid, city] : std::exchange(_locations, {})) city.mark->Owner().DestroyNow();
    for (const auto& city : cities) {
        EarthMark& mark = engine::Clone(*_markTemplate, _marksParent.Get());
        mark.Owner().SetName(city->Uid);
        mark.Owner().SetActive(false);
        mark.SetIconSprite(city->IconName);
        mark.Setup(city->Uid, *_context->Resolve<LocationManager>());
        mark.MarkerSelected.Add(this, [this](const std::string& uid) { onSelectLocation(uid); });
        const auto& point = *city->MarkerPoint;
        _locations[city->Uid] = {GlobeAngles::OfMarker({point.X, point.Y, point.Z}), &mark};
    }
    UpdateLocationsMarks(false);
}

bool Globe::IsLocked(const std::string& uid) const {
    return _context->Resolve<ILockManager>()->IsLocked(uid, LockItemType::Location);
}

void Globe::UpdateLocationsMarks(bool smooth) {
    const auto bundles = _context->Resolve<LocationBundleManager>();
    for (const auto& [uid, city] : _locations) {
        const auto open = bundles->IsLocationBeingLoaded(uid) ? EarthMarkState::Loading : EarthMarkState::Unlocked;
        // Locked wins over loading: a closed city looks locked even while its bundle is being
        // loaded.
        city.mark->SetState(IsLocked(uid) ? EarthMarkState::Locked : open);
        city.mark->SetSelected(uid == _nextLocationUid);
        city.mark->SetBig(uid == _currentLocationUid || uid == _nextLocationUid, smooth);
        // Brought to the front so that marks close by do not cover the chosen one.
        if (uid == _nextLocationUid) city.mark->Owner().MoveToFront();
    }
}

void Globe::SetLoadingState(const std::string& uid, EarthMarkState state) {
    // A message may name a city that has no mark; it is passed over. Locked cities keep their
    // look, in line with UpdateLocationsMarks.
    if (const Location* city = _locations.Find(uid); city && _context && !IsLocked(uid)) city->mark->SetState(state);
}

void Globe::OnLateUpdate() {
    constexpr float nearSide = 0.7f;
    if (!_isIntroFinished) {
        // During the intro the yaw still to go is added to that of the rotation, so the globe
        // faces the city when introYaw gets to 0. The marks are hidden then and need no placing.
        _sphere->from = {_rotation->Angles().yaw + introYaw, _rotation->Angles().pitch};
        return;
    }
    for (const auto& [uid, city] : _locations) {
        const engine::Vec3 direction = city.angles.Direction();
        city.mark->SetInView(_sphere->Facing(direction) > nearSide);
        if (city.mark->Owner().Active()) city.mark->Owner().SetLocalPosition(_sphere->Project(direction));
    }
}

// --- Moving ---

base::Async<> Globe::PlayIntro(std::string uid) {
    _currentLocationUid = uid;
    // The rotation is set before the clip starts, so that the spin ends at this city. An unknown
    // uid leaves it as Init reset it.
    if (const Location* city = _locations.Find(uid)) _rotation->Reset(ViewOf(*city));
    _animator->SetTrigger("PlayShort");
    co_await _animator->Done();
    // Drops what may be left of introYaw, so the marks come up on a globe that has its final
    // angles.
    _sphere->from = _rotation->Angles();
    _landmarks->SetActive(true);
    _marksParent->SetActive(true);
    _isIntroFinished = true;
}

// Unlike GoToLocationWithSpeed, this refuses an unknown uid: it logs the error and leaves marks
// and rotation as they were.
void Globe::GoToLocation(const std::string& uid) {
    if (_locations.empty()) return BDebug::LogError(LogCat::General, "Location list is empty");
    const Location* city = _locations.Find(uid);
    if (!city)
        return BDebug::LogError(LogCat::General, "Couldn't find location with uid: {}, please report full stack trace",
                                uid);
    // Only the next uid changes, so the city in _currentLocationUid stays big along with the new
    // one.
    _nextLocationUid = uid;
    _rotation->GoToCoordinates(ViewOf(*city), uid);
    UpdateLocationsMarks(true);
}

void Globe::GoToLocationWithSpeed(std::string uid, engine::Vec2 smoothTimes) {
    if (_locations.empty()) return BDebug::LogError(LogCat::General, "Location list is empty");
    // If the city taken instead has no mark either, the globe stays where it is and only the marks
    // are refreshed.
    if (!_locations.contains(uid)) uid = _context->Resolve<LocationManager>()->GetLastUnlockedLocation(true);
    if (const Location* city = _locations.Find(uid)) {
        _nextLocationUid = uid;
        _rotation->GoToCoordinatesWithSpeed(ViewOf(*city), smoothTimes, uid);
    }
    UpdateLocationsMarks(false);
}

// Ends a move: with both uids the same, the former city shrinks and only this one stays big.
void Globe::HighlightLocationMark(const std::string& uid) {
    _currentLocationUid = _nextLocationUid = uid;
    UpdateLocationsMarks(true);
}

// --- Questions ---

std::optional<engine::Vec3> Globe::DirectionOf(const std::string& uid) const {
    const Location* city = _locations.Find(uid);
    return city ? std::optional(city->angles.Direction()) : std::nullopt;
}

bool Globe::IsLocationMarkVisible(const std::string& uid) const {
    const Location* city = _locations.Find(uid);
    return city && city->mark->Owner().IsActive();
}

std::string Globe::PickLocation(engine::Vec2 screenPoint) const {
    const auto touched = _sphere->DirectionAt(engine::Canvas::LocalPoint(_sphere->Owner(), screenPoint));
    if (!touched) return "";
    std::string nearest;
    // Cosines grow as angles shrink, so a larger dot is nearer. With 7 degrees a city must exceed
    // about 0.9925; one at 5 degrees (0.9962) raises the bar, and one at 3 (0.9986) then takes its
    // place. A city exactly at the threshold is not picked.
    float closeness = std::cos(engine::Radians(_selectThreshold));
    for (const auto& [uid, city] : _locations) {
        if (city.angles.Direction().Dot(*touched) <= closeness) continue;
        closeness = city.angles.Direction().Dot(*touched);
        nearest = uid;
    }
    return nearest;
}

}  // namespace Zelk
