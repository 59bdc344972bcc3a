#include "assets/bundles/AssetBundleManager.h"
#include "assets/bundles/LocationBundleManager.h"
#include "base/Patience.h"
#include "config/tables/Map.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

// A scene that is not on the device never keeps anybody from playing: until it is, the latest one that is here stands
// in for it, at home and behind the levels. Only the loading screen waits for it, while there is a connection.
class SceneDownloads : public base::Service, public ISpecializedResourceManager {
public:
    void Init(IContext& playerContext) {
        if (!_context) playerContext.Resolve<ScreensManager>()->AddResourceManager(this);
        _context = &playerContext;
    }
    base::Async<> TryReload(std::string, ScreenType) override { return Prepare(*this, this); }
    bool IsRequired() const override { return false; }

private:
    static base::Async<> Prepare(base::Object& owner, SceneDownloads* downloads);
    std::string LatestPresentSceneUpTo(const std::string& sceneUid) const;

    base::Ref<IContext> _context;
};
SERVICE(SceneDownloads).After("CityResourceManager");

static void JoinSceneDownloads(IContext& context) { context.Resolve<SceneDownloads>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Downloads, JoinSceneDownloads);  // before the one that loads the scene

base::Async<> SceneDownloads::Prepare(base::Object&, SceneDownloads* downloads) {
    IContext& context = *downloads->_context;
    const auto scenes = context.Resolve<EpisodicScenesManager>();
    const auto locations = context.Resolve<LocationBundleManager>();
    const std::string scene = scenes->CurrentScene();
    scenes->StandIn.clear();
    if (!locations->NeedsDownload(scene)) co_return;

    locations->TryLoadSingleLocationBundles(scene);
    if (context.Resolve<IScreensManager>()->LeftScreen() == ScreenType::LoadingScreen) {
        const auto download =
            context.Resolve<AssetBundleManager>()->Load(locations->GetBundleNamesListFor(scene), LoadPriority::High);
        base::Patience patience("the scene " + scene, 20);
        while (!download.IsDone() && Connectivity::Reachable && patience.Lasts()) {
            co_await base::Progress(download.GetProgress());
            co_await base::NextFrame();
        }
    }
    if (locations->NeedsDownload(scene)) scenes->StandIn = downloads->LatestPresentSceneUpTo(scene);
}

std::string SceneDownloads::LatestPresentSceneUpTo(const std::string& sceneUid) const {
    std::string latest = IEpisodicScenesManager::DefaultEpisodicScene;
    for (const auto& scene : _context->Resolve<IEpisodicScenesManager>()->OrderedScenes()) {
        if (scene->Uid == sceneUid) break;
        if (!_context->Resolve<LocationBundleManager>()->NeedsDownload(scene->Uid)) latest = scene->Uid;
    }
    return latest;
}

}  // namespace Zelk
