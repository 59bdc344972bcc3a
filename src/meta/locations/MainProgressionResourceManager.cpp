#include "assets/IBundleDownloader.h"
#include "config/tables/System.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "engine/assets/Bundles.h"
#include "player/ILocationManager.h"
#include "ui/screens/ISpecializedResourceManager.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

// Before the player comes home, fetches the bundles with the levels of his tier and of the next.
class MainProgressionResourceManager : public base::Service, public ISpecializedResourceManager {
public:
    void Init(IContext& playerContext) {
        if (!_context) playerContext.Resolve<ScreensManager>()->AddResourceManager(this);
        _context = &playerContext;
    }
    base::Async<> TryReload(std::string screenName, ScreenType screen) override;
    bool IsRequired() const override { return false; }  // a failed download must not keep the player from home

private:
    std::vector<std::string> MissingBundles() const;

    base::Ref<IContext> _context;
};
SERVICE(MainProgressionResourceManager);

static void JoinLevelBundles(IContext& context) { context.Resolve<MainProgressionResourceManager>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Features, JoinLevelBundles);

// A tier that the index does not know has no levels yet, or they came with the game.
std::vector<std::string> MainProgressionResourceManager::MissingBundles() const {
    const auto system = _context->Resolve<IConfig>()->TryGetDefaultFromDictionary<SystemConfig>();
    const int levelsPerTier = system && system->LevelsPerConfig > 0 ? system->LevelsPerConfig : 50;
    const int passed = _context->Resolve<ILocationManager>()->MainProgression()->BronzeLevelsPassedNumber();
    const int first = passed - passed % levelsPerTier + 1;
    std::vector<std::string> missing;
    for (const int level : {first, first + levelsPerTier}) {
        const std::string name = "downloadable/main/levels/ab_l_" + std::to_string(level);
        if (engine::Bundles::Find(name) && !engine::Bundles::IsPresent(name)) missing.push_back(name);
    }
    return missing;
}

base::Async<> MainProgressionResourceManager::TryReload(std::string, ScreenType screen) {
    if (!_context || screen != ScreenType::EpisodeScreen) co_return;
    const auto downloader = _context->Find<IBundleDownloader>();
    const auto missing = MissingBundles();
    if (!downloader || missing.empty()) co_return;
    const auto download = downloader->DownloadBundleInBackground(missing, 2);
    while (!download.IsDone() && Connectivity::Reachable) {
        co_await base::Progress(download.GetProgress());
        co_await base::NextFrame();
    }
}

}  // namespace Zelk
