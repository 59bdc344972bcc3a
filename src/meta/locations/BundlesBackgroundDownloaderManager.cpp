/*
 * Gathers bundle names from the config rows of the levels and hands them over as one list for
 * download in the background. Both triggers lead to the same check, which keeps no record of
 * earlier runs and builds its list anew. A row names its bundles outright or by patterns, which
 * are compared with all known bundle names.
 */
#include "assets/bundles/AssetBundleManager.h"
#include "config/tables/Levels.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/assets/Bundles.h"
#include "level/LevelsOrderingManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "ui/screens/IScreensManager.h"

#include <regex.h>

namespace Zelk {

// Fetches ahead what LevelBundleConfig ties to the levels that the player has passed where he is: at each change of
// screens, and when the network comes back.
class BundlesBackgroundDownloaderManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

private:
    void CheckRequiredLevelOfCurrentLocation();

    base::Ref<IContext> _context;
};
SERVICE(BundlesBackgroundDownloaderManager).After("LevelLocationManager");

// Appends the known bundles that match, aren't in the list yet and still lack something. A pattern
// that doesn't compile is logged and adds nothing.
static void AddLackingMatches(const std::string& pattern, std::vector<std::string>& names) {
    regex_t compiled;
    // Only yes or no is wanted, hence REG_NOSUB and no match array below. A match may lie anywhere
    // in the name: "city_1" also fits "city_12" unless the pattern is anchored.
    if (regcomp(&compiled, pattern.c_str(), REG_EXTENDED | REG_NOSUB) != 0)
        return BDebug::LogError(LogCat::AssetBundle, "LevelBundleConfig: '{}' is no pattern", pattern);
    for (const std::string& name : engine::Bundles::Names()) {
        const bool matches = regexec(&compiled, name.c_str(), 0, nullptr, 0) == 0;
        if (matches && std::ranges::count(names, name) == 0 && !engine::Bundles::Lacking(name).empty())
            names.push_back(name);
    }
    regfree(&compiled);
}

void BundlesBackgroundDownloaderManager::InitializeByContext(IContext& context) {
    // Kept for the callbacks below, which run after this call has returned.
    _context = &context;
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(
        this, [this](ScreenType, ScreensController*) { CheckRequiredLevelOfCurrentLocation(); });
    Connectivity::Changed.Add(this, [this](bool isReachable) {
        if (isReachable) CheckRequiredLevelOfCurrentLocation();
    });
}

void BundlesBackgroundDownloaderManager::CheckRequiredLevelOfCurrentLocation() {
    const std::string here = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    std::vector<std::string> names;
    for (const auto& [level, row] : _context->Resolve<IConfig>()->Get<LevelBundleConfig>()) {
        std::string location = LevelsOrderingManager::GetLevelLocation(level);
        // A level without a location of its own counts as main progression, so that it can be
        // compared with the player's place.
        if (location.empty()) location = LocationConstants::MainProgression;
        if (location != here || _context->Resolve<ILocationManager>()->GetLevelStage(level) < 1) continue;
        // The fixed names go in before the patterns, which then find them in the list and don't
        // add them again.
        names.insert(names.end(), row->AssetBundles.begin(), row->AssetBundles.end());
        for (const std::string& pattern : row->AssetBundles_Regex) AddLackingMatches(pattern, names);
    }
    if (!names.empty())
        _context->Resolve<AssetBundleManager>()->DownloadBundleInBackground(names, AssetBundleManager::UsualRetries);
}

}  // namespace Zelk
