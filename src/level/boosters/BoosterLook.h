#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "core/text/ILocalizationManager.h"
#include "level/LevelsOrderingManager.h"
#include "level/hud/BoostButton.h"
#include "logic/locks/ILockManager.h"
#include "player/IBoosterManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

// What the player has of a booster, ready to be shown: before a level and in it.
class BoosterLook {
public:
    BoosterLook() = default;
    explicit BoosterLook(IContext& context);

    // A locked one shows as locked even if the player has been given some, unless they may be used already.
    BoosterViewData Of(const std::string& uid, bool ownedIsOpen) const;
    // How many levels it takes from that one until it opens.
    std::string LockedText(const std::string& uid, const std::string& levelUid) const;

private:
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IBoosterManager> _boosterManager;
    base::Ref<ILockManager> _locks;
    base::Ref<LevelsOrderingManager> _ordering;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
