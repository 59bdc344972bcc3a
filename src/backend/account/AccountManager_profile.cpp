// The name, the picture and the help count of the public profile.
#include "backend/account/AccountManager.h"
#include "base/Random.h"
#include "config/tables/Social.h"
#include "core/device/DefaultAvatars.h"
#include "player/Player.h"

namespace Zelk {

namespace {

// Not the game's shared generator: a seed gives the same game to a new player and to a known one.
template <class List>
std::string AnyOf(const List& list) {
    return std::string(list[base::Random().Range(0, int(list.size()))]);
}

}  // namespace

void AccountManager::CheckDefaultAvatar() {
    if (_profile->Avatar().empty()) _profile->Set(&ProfileDataModel::Avatar, AnyOf(DefaultAvatars));
}

// The player has not chosen this name, so that of a social network may still replace it.
void AccountManager::CheckDisplayName() {
    if (!_profile->DisplayName().empty()) return;
    const auto names = _config->GetDefault<DefaultNamesConfig>();
    if (names->FirstWord.empty() || names->SecondWord.empty()) {
        return base::LogError("DefaultNamesConfig {} Word column is missing, display name will not be generated",
                              names->FirstWord.empty() ? "First" : "Second");
    }
    _profile->Set(&ProfileDataModel::DisplayName, AnyOf(names->FirstWord) + AnyOf(names->SecondWord));
}

void AccountManager::ChangeNameAndAvatar(std::string newAvatar, std::string newDisplayName) {
    const std::string oldAvatar = _profile->Avatar();
    _profile->ChangeNameAndAvatar(newAvatar.empty() ? oldAvatar : newAvatar,
                                  newDisplayName.empty() ? _profile->DisplayName() : newDisplayName);
    if (_profile->Avatar() != oldAvatar) OnAvatarChanged.Guarded();
    UpdateRemoteUserProfileIfNeeded();
}

void AccountManager::IncrementHelpCount(int amount) {
    auto& record = _player->PlayerDO();
    record.HelpCount += amount;
    record.Stats->TotalHelpsMadeCount += amount;
    _profile->Set(&ProfileDataModel::HelpCount, record.HelpCount);
}

void AccountManager::ResetHelpCount() {
    _player->PlayerDO().HelpCount = 0;
    _profile->Set(&ProfileDataModel::HelpCount, 0);
}

}  // namespace Zelk
