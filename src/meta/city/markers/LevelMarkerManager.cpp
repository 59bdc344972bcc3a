/*
 * Keeps an item for each level of the current city that has a place in the tables, and lends
 * markers from a pool to those near the camera. InitializeItems has to come first: it opens new
 * levels, builds the items and fetches the animations left by the last level. TryLoad then shows
 * and hides items as the view moves, while RevealLevels lets waiting levels land one by one. Both
 * ways of appearing go through Show, which queues the animations and draws the lines. Taps on
 * markers arrive in PickInteractiveItem.
 */
#include "meta/city/markers/LevelMarkerManager.h"

#include "config/tables/Match3.h"
#include "core/device/GameFacts.h"
#include "hud/flow/FlowController.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/map/MapLoadable.h"
#include "meta/locations/LocationManager.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"
#include "player/PlayerProfileLocal.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(LevelsRevealingSettings, FIELD(BaseDelayBetweenMarkersAppearing),
         FIELD(DelayBetweenMarkersAppearingMultiplier), FIELD(MovingLength));
DESCRIBE(LevelMarkerManager, BASE(engine::Component), FIELD(_levelMarkerPrefab), FIELD(_linkPrefab), FIELD(_lines),
         FIELD(_levelsRevealingSettings), METHOD(OnTapPanelClicked));

// --- Coming and going ---

void LevelMarkerManager::InitializeItems(IContext& context) {
    ReleaseItems();
    _context = &context;
    const auto location = context.Resolve<IPlayerManager>()->CurrentLocation();
    const auto levels = location->GetLevelStates();
    const auto places = context.Resolve<IConfig>()->Get<LevelViewConfig>();
    _isPreview = context.Resolve<ILockManager>()->IsLocked(location->Uid(), LockItemType::Location);
    if (!_isPreview) {
        // Runs before the items are built, because leadsOn below depends on the types that it may
        // change. In a preview the levels stay untouched, and the introduction stays as
        // ReleaseItems has reset it.
        _introduction = LevelIntroduction::Apply(levels, [&](const PBGame::LevelState& level) {
            const auto place = places.Get(level.SourceUid.View());
            return place && !place->PoiEntityUid.empty();
        });
    }
    for (size_t i = 0; i < levels.size(); i++) {
        // Looks at the next level of the city, not at the next item, so a following level without
        // a place still counts.
        const bool leadsOn = i + 1 < levels.size() && levels[i + 1]->Type != int(LevelStateType::Invisible);
        if (auto place = places.Get(levels[i]->SourceUid.View())) _items.push_back({levels[i], place, leadsOn});
    }
    _nextLevelUid = LevelSelectionHelper::GetHighestNonPassedLevel(*location);
    TakeAnimationsOfLastLevel();
}

void LevelMarkerManager::TakeAnimationsOfLastLevel() {
    const auto profile = _context->Resolve<PlayerProfileLocal>();
    LastLevelPlayedData last = profile->GetLastLevelPlayedData();
    _levelForFillingAnimation = last.LevelForFillingAnimation();
    _levelForNewStageAnimation = last.LevelForNewStageAnimation();
    // The unlock is held back only if the last level was played in this very city and a line is
    // still to be filled.
    _unlocksLate = last.Location == _context->Resolve<IPlayerManager>()->CurrentLocationUid() &&
                   !_levelForFillingAnimation.empty();
    // Set on the copy after both uids have been taken, and written back so that the profile knows
    // them as played.
    last.FillingAnimationPlayed = last.NewStageAnimationPlayed = true;
    profile->SetLastLevelPlayedData(last);
}

void LevelMarkerManager::ReleaseItems() {
    // Stopped first, since the landing works on _items by index. The pool can simply be cleared,
    // as its markers are children of the owner and are destroyed with the rest.
    _landing.Stop();
    Owner().DestroyChildren();
    _lines->DestroyChildren();
    _items.clear();
    _pool.clear();
    _introduction = {};
}

// --- Which are shown ---

// Half a screen beyond the view, so that the line of a marker out of sight still leads into it.
void LevelMarkerManager::TryLoad(const engine::Rect& view) {
    _loadingArea = view.Expanded(view.height / 2);
    for (Item& item : _items) {
        const bool isWanted = ShouldBeShown(item);
        // Only changes are acted on: an item that keeps its marker is left alone, so its
        // animations run on while the camera moves.
        if (isWanted && !item.marker) Show(item, Arrival::IsThere);
        if (!isWanted && item.marker) Hide(item);
    }
}

bool LevelMarkerManager::ShouldBeShown(const Item& item) const {
    constexpr int everyInPreview = 10;
    if (item.level->Type == int(LevelStateType::Invisible)) return false;
    // A level that is still to land stays out of sight until LandOneByOne has taken its mark away.
    if (item.level->BuildingWaiting != int(IntroducingAnimationState::None)) return false;
    // A locked city shows only the levels whose index is a multiple of ten, such as 0, 10 and 20.
    if (_isPreview && LevelSelectionHelper::GetLevelIndex(item.place->Uid) % everyInPreview != 0) return false;
    const float height = ToVector2(item.place->Position).y;
    return IsInView(_loadingArea, height, height);
}

void LevelMarkerManager::Show(Item& item, Arrival arrival) {
    if (_pool.empty()) {
        _pool.emplace_back(_levelMarkerPrefab->Instantiate(&Owner()).GetComponent<LevelMarkerController>());
        // Subscribed once, at creation. A marker from the pool still has its handler, and adding
        // it again would report each tap twice.
        _pool.back()->Clicked.Add(this, &LevelMarkerManager::PickInteractiveItem);
    }
    item.marker = _pool.back();
    _pool.pop_back();
    // Must come before Init, which looks at the queued stage animation to choose the first picture
    // and then starts to play.
    QueueAnimations(item, arrival);
    item.marker->Init(*_context, *item.level, {this, [this](POIMarkerController& badge) { POIMarkerClicked(badge); }});

    if (!item.leadsOn) return;
    // Dashed as long as the level has not been passed.
    item.links = LevelLinkInstantiator::InstantiateLinks(*item.place, item.level->Stage == 0, _linkPrefab, *_lines);
    if (item.place->Uid != _levelForFillingAnimation) return;
    // Forgotten at once, so the line does not fill again when the marker leaves the view and
    // returns.
    _levelForFillingAnimation.clear();
    LevelLinkInstantiator::StartFillingAnimation(item.links);
}

void LevelMarkerManager::QueueAnimations(const Item& item, Arrival arrival) {
    // Landing goes into the queue first, so a stage or unlock animation follows once the marker is
    // down.
    if (arrival != Arrival::IsThere) item.marker->AddLandingAnimation(arrival == Arrival::LandsLast);
    if (item.place->Uid == _levelForNewStageAnimation) {
        _levelForNewStageAnimation.clear();
        item.marker->AddStageAnimation(item.level->Stage);
    } else if (item.place->Uid == _nextLevelUid) {
        // It waits for the line that leads to it, unless it lands long after that.
        item.marker->AddUnlockAnimation(std::exchange(_unlocksLate, false) && arrival == Arrival::IsThere);
    }
}

void LevelMarkerManager::Hide(Item& item) {
    // Done before the marker returns to the pool, so that its next level does not inherit a queue
    // or a running animation.
    item.marker->RestoreMarker();
    item.marker->Owner().SetActive(false);
    _pool.push_back(std::exchange(item.marker, nullptr));
    for (const auto& line : std::exchange(item.links, {})) line->Owner().Destroy();
}

LevelMarkerController* LevelMarkerManager::GetLevelMarker(const std::string& levelUid) const {
    const auto found = std::ranges::find_if(_items, [&](const Item& item) { return item.place->Uid == levelUid; });
    // Null both for an unknown level and for one whose item has no marker at the moment.
    return found == _items.end() ? nullptr : found->marker.Get();
}

void LevelMarkerManager::RefreshPOIMarkers() {
    for (const Item& item : _items) {
        if (item.marker) item.marker->RefreshPOIMarker(*_context, *item.level);
    }
}

// --- New ones ---

bool LevelMarkerManager::IsWaitingForNextLocationUnlock() const {
    const LastLevelPlayedData last = _context->Resolve<PlayerProfileLocal>()->GetLastLevelPlayedData();
    const auto city = _context->Resolve<IPlayerManager>()->CurrentLocation();
    if (_isPreview || last.WasUsed || !last.ProgressUpdate || last.LevelStage != 1 || !city->IsCompleted())
        return false;
    const auto places = _context->Resolve<LocationManager>();
    // The newest open city must be the direct successor: if this one is third in order, it has to
    // be the fourth.
    return places->GetLocationOrder(places->GetLastUnlockedLocation(true)) == places->GetLocationOrder(city->Uid()) + 1;
}

base::Async<> LevelMarkerManager::RevealLevels() {
    // Cleared before the early return, so the request counts as answered even when nothing is left
    // to land.
    _introduction.IsWaitingForNextDestinationFlow = false;
    std::vector<size_t> waiting;
    for (size_t i = 0; i < _items.size(); i++) {
        if (_items[i].level->BuildingWaiting == int(IntroducingAnimationState::Required)) waiting.push_back(i);
    }
    if (waiting.empty() || IsLanding()) co_return;
    AudioProxy::PlaySound("Next10LevelsUnlocking");
    // Runs on by itself while this method waits only MovingLength, so the caller may continue
    // before the last marker is down; IsLanding tells when it is.
    _landing = LandOneByOne(std::move(waiting));
    co_await base::Seconds(_levelsRevealingSettings.MovingLength);
}

base::Async<> LevelMarkerManager::LandOneByOne(std::vector<size_t> waiting) {
    // With the defaults the gaps are 0.4, 0.32 and 0.256 seconds. After three markers the delay
    // stands at about 0.2, and the final wait is twice that.
    float delay = _levelsRevealingSettings.BaseDelayBetweenMarkersAppearing;
    for (const size_t index : waiting) {
        co_await base::Seconds(delay);
        delay *= _levelsRevealingSettings.DelayBetweenMarkersAppearingMultiplier;
        Item& item = _items[index];
        // Has to be cleared before ShouldBeShown, which refuses levels that still wait. One
        // outside the loading area gets no marker here, and TryLoad later shows it without a
        // landing.
        item.level->BuildingWaiting = int(IntroducingAnimationState::None);
        if (ShouldBeShown(item)) Show(item, index == waiting.back() ? Arrival::LandsLast : Arrival::Lands);
    }
    _context->Resolve<IPlayerManager>()->Save();
    co_await base::Seconds(delay * 2);  // until the last one has come to rest
}

// --- Taps ---

void LevelMarkerManager::OnTapPanelClicked() {
    auto* next = GetLevelMarker(_nextLevelUid);
    if (next && _context->Resolve<LocationManager>()->GetLevelStage("level6") > 0) PickInteractiveItem(*next);
}

void LevelMarkerManager::PickInteractiveItem(LevelMarkerController& marker) {
    auto* screen = IFlowActionsScreenController::Current(*_context);
    const auto level = _context->Resolve<IPlayerManager>()->CurrentLocation()->GetLevelState(marker.GetSourceUid());
    if (!screen || screen->IsFlowInProgress() || !level) return;
    // A completed level can be opened again only with the debug flag.
    if (level->Stage == int(Stage::Complete) && !_context->Resolve<GameFacts>()->flags.ZelkDebug) return;
    if (level->Type == int(LevelStateType::Lock)) {
        // A locked level can still have a badge, which then takes the tap; without one there is
        // only the sound.
        if (!marker.TryHandlePOIMarkerClick()) AudioProxy::PlaySound("GenericLockedButtonTap");
        return;
    }
    AudioProxy::PlaySound("Match3LevelButtonTap");
    // A level with a stage already is played by the player's own choice, not as the next step, and
    // the flow is set before the screen is asked to open the level.
    _context->Resolve<FlowController>()->CurrentFlow = level->Stage > 0 ? FlowType::Manual : FlowType::Level;
    screen->TryToOpenStartLevelModal(marker.GetSourceUid());
}

}  // namespace Zelk
