#pragma once

#include "meta/globe/GlobeCitiesList.h"
#include "meta/globe/GlobeInput.h"
#include "ui/screens/ScreensViewPresenter.h"
#include "ui/widgets/lines/TestLineAnimator.h"

namespace Zelk {

// A move from one city to the next, which the globe shows as a route.
struct EarthScreenLocationSelectionParam {
    std::string CurrentLocationUid, NewLocationUid;
    bool EnterLocation = false;
};

// The globe, and the cards of its cities. One city has the focus; a second tap on it plays it.
class EarthViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;
    base::Event<> LocationFocused;
    base::Event<const std::string&> OnLocationChanged;  // an open city has got the focus
    base::Event<> OnPlayLocation;                       // all of it is there, or the home button was tapped

    void InitLocations(std::optional<EarthScreenLocationSelectionParam> arrival);
    const std::string& CurrentlyFocusedLocation() const { return _currentlyFocusedLocation; }
    void TryToEnterFocusedCity();
    void GoHome();

    void OnTransitionStarted() override { _transitionIsHappening = true; }
    void OnTransitionCompleted() override { _transitionIsHappening = false; }

protected:
    void OnContextInitialized(IContext& context) override;
    void OnHide() override;
    void OnUpdate() override;

private:
    base::Async<> Arrive(std::optional<EarthScreenLocationSelectionParam> arrival);
    base::Async<> PlayVoiceOver();
    base::Async<> LocationUnlock(EarthScreenLocationSelectionParam move);
    std::string GetCurrentLocationUid() const;
    bool CanPlayLocation(const std::string& uid) const;
    void SetSelectedLocation(const std::string& uid);
    void ManualLocationSelectedHandler(const std::string& uid);
    void LocationSelectedHandler(const std::string& uid);
    void LocationClickedHandler(const std::string& uid);
    base::Async<> TryPlayLocation(std::string uid);
    void OnRotate(float yaw, float pitch, float inertia);
    void OnBeginIdle();
    void OnEndIdle() { _isIdle = false; }
    void OnBackPressed();

    base::Ref<Globe> _globeController;
    base::Ref<GlobeInput> _globeInput;
    base::Ref<GlobeCitiesList> _globeCitiesList;
    base::Ref<TestLineAnimator> _testLineAnimator;
    base::Ref<engine::Button> _homeButton;
    base::Ref<engine::Button> _backKey;  // is not seen; a window that is open takes the key from it
    bool IdleGlobeRotationEnabled = true, _useStaticIdleRotation = false;  // the second swings instead of spinning
    float _idleRotationSpeed = 5, _idleRotationDelay = 3, _idleRotationDelayAfterStop = 4;
    float _idleStaticRotationAmplitude = 12, _idleStaticRotationSpeed = 0.4f;
    float _zoomInLevel = 180, _locationChangeInListDelay = 0.3f, _locationEnterTime = 0.5f;
    engine::Vec2 _startSmoothTimes{0.6f, 0.6f};

    base::Ref<IContext> _services;
    std::string _currentlyFocusedLocation;
    bool _transitionIsHappening = false, _isIdle = true;
    double _lastInputTime = 0, _idleStartTime = 0;
    std::optional<std::pair<double, float>> _idleSince;  // time and yaw
};

}  // namespace Zelk
