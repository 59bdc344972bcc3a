#pragma once

#include "base/Object.h"
#include "config/IConfig.h"
#include "config/tables/Bundles.h"
#include "core/context/IContext.h"

namespace Zelk {

// Those who know where an asset is to be had, as far as the tables go.
class IBundleInfoProvider {
public:
    virtual ~IBundleInfoProvider() = default;
    virtual void MergeConfigs(ConfigDict<BundleIndexConfig> index, ConfigDict<BundleInfoConfig> bundles) = 0;
};
class ISpriteAtlasInfoProvider {
public:
    virtual ~ISpriteAtlasInfoProvider() = default;
    virtual void MergeConfig(ConfigDict<SpriteAtlasIndexConfig> atlases) = 0;
};

// Hands them the server's three bundle tables: at start, and whenever one of these changes.
class BundlesConfigUpdater : public base::Service {
public:
    void Initialize(IContext& context);

    // After each merge. Whoever holds assets starts anew then, so that none is served from a bundle that is out of
    // date.
    base::Event<> OnMerged;

private:
    void OnConfigUpdated(const ConfigUpdate& update);
    void Merge();

    base::Ref<IConfig> _config;
    base::Ref<IBundleInfoProvider> _bundleInfoProvider;
    base::Ref<ISpriteAtlasInfoProvider> _spriteAtlasInfoProvider;
};

}  // namespace Zelk
