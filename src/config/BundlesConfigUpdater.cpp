/*
 * Carries the bundle and atlas tables from the config into the two providers, then tells its
 * listeners.
 */
#include "config/BundlesConfigUpdater.h"

namespace Zelk {

void BundlesConfigUpdater::Initialize(IContext& context) {
    _bundleInfoProvider = context.Resolve<IBundleInfoProvider>();
    _spriteAtlasInfoProvider = context.Resolve<ISpriteAtlasInfoProvider>();
    _config = context.Resolve<IConfig>();
    // This merge raises OnMerged too, so whoever wants the first one has to be listening before
    // Initialize.
    Merge();
    _config->OnConfigUpdated.Add(this, &BundlesConfigUpdater::OnConfigUpdated);
}

void BundlesConfigUpdater::OnConfigUpdated(const ConfigUpdate& update) {
    if (update.Has<BundleIndexConfig>() || update.Has<BundleInfoConfig>() || update.Has<SpriteAtlasIndexConfig>())
        Merge();
}

void BundlesConfigUpdater::Merge() {
    _bundleInfoProvider->MergeConfigs(_config->Get<BundleIndexConfig>(), _config->Get<BundleInfoConfig>());
    _spriteAtlasInfoProvider->MergeConfig(_config->Get<SpriteAtlasIndexConfig>());
    // Last, so that listeners find both providers already up to date.
    OnMerged.Guarded();
}

}  // namespace Zelk
