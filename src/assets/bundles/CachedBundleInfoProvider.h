#pragma once

#include "config/BundlesConfigUpdater.h"

namespace Zelk {

// Decides, bundle by bundle, whether the index that came with the game holds or the server's tables do, and tells the
// engine. From then on engine::Bundles answers for both. Rows of the server's index are named "view/shop/Shop".
class CachedBundleInfoProvider : public base::Service, public IBundleInfoProvider, public ISpriteAtlasInfoProvider {
public:
    void MergeConfigs(ConfigDict<BundleIndexConfig> index, ConfigDict<BundleInfoConfig> bundles) override;
    void MergeConfig(ConfigDict<SpriteAtlasIndexConfig> atlases) override { _atlases = std::move(atlases); }
    // Once all three tables are merged.
    void Apply();

private:
    std::string GetAtlasForSprite(const std::string& sprite) const;

    ConfigDict<BundleIndexConfig> _index;
    ConfigDict<BundleInfoConfig> _bundles;
    ConfigDict<SpriteAtlasIndexConfig> _atlases;
};

}  // namespace Zelk
