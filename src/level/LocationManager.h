#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "level/LevelsOrderingManager.h"
#include "player/IAccountManager.h"
#include "player/ILocationManager.h"

namespace Zelk {

// The places of the player's journey. For now that is the main road alone.
class LocationManager : public base::Service, public ILocationManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    std::shared_ptr<Location> GetLocation(std::string_view uid) override;
    std::string GetLastUnlockedLocationUid() override { return LevelsOrderingManager::MainLevelPrefix; }
    std::shared_ptr<Location> GetPopupCity() override { return nullptr; }

private:
    base::Ref<IConfig> _config;
    base::Ref<IAccountManager> _accounts;
    base::Ref<LevelsOrderingManager> _ordering;
    std::weak_ptr<Player> _player;  // whose places these are
    std::shared_ptr<Location> _mainRoad;
};

}  // namespace Zelk
