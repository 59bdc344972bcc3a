/*
 * Takes the pending request when the sights screen opens and chooses the first tab from it. A
 * sight is tried first, then a city, and the globe is what remains; each attempt returns false to
 * pass the request on. The uids are handed to POIScreensSystem before its SwitchScreen, as the
 * tabs and the navigation bar read them from there. Two play script steps lead to the same screen
 * through POIManager.
 */
#include "core/context/GameHooks.h"
#include "core/log/BDebug.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Backdrops.h"
#include "meta/sights/POIManager.h"
#include "meta/sights/screen/POIGlobeScreen.h"
#include "ui/audio/AudioProxy.h"
#include "ui/images/ImageContentCacheSystem.h"
#include "ui/screens/ScreensController.h"

namespace Zelk {

class POIScreenViewPresenter : public ScreensViewPresenter {
public:
    DESCRIBED;
    void DisposeResources() override {
        ScreensViewPresenter::DisposeResources();
        for (const char* atlas : {"sights", "sight_cities"}) engine::Backdrops::FreeAtlas(atlas);
    }

    base::Ref<POIScreensSystem> _poiScreensSystem;
    base::Ref<POIGlobeScreen> _poiGlobeScreen;
};
DESCRIBE(POIScreenViewPresenter, BASE(ScreensViewPresenter), FIELD(_poiScreensSystem), FIELD(_poiGlobeScreen));

// Opens the tab that the request asks for: its sight, else its city, else the globe.
class POIScreenController : public BaseScreensController<POIScreenViewPresenter> {
protected:
    void OnShow() override;
    void OnTransitionCompleted() override { AudioProxy::PlayMusic("Main"); }
    void OnHide() override;

private:
    POIScreensSystem& System() const { return *View()._poiScreensSystem; }
    bool TryOpenEntity(const POIScreenParameter& request);
    bool TryOpenLocation(const POIScreenParameter& request);
};
SCREEN(POIScreen, POIScreenController);

void POIScreenController::OnShow() {
    ScreensController::OnShow();
    const auto request = Context->Resolve<PoiParameterStack>()->PopParameter();
    // Init forgets the former city, sight and trail, so it has to come before the attempts below,
    // which set them anew.
    System().Init(*Context, request);
    if (request && (TryOpenEntity(*request) || TryOpenLocation(*request))) return;
    // The flag is set on this path alone: a screen opened on a city or sight plays no intro when
    // the player later goes up to the globe.
    View()._poiGlobeScreen->SetReadyToInitialShow();
    System().SwitchScreen(POIScreenType::Globe);
}

void POIScreenController::OnHide() {
    // After Exit the tab is already hidden and this call finds nothing more to hide. On other ways
    // out it stops the tab's work before the pictures are dropped.
    System().HideTab();
    Context->Resolve<ImageContentCacheSystem>()->CleanRamCacheForTag(POIScreensSystem::PictureTag);
}

bool POIScreenController::TryOpenEntity(const POIScreenParameter& request) {
    if (request.PoiEntityUid.empty()) return false;
    const auto entity = Context->Resolve<POIManager>()->GetEntity(request.PoiEntityUid);
    // An unknown sight is logged but not fatal, for the request may still name a city.
    if (!entity) BDebug::LogError(LogCat::Poi, "TryOpenEntity: entity {} not found", request.PoiEntityUid);
    // A gallery opens whether or not the sight was visited. SwitchScreen keeps the Entity type
    // here because Init has stored the same request.
    if (entity && request.AsGallery) {
        System().SetEntityUid(entity->Uid());
        System().SwitchScreen(POIScreenType::Entity);
        return true;
    }
    // A new one is first revealed on its city's page.
    if (!entity || (!entity->IsVisited() && entity->IsConnectedToLocation())) return false;
    // An unvisited sight of a city does not get this far: a request for paris_louvre alone returns
    // false above, and TryOpenLocation then opens Paris.
    System().SetEntityUid(entity->Uid());
    System().SwitchScreen(POIScreenType::Zereruvorev, false, request.HideEntityText);
    return true;
}

bool POIScreenController::TryOpenLocation(const POIScreenParameter& request) {
    std::string uid = request.LocationUid;
    const auto entity = Context->Resolve<POIManager>()->GetEntity(request.PoiEntityUid);
    // A city named in the request wins over the sight's own.
    if (uid.empty() && entity) uid = entity->LocationUid();
    if (uid.empty()) return false;
    // This leaves the system without a current sight; the requested one can still be read from
    // InitialScreenParameter.
    System().SetLocationUid(uid);
    System().SwitchScreen(POIScreenType::Location);
    return true;
}

// "sights" opens the globe, "sights paris" a city, "sights paris_louvre" a sight. "gallery paris_louvre"
// shows the sight's posts side by side.
static void AddSightSteps(IContext& game) {
    engine::PlayScript::Add("sights", [sights = game.Resolve<POIManager>()](engine::App&, const std::string& uid) {
        // The word is tried as a sight first, and anything else is passed on as a city. A request
        // with both uids empty ends at the globe.
        if (sights->GetEntity(uid)) return sights->ShowSight(uid);
        sights->ShowScreen(POIScreenParameter{.LocationUid = uid, .PoiEntityUid = ""});
    });
    engine::PlayScript::Add("gallery", [sights = game.Resolve<POIManager>()](engine::App&, const std::string& uid) {
        sights->ShowGallery(uid);
    });
}
GAME_HOOK(PlayerReady, Features, AddSightSteps);

}  // namespace Zelk
