/*
 * Keeps the map's screen in step with whatever holds it back, by working out its state anew on
 * each late update. Others take holds on the scrolling, the markers, the wonders or the whole
 * screen; OnLateUpdate reads these together with the modals and the camera, and sets input,
 * overlay, markers and HUD to match. OnShow connects the screen to input and HUD, LoadLocation
 * fills it with one city, and OnHide undoes both.
 */
#include "meta/city/screen/MapScreenViewPresenter.h"

#include "base/Clock.h"
#include "hud/frame/GenericHudManager.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/PopupCity.h"
#include "ui/modals/IModalsManager.h"
#include "ui/views/ModalsType.h"

namespace Zelk {

DESCRIBE(MapScreenViewPresenter, BASE(ScreensViewPresenter), FIELD(CTADelay), FIELD(_locationController),
         FIELD(_inputProcessor), FIELD(_cityView), FIELD(_buildingsView), FIELD(_wonderMapPresenter),
         FIELD(_markerLayers), FIELD(_clickableOverlay), FIELD(_placeableFireworkHolder), FIELD(_levelsFirework),
         FIELD(_fireworksLength), FIELD(_levelsFireworkLength), FIELD(_markersFadeTime));

void MapScreenViewPresenter::OnShow() {
    ScreensViewPresenter::OnShow();
    Context->Resolve<IInputManager>()->SetProcessor(_inputProcessor.Get());
    Context->Resolve<PopupCity>()->SetLocationController(_locationController.Get());
    Context->Resolve<GenericHudManager>()->HudShown.Add(this, [this](bool isShown) {
        if (!isShown) Map().UnblockModals();
    });
    _inputProcessor->Touched.Add(_locationController.Get(), &LocationController::UnblockModals);
    _isWondersUILocked = Context->Resolve<ILockManager>()->IsInterfaceLocked("wondersui");
}

void MapScreenViewPresenter::LoadLocation(const std::string& locationUid) {
    _locationController->Load(*Context, locationUid);
    _cityView->Init(*Context, locationUid);
    _wonderMapPresenter->Setup(*Context);
}

// The screen is kept, but nothing of the city: the next showing may be of another, or of another player's.
void MapScreenViewPresenter::OnHide() {
    // The context may be gone by now; what the city has loaded must be released even so.
    if (Context) {
        Context->Resolve<IInputManager>()->RemoveProcessor(_inputProcessor.Get());
        Context->Resolve<GenericHudManager>()->HudShown.RemoveAll(this);
    }
    // This hold is a member and would outlast the showing, leaving the HUD hidden on the next
    // screen.
    _noHud.LetGo();
    _locationController->Unload();
    _cityView->DisposeResources();
    _wonderMapPresenter->Clear();
    _placeableFireworkHolder->HideFirework();
    _levelsFirework->HideFirework();
    ScreensViewPresenter::OnHide();
}

void MapScreenViewPresenter::ReportWhyNotReady() const {
    _locationController->ReportWhyNotReady();
    _cityView->ReportWhyNotReady();
}

void MapScreenViewPresenter::ShowFor(FireworkController& firework, float seconds, engine::Tween& end) {
    // An earlier wait would hide the new firework too soon: shown again after 4 of its 5 seconds,
    // it would vanish 1 second later.
    end.Kill();
    firework.ShowFirework();
    end = engine::Tween::Wait(seconds).OnComplete(&firework, &FireworkController::HideFirework);
}

void MapScreenViewPresenter::OnLateUpdate() {
    if (!Context) return;
    const bool isCovered = Context->Resolve<IModalsManager>()->IsShowingAModal();
    const bool stands = _scrollLocks.Any() || _shows.Any() || Map().IsTravelling() || isCovered;
    stands ? _inputProcessor->LockInput() : _inputProcessor->UnlockInput();
    _clickableOverlay->SetActive(_shows.Any());
    _wonderMapPresenter->ShowWonders(!_wonderHiders.Any() && !_isWondersUILocked);
    UpdateMarkers();
    UpdateHud();
}

// They stay under the start window, which belongs to one of them.
void MapScreenViewPresenter::UpdateMarkers() {
    const auto modals = Context->Resolve<IModalsManager>();
    const bool isCovered = modals->IsShowingAModal() && !modals->IsShowingModal(ModalsType::LevelStart);
    const bool areShown = !isCovered && !_markerHiders.Any();
    // At a delta of 0.02 and a fade time of 0.2 the step is 0.1, so a full fade takes ten frames.
    // Touches switch at once, without waiting for it.
    const float step = base::Clock::Delta() / _markersFadeTime;
    for (const auto& layer : _markerLayers) {
        layer->alpha = engine::Clamp01(layer->alpha + (areShown ? step : -step));
        layer->catchesTouches = areShown;
    }
}

void MapScreenViewPresenter::UpdateHud() {
    const auto hud = Context->Resolve<GenericHudManager>();
    const MapCamera& camera = Map().Camera();
    const bool isAway = _shows.Any() || camera.IsZoomedByPlayer();
    // Acts only when wish and hold differ, so Hide is not called every frame. Assigning an empty
    // hold brings the HUD back.
    if (isAway != bool(_noHud)) _noHud = isAway ? hud->Hide("city map") : base::Hold();
    if (camera.IsDraggedFast()) hud->TemporaryHide(false, false);
}

}  // namespace Zelk
