/*
 * Offers the city's map to the flow and the screen's controller, as parts to work with and as
 * holds that restrain it. A caller takes a hold, plays its step and drops the hold; the screen
 * notices on its next late update. Fireworks need no such care, as they hide themselves after a
 * set time.
 */
#pragma once

#include "engine/ui/CanvasPart.h"
#include "meta/city/map/BuildingsView.h"
#include "meta/city/map/LocationController.h"
#include "meta/city/map/MapInputProcessor.h"
#include "meta/city/wonders/WonderMapPresenter.h"
#include "ui/animators/FireworkController.h"
#include "ui/screens/ScreensViewPresenter.h"

namespace Zelk {

// A city's map. Its markers, its wonders and its scrolling are there whenever nothing holds them back.
class MapScreenViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;

    float CTADelay = 3;

    // Dereferences the context, so the screen must have one by then.
    void LoadLocation(const std::string& locationUid);
    LocationController& Map() const { return *_locationController; }
    BuildingsView& Buildings() const { return *_buildingsView; }
    WonderMapPresenter& Wonders() const { return *_wonderMapPresenter; }

    // Holds add up, and scrolling returns only when the last is gone. The result must be kept in a
    // variable, or the hold ends at once.
    base::Hold LockScroll() { return _scrollLocks.Take("scroll"); }
    base::Hold HideMarkers() { return _markerHiders.Take("markers"); }
    base::Hold HideWondersUI() { return _wonderHiders.Take("wonders"); }
    // For a show: the HUD is away, the map stands, and no tap reaches anything on it.
    base::Hold TakeScreen() { return _shows.Take("show"); }

    void ShowWonderFirework() { ShowFor(*_placeableFireworkHolder, _fireworksLength, _wonderFireworkEnd); }
    void ShowLevelsFirework() { ShowFor(*_levelsFirework, _levelsFireworkLength, _levelsFireworkEnd); }

    bool IsReady() const override { return _locationController->IsReady() && _cityView->IsReady(); }
    void ReportWhyNotReady() const override;

protected:
    void OnShow() override;
    void OnHide() override;
    void OnLateUpdate() override;

private:
    void ShowFor(FireworkController& firework, float seconds, engine::Tween& end);
    void UpdateMarkers();
    void UpdateHud();

    base::Ref<LocationController> _locationController;
    base::Ref<MapInputProcessor> _inputProcessor;
    base::Ref<CityView> _cityView;
    base::Ref<BuildingsView> _buildingsView;
    base::Ref<WonderMapPresenter> _wonderMapPresenter;
    std::vector<base::Ref<engine::CanvasGroup>> _markerLayers;
    base::Ref<engine::SceneObject> _clickableOverlay;
    base::Ref<FireworkController> _placeableFireworkHolder, _levelsFirework;
    float _fireworksLength = 5, _levelsFireworkLength = 2, _markersFadeTime = 0.2f;

    base::Holds _scrollLocks, _markerHiders, _wonderHiders, _shows;
    // Filled exactly while this screen hides the HUD, which is how UpdateHud knows what it has
    // already done.
    base::Hold _noHud;
    // Separate, so that showing one firework does not cancel the hiding of the other.
    engine::Tween _wonderFireworkEnd, _levelsFireworkEnd;
    // Read once in OnShow, so a lock that changes meanwhile counts from the next showing.
    bool _isWondersUILocked = false;
};

}  // namespace Zelk
