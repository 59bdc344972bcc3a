#pragma once

#include "engine/motion/Tween.h"
#include "meta/globe/GlobeSphere.h"
#include "meta/locations/LevelLocationManager.h"
#include "meta/sights/screen/POIBackdrop.h"
#include "meta/sights/screen/POIScreensSystem.h"
#include "ui/widgets/lists/PagedScroll.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The small earth, which turns to the chosen city.
class POIGlobe : public engine::Component {
public:
    DESCRIBED;
    base::Async<> PlayIntro();
    void GoToLocation(const LocationConfig& city);
    void InstantGoToLocation(const LocationConfig& city);

private:
    void TurnTo(GlobeAngles target, float seconds, engine::Ease ease);
    void DropPin(float delay);

    float _introCircles = 5, _introTime = 3, _locationRotTime = 1;
    base::Ref<GlobeSphere> _earth;
    base::Ref<engine::SceneObject> _pin;  // stands on the middle of the ball
    engine::Tween _tweener;
};

// A city's card on the wheel. It grows and shows more clearly the nearer it is to the middle.
class GlobePOIUIItem : public engine::Component {
public:
    DESCRIBED;
    void InitItem(const engine::SceneObject& wheel, const LocationConfig& city, const POICityPictures& pictures);
    void Refresh(bool selected);

protected:
    void OnLateUpdate() override;

private:
    static constexpr float MinScale = 0.7f, MaxScale = 1.25f, SelectedScale = 1.55f;

    float _scaleChangeDistance = 330;
    engine::Color _selectedColor, _notSelectedColor;
    base::Ref<LocalizedText> _cityNameLabel;
    base::Ref<engine::Image> _picture;
    base::Ref<engine::CanvasGroup> _name;  // holds those two

    base::Ref<const engine::SceneObject> _wheel;
    bool _selected = false;
};

// The first tab: the earth, and a wheel of its cities.
class POIGlobeScreen : public POITab {
public:
    DESCRIBED;
    void SetReadyToInitialShow() { _initialShow = true; }
    void OnShow(bool allowNavigation) override;
    void OnHide() override { _scrollRect->Settled.RemoveAll(this); }

private:
    void InitScroll();
    base::Async<> PlayIntro();
    void OnPageChanged(int page);
    void RefreshViewForLocation();
    std::string GetLocationProgress(const std::string& locationUid) const;
    void OnLocationClicked();
    const LocationConfig& Current() const { return *_visibleLocations[_page]; }

    base::Ref<POIGlobe> _globe;
    base::Ref<POIBackdrop> _backdrop;
    base::Ref<PagedScroll> _scrollRect;
    base::Ref<engine::SceneObject> _contentTr;
    base::Ref<GlobePOIUIItem> _rowTemplate;
    base::Ref<engine::CanvasGroup> _controls;  // all that waits for the intro
    base::Ref<engine::Button> _goToLocationButton;
    base::Ref<LocalizedText> _locationText, _progressText, _lockedText;
    base::Ref<engine::SceneObject> _progress;

    std::vector<LevelLocationManager::Row> _visibleLocations;
    std::vector<base::Ref<GlobePOIUIItem>> _locationItems;
    size_t _page = 0;
    bool _initialShow = false;
};

}  // namespace Zelk
