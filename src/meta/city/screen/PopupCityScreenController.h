#pragma once

#include "meta/city/screen/MapScreenViewPresenter.h"
#include "meta/flow/FlowActionsScreenController.h"

namespace Zelk {

class POIMarkerController;
class PopupCity;

// The map of the pop-up city, for as long as its event lasts.
class PopupCityScreenController : public ControllerOf<MapScreenViewPresenter, FlowActionsScreenController> {
public:
    MapScreenViewPresenter& MapView() const { return View(); }

    // Both always end. While a tutorial has the screen the camera stays where it is.
    base::Async<std::string> MoveToLevel(MoveToLevelSettings settings);
    base::Async<std::string> MoveToNextWonder();
    // The start window opens when the camera is there, or at once if it cannot go.
    void MoveToLevelAndOpenStartLevelModal(MoveToLevelSettings settings, std::string tag = {});
    void ReturnToMapScreen();

    base::Async<> PlayLevelEffects(Flow& flow) override;
    bool IsPostFxFlowAvailable() const override;
    float CTADelay() const override { return View().CTADelay; }
    void DisposeContext() override;

protected:
    void OnShow() override;
    void OnTransitionCompleted() override;
    void OnHide() override;

private:
    // These belong to one showing.
    static base::Async<> WatchEvent(base::Object& showing, PopupCityScreenController* screen);
    static base::Async<> WatchConnection(base::Object& showing, PopupCityScreenController* screen);
    static base::Async<> LeaveUnlessItReturns(base::Object& showing, PopupCityScreenController* screen);
    static base::Async<> TravelAndOffer(base::Object& showing, PopupCityScreenController* screen,
                                        MoveToLevelSettings settings, std::string tag);
    void EndShowing();
    void OnPoiMarkerClicked(POIMarkerController& badge);

    base::Ref<PopupCity> _city;
    std::unique_ptr<base::Object> _showing;
    ScreenType _previousMapScreen = ScreenType::None;
    bool _hasCity = false;
};

}  // namespace Zelk
