#include "backend/account/AccountManager.h"

#include "core/context/Services.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"

namespace Zelk {

SERVICE(AccountManager, IAccountManager, IPlayerKeeper);

void AccountManager::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _device = context.Resolve<MultiDevice>();
    _localGameSave = context.Resolve<LocalGameSave>();
    _profile = context.Resolve<Zelk::Profile>();
    LoadAccount();
}

void AccountManager::LoadAccount() {
    _player = std::make_shared<Player>(_localGameSave->Load(UserId()));
    MigratePlayerProgress(*_player, *_config);
    _profile->Set(&ProfileDataModel::Uid, UserId());
    CheckDefaultAvatar();
    CheckDisplayName();
}

void AccountManager::ValidatePlayerState(Player& player) { UpdateMetagameProgression(player); }

}  // namespace Zelk
