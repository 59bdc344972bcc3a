#pragma once

#include "base/Hold.h"
#include "core/context/IContext.h"
#include "engine/motion/Curve.h"
#include "engine/scene/Template.h"
#include "meta/city/map/MapCamera.h"
#include "meta/city/map/MapLoadable.h"

namespace Zelk {

class LevelMarkerManager;

struct MoveToLevelSettings {
    std::string LevelUid;
    bool IsFocusingOnWonder = false;                       // on the level's wonder instead of its marker
    bool ShouldShowFX = false;                             // the marker is highlighted at the end
    bool ShouldLockByHighestAvailalbeToPlayLevel = false;  // a level that is not passed stands for the next to play
    bool ShouldBlockModalsByUserInput = false;             // they wait until the player touches the map
    float FocusingTime = 2;                                // for a way as long as the map is wide, or longer
    float FocusingSpeedMultiplier = 1;
    float WaitAfterComplete = 0;  // modals wait so much longer
};

// The map of one city: its layers, all that is loaded onto them, and the journeys of its camera.
class LocationController : public engine::Component {
public:
    DESCRIBED;

    // --- For its screen ---
    void Load(IContext& context, const std::string& locationUid);
    void InitLoadables();  // once the camera is where it begins; from then on they follow it
    void Unload();
    bool IsReady() const;
    void ReportWhyNotReady() const;
    LevelMarkerManager& Markers() const { return *_levelMarkerManager; }

    // --- For what is on it ---
    IContext& Context() const { return *_context; }
    const std::string& LocationUid() const { return _locationUid; }
    // Depth 0 to 3, from back to front. Local positions there are map units; its children go with the showing.
    engine::SceneObject& Decorations(int depth) const { return *_decorations.at(size_t(depth)); }
    template <class T, class... Arguments>
    T& AddLoadable(Arguments&&... arguments) {
        return static_cast<T&>(*_loadables.emplace_back(std::make_unique<T>(std::forward<Arguments>(arguments)...)));
    }

    // --- The camera ---
    MapCamera& Camera() const { return *_mapCamera; }
    void FocusOnLevel(const std::string& levelUid, bool onWonder = false);
    // Always ends, with the level at which it aimed: also without one, and when another move takes its place.
    base::Async<std::string> MoveToLevel(MoveToLevelSettings settings);
    bool IsTravelling() const { return _isTravelling; }
    void HighlightBriefly(const std::string& levelUid);

    // --- What modals wait for ---
    bool IgnoreMoveToLevelInProgress = false;
    bool IsMoveToLevelInProgress() const;
    void UnblockModals() { _isModalsBlockedUntilFirstInput = false; }
    base::Hold HoldCoinsFlight() { return _coinsFlights.Take("coins"); }
    bool IsCoinsFlightActive() const { return _coinsFlights.Any(); }

private:
    void OnCreate() override;
    void HandleCameraMoved();
    float CameraHeightFor(const std::string& levelUid, bool onWonder) const;
    std::string TargetOf(const MoveToLevelSettings& settings) const;
    engine::SceneObject* Highlight(const engine::Asset<engine::Template>& look, const std::string& levelUid) const;

    base::Ref<MapCamera> _mapCamera;
    base::Ref<LevelMarkerManager> _levelMarkerManager;
    std::vector<base::Ref<engine::SceneObject>> _decorations;
    engine::Asset<engine::Template> _highlightObject, _tapFXPrefab;
    engine::Curve _cameraMoveEaseType = engine::Ease::InOutSine;

    base::Ref<IContext> _context;
    std::string _locationUid;
    std::vector<std::unique_ptr<MapLoadable>> _loadables;
    base::Ref<engine::SceneObject> _currentLevelHighlightingObject;
    base::Holds _coinsFlights;
    unsigned _moves = 0;
    double _settledAt = 0;
    bool _freezeLoadables = true, _isTravelling = false, _isModalsBlockedUntilFirstInput = false;
};

}  // namespace Zelk
