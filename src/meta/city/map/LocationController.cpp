/*
 * Runs the map of one location: it fills the layers, loads what comes into view and moves the
 * camera to levels. Load clears the old map, sets the height and lets each registered kind add its
 * loadables, but nothing loads until InitLoadables lifts the freeze. After that every change of
 * the viewport is passed on to the markers and loadables. Camera journeys are coroutines told
 * apart by a counter, and their state also decides how long modals wait.
 */
#include "meta/city/map/LocationController.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "core/log/ClassName.h"
#include "engine/motion/Tween.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/markers/LevelMarkerManager.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"

namespace Zelk {

DESCRIBE(LocationController, BASE(engine::Component), FIELD(_mapCamera), FIELD(_levelMarkerManager),
         FIELD(_decorations), FIELD(_highlightObject), FIELD(_tapFXPrefab), FIELD(_cameraMoveEaseType));

void LocationController::OnCreate() { _mapCamera->OnViewportChanged.Add(this, &LocationController::HandleCameraMoved); }

// --- What is on the map ---

void LocationController::Load(IContext& context, const std::string& locationUid) {
    Unload();
    _context = &context;
    _locationUid = locationUid;
    float height = 0;
    if (const auto city = context.Resolve<IConfig>()->Get<LocationConfig>(locationUid)) {
        for (const auto& fragment : city->Fragments) height += ToVector2(fragment.Size).y;
    }
    // This already reports a change of the viewport, which HandleCameraMoved ignores because
    // Unload has set the freeze.
    _mapCamera->SetBoundaries(height);
    _levelMarkerManager->InitializeItems(context);
    for (const auto& kind : base::Registry<MapLoadables>::All()) base::Guard([&] { kind.entry.add(*this); });
}

void LocationController::InitLoadables() {
    _freezeLoadables = false;
    HandleCameraMoved();
}

void LocationController::Unload() {
    _freezeLoadables = true;
    // Makes a journey still under way end at its next frame. Otherwise it would go on moving the
    // camera over the next map.
    _moves++;
    _isTravelling = _isModalsBlockedUntilFirstInput = false;
    _settledAt = 0;
    _loadables.clear();
    _levelMarkerManager->ReleaseItems();
    for (const auto& layer : _decorations) layer->DestroyChildren();
}

void LocationController::HandleCameraMoved() {
    if (_freezeLoadables) return;
    const engine::Rect view = _mapCamera->Viewport();
    _levelMarkerManager->TryLoad(view);
    for (const auto& loadable : _loadables) loadable->TryLoad(view);
}

// Asks only the loadables, not the level markers. With none at all the map counts as ready.
bool LocationController::IsReady() const { return std::ranges::all_of(_loadables, &MapLoadable::IsReady); }

void LocationController::ReportWhyNotReady() const {
    std::string waiting;
    for (const auto& loadable : _loadables) {
        const MapLoadable& item = *loadable;
        if (!item.IsReady()) waiting += ClassName(typeid(item)) + " ";
    }
    if (waiting.empty()) return;
    base::LogError("WHY NOT READY: MapScreenViewPresenter: number of objects being loaded is > 0: {}", waiting);
}

// --- The camera ---

// What it aims at stands a little below the middle, so that more is seen of the way ahead.
float LocationController::CameraHeightFor(const std::string& levelUid, bool onWonder) const {
    constexpr float focusYOffsetFromCenterRatio = 0.1f;
    const auto config = _context->Resolve<IConfig>();
    const auto marker = config->Get<LevelViewConfig>(levelUid);
    // A level without a marker in the config stands for height 0, the foot of the map.
    engine::Vec2 place = marker ? ToVector2(marker->Position) : engine::Vec2{};
    for (const auto& [uid, wonder] : config->Get<MapPlaceableConfig>()) {
        const bool isItsWonder = marker && onWonder && wonder->LevelUid == levelUid && !wonder->Fake;
        // A wonder at exactly (0, 0) counts as having no place, and the marker's place is kept.
        if (isItsWonder && ToVector2(wonder->Position) != engine::Vec2{}) place = ToVector2(wonder->Position);
    }
    if (_context->Resolve<ILockManager>()->IsLevelMarkerUILocked()) return place.y;
    // With a view 1000 high and a marker at 3000, the camera goes to 3100, so the marker stands
    // 100 below the middle. While the marker UI is locked, it stands in the middle itself.
    return place.y + _mapCamera->Viewport().height * focusYOffsetFromCenterRatio;
}

void LocationController::FocusOnLevel(const std::string& levelUid, bool onWonder) {
    _mapCamera->FocusOnPosition(CameraHeightFor(levelUid, onWonder));
}

std::string LocationController::TargetOf(const MoveToLevelSettings& settings) const {
    if (!settings.ShouldLockByHighestAvailalbeToPlayLevel) return settings.LevelUid;
    const auto location = _context->Resolve<IPlayerManager>()->CurrentLocation();
    const bool isPassed = location->GetLevelStage(settings.LevelUid) > 0;
    return isPassed ? settings.LevelUid : LevelSelectionHelper::GetHighestNonPassedLevel(*location);
}

base::Async<std::string> LocationController::MoveToLevel(MoveToLevelSettings settings) {
    constexpr float longestWaitAfterComplete = 5, slowest = 0.01f;
    const std::string target = TargetOf(settings);
    // Leaves before any state is touched, so a journey already under way goes on undisturbed.
    if (target.empty()) co_return target;
    // The newest number owns the camera and the flags. Whoever finds another number after a wait
    // has been replaced.
    const unsigned move = ++_moves;
    _isTravelling = true;
    _isModalsBlockedUntilFirstInput = settings.ShouldBlockModalsByUserInput;
    _mapCamera->ZoomEnd();

    const float from = _mapCamera->Position();
    // Limited to what the camera can reach, so that the time is reckoned for the way it really
    // goes, and it does not seem to stand still at the edge while the journey lasts.
    const float to = _mapCamera->Reachable(CameraHeightFor(target, settings.IsFocusingOnWonder));
    // A multiplier of 0.01 or less counts as 1, which also keeps the division below from one by
    // zero.
    const float speed = settings.FocusingSpeedMultiplier > slowest ? settings.FocusingSpeedMultiplier : 1;
    // With a FocusingTime of 2, half a map width takes 1 second, and a whole width or more takes
    // 2. A multiplier of 2 halves both.
    const float duration = settings.FocusingTime * std::min(1.0f, std::abs(to - from) / MapWidth) / speed;
    for (float time = 0; time < duration; time += base::Clock::Delta()) {
        _mapCamera->FocusOnPosition(engine::Lerp(from, to, _cameraMoveEaseType.AtShare(time / duration)));
        co_await base::NextFrame();
        // _isTravelling is left alone here: it now belongs to the newer move, or Unload has
        // cleared it.
        if (move != _moves) co_return target;
    }
    // The loop stops short of the full share, and does not run at all for a way of no length, so
    // the end is set exactly.
    _mapCamera->FocusOnPosition(to);
    _isTravelling = false;
    // The caller gets its answer without this wait. Only IsMoveToLevelInProgress stays true for
    // it, and for 5 seconds at most.
    _settledAt = base::Clock::Time() + std::min(settings.WaitAfterComplete, longestWaitAfterComplete);
    if (settings.ShouldShowFX) {
        // The last journey's highlight goes first, so that they do not pile up. Without a marker
        // for the target there is no new one.
        if (_currentLevelHighlightingObject) _currentLevelHighlightingObject->Destroy();
        _currentLevelHighlightingObject = Highlight(_tapFXPrefab, target);
    }
    co_return target;
}

bool LocationController::IsMoveToLevelInProgress() const {
    if (IgnoreMoveToLevelInProgress) return false;
    // Three reasons in turn: the player has yet to touch the map, the camera is on its way, or it
    // has arrived but the wait is not over.
    return _isModalsBlockedUntilFirstInput || _isTravelling || base::Clock::Time() < _settledAt;
}

engine::SceneObject* LocationController::Highlight(const engine::Asset<engine::Template>& look,
                                                   const std::string& levelUid) const {
    auto* marker = _levelMarkerManager->GetLevelMarker(levelUid);
    if (!marker) return nullptr;
    engine::SceneObject& highlight = look->Instantiate(&marker->Owner());
    highlight.MoveToBack();
    return &highlight;
}

void LocationController::HighlightBriefly(const std::string& levelUid) {
    constexpr float seconds = 3;
    if (auto* highlight = Highlight(_highlightObject, levelUid)) {
        engine::Tween::Wait(seconds).OnComplete(highlight, &engine::SceneObject::Destroy);
    }
}

}  // namespace Zelk
