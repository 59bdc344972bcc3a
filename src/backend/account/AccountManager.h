#pragma once

#include "config/IConfig.h"
#include "core/device/MultiDevice.h"
#include "player/IAccountManager.h"
#include "player/LocalGameSave.h"

namespace Zelk {

// The account of this run of the game. It loads the player of this device, who stays until the server sends a better
// one.
class AccountManager : public base::Service, public IAccountManager, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    std::shared_ptr<Player> LocalPlayer() const override { return _player; }
    std::string UserId() const override { return _device->GetUserId(); }
    void ValidatePlayerState(Player& player) override;
    void LocalGameSaved(PlayerSavedGame) override {}

    Zelk::Profile& Profile() const override { return *_profile; }
    void ChangeNameAndAvatar(std::string newAvatar, std::string newDisplayName) override;
    void UpdateRemoteUserProfileIfNeeded() override {}
    void IncrementHelpCount(int amount) override;
    void ResetHelpCount() override;
    void SetTeamData(std::optional<RPC::TeamData> teamData, bool lastSocialModalOpening) override;

    base::Async<bool> SendLoginCommand(bool) override { co_return false; }
    bool IsLoggedIn() const override { return true; }
    const std::vector<BCUserRaceData>& LastRaceEventData() const override { return *_races; }
    const std::vector<BCUserGameEventData>& LastGameEventData() const override { return *_events; }
    base::Async<bool> UpdateLastGameEventDataFor(std::string) override { co_return false; }
    const AdminGiftTotals& LastAdminGifts() const override { return _adminGifts; }
    const std::optional<TriviaFromServer>& LastTrivia() const override { return _trivia; }
    std::string VantorBucketId() const override { return _bucketId; }
    bool RemoteProgressSelected() const override { return false; }

    void LoginToPlatforms() override { ProfileProcessingStateChanged(false); }
    void LogoutFromPlatforms() override { ProfileProcessingStateChanged(false); }
    void ResetProgression() override { ProfileProcessingStateChanged(false); }
    bool IsAnyPlatformLoggedIn() const override { return false; }
    std::vector<std::string> GetAuthSources() const override { return {}; }

private:
    void LoadAccount();
    void CheckDefaultAvatar();
    void CheckDisplayName();
    bool IsOwnUid(std::string_view uid) const { return uid == _profile->Uid(); }
    void ReportTeamChange(const std::optional<RPC::TeamData>& previous, bool isFromPopup);

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<MultiDevice> _device;
    base::Ref<LocalGameSave> _localGameSave;
    base::Ref<Zelk::Profile> _profile;

    std::shared_ptr<Player> _player;
    const std::vector<BCUserRaceData>* _races = nullptr;
    const std::vector<BCUserGameEventData>* _events = nullptr;
    AdminGiftTotals _adminGifts;
    std::optional<TriviaFromServer> _trivia;
    std::string _bucketId;
};

}  // namespace Zelk
