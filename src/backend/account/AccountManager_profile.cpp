// The name, the picture and the help count of the public profile.
#include "backend/account/AccountManager.h"
#include "base/Hash.h"
#include "base/Random.h"
#include "config/tables/Social.h"
#include "core/device/DefaultAvatars.h"
#include "core/device/PlatformUtil.h"
#include "engine/assets/Assets.h"
#include "player/Player.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// Not the game's shared generator: a seed gives the same game to a new player and to a known one.
template <class List>
std::string AnyOf(const List& list) {
    return std::string(list[base::Random().Range(0, int(list.size()))]);
}

// What others see of the player.
std::string LookOf(const Profile& profile) { return base::Hash(profile.Name() + "\n" + profile.Avatar()); }

constexpr const char* sharedLookKey = "user/sharedLook";

}  // namespace

// Device and backend have the same name and picture.
void AccountManager::NoteSharedLook() const {
    _context->Resolve<Preferences>()->SetString(sharedLookKey, LookOf(*_profile));
}

// A name that has not been changed here since may have been on another device, so it is left out.
std::string AccountManager::ProfileToSend(const std::string& oldUserId) const {
    base::Json profile = _profile->Serialize(oldUserId);
    const bool isShared = _context->Resolve<Preferences>()->GetString(sharedLookKey) == LookOf(*_profile);
    if (isShared && oldUserId.empty()) profile["name"] = profile["avatar"] = "";
    return profile.dump(-1, ' ', false, base::Json::error_handler_t::replace);
}

void AccountManager::CheckDefaultAvatar() {
    const std::string& avatar = _profile->Avatar();
    const bool hasNone = avatar.empty() || avatar == engine::Asset<GameSettings>("Game")->oldDefaultAvatar;
    if (hasNone) _profile->Set(&ProfileDataModel::Avatar, AnyOf(DefaultAvatars));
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
    // This device has lost its copy, and the backend still has his own.
    if (!_backend->ProfileId().empty()) NoteSharedLook();
}

void AccountManager::ChangeNameAndAvatar(std::string newAvatar, std::string newDisplayName) {
    const std::string oldAvatar = _profile->Avatar();
    _profile->ChangeNameAndAvatar(newAvatar.empty() ? oldAvatar : newAvatar,
                                  newDisplayName.empty() ? _profile->DisplayName() : newDisplayName);
    if (_profile->Avatar() != oldAvatar) OnAvatarChanged.Guarded();
    UpdateRemoteUserProfileIfNeeded();
}

// What the reply lacks stays as it is. So do a name and a picture that are newer than those of this server.
void AccountManager::UpdateFromBrainCloudResponse(const BCAuthData& reply) {
    const int lookNumber = _profile->Data().LookNumber;
    const bool knowsLook = !reply.playerName.IsEmpty() && reply.LookNumber.value_or(lookNumber) >= lookNumber;
    if (!knowsLook) {
        _context->Resolve<Preferences>()->DeleteKey(sharedLookKey);
        _profile->MarkUnsent();
    }
    if (reply.newUser == "true") return;
    const std::string oldAvatar = _profile->Avatar();
    _profile->TakeOver([&](ProfileDataModel& profile) {
        profile.Country = reply.countryCode.Or(PlatformUtil::Facts().countryCode);
        if (knowsLook) {
            profile.Name = profile.DisplayName = *reply.playerName;
            if (!reply.pictureUrl.IsEmpty()) profile.Avatar = *reply.pictureUrl;
            profile.LookNumber = reply.LookNumber.value_or(lookNumber);
        }
        const auto& summary = reply.summaryFriendData;
        if (!summary) return;
        profile.HighestPassedLevelId = summary->HighestPassedLevelId.Or(profile.HighestPassedLevelId);
        profile.LastUnlockedLocationId = summary->LastUnlockedLocationId.Or(profile.LastUnlockedLocationId);
        profile.Trophies = summary->Trophies;
        profile.HelpCount = summary->HelpCount.value_or(profile.HelpCount);
    });
    if (knowsLook) NoteSharedLook();
    if (_profile->Avatar() != oldAvatar) OnAvatarChanged.Guarded();
}

void AccountManager::UpdateRemoteUserProfileIfNeeded() {
    if (_profilePush.IsDone()) _profilePush = PushProfile();
}

// One request at a time, so that no older state arrives last. A device that is behind keeps its profile to itself.
base::Async<> AccountManager::PushProfile() {
    while (_profile->IsDirty() && _backend->IsAuthenticated() && !RemoteProgressSelected() && !_hasLoggedOut) {
        const int revision = _profile->Revision();
        const RawJson profile{ProfileToSend({})};
        std::vector<BCEntity> steals;
        try {
            steals = co_await _backend->Send(Backend::UpdatePublicProfile, profile);
        } catch (const BackendError&) {
            co_return;
        }
        _profile->MarkSent(revision);
        if (!_profile->IsDirty()) NoteSharedLook();
        StealFetchUpdate.Guarded(steals);
    }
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
