#pragma once

#include "level/ICityAssetsProvider.h"
#include "ui/components/ViewUtilities.h"

namespace Zelk {

// The land behind the board is that of the player's scene or city.
class PlaceBackgroundImageGetter : public IBackgroundImageGetter {
public:
    void InitializeByContext(IContext& context) override { _assets = context.Resolve<ICityAssetsProvider>(); }
    bool ShouldRefreshBg() override { return Wanted() != _shown; }
    engine::Asset<engine::Template> GetPrefab() override { return _shown = Wanted(); }

private:
    engine::Asset<engine::Template> Wanted() const { return _assets->GetGenericAsset("LevelBackgroundPrefab"); }

    base::Ref<ICityAssetsProvider> _assets;
    engine::Asset<engine::Template> _shown;
};

}  // namespace Zelk
