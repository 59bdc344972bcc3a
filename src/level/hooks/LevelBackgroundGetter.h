#pragma once

#include "level/ICityAssetsProvider.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "ui/components/ViewUtilities.h"
#include "ui/themes/IThemeManager.h"

namespace Zelk {

// The land behind the board is that of the player's scene or city, unless an event or a season brings its own.
class LevelBackgroundGetter : public IBackgroundImageGetter {
public:
    void InitializeByContext(IContext& level) override {
        _assets = level.Resolve<ICityAssetsProvider>();
        _events = level.Resolve<GameEventMatch3ManagersCollection>();
        _themes = level.Resolve<IThemeManager>();
    }
    bool ShouldRefreshBg() override { return _events && Wanted() != _shown; }  // not between levels
    engine::Asset<engine::Template> GetPrefab() override { return _shown = Wanted(); }

private:
    engine::Asset<engine::Template> Wanted() const {
        auto themed = _events->FirstAnswer(&IGameEventMatch3Manager::Background);
        if (!themed) themed = _themes->GetThemedObject<engine::Template>(ThemePlacementId::Level_BG);
        return themed ? themed : _assets->GetGenericAsset("LevelBackgroundPrefab");
    }

    base::Ref<ICityAssetsProvider> _assets;
    base::Ref<GameEventMatch3ManagersCollection> _events;
    base::Ref<IThemeManager> _themes;
    engine::Asset<engine::Template> _shown;
};

}  // namespace Zelk
