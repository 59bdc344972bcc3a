#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "level/ILockManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

// Knows one kind of lock, the only one so far: that which opens when a level is passed.
class LevelLockManager : public base::Service, public ILockManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    bool IsLocked(std::string_view uid, LockItemType type) const override;
    std::string GetLockingLevel(std::string_view uid, LockItemType type) const override;

private:
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
};

}  // namespace Zelk
