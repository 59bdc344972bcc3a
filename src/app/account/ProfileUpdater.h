#pragma once

#include "core/context/IContext.h"
#include "player/schema/LevelRecords.h"

namespace Zelk {

class AccountManager;
class IConfig;
class LocationManager;
class Profile;

// Keeps the public profile in step with the game, and has it sent when it has changed.
class ProfileUpdater : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // For a player who was loaded or has come from the server.
    void UpdateProfileFromGameState();

private:
    void OnLevelPassed(std::shared_ptr<PBGame::LevelState> level, bool nextStageReached);
    void OnLocationUnlocked(const std::string& locationUid);
    void RefreshNotificationsEnabledSettings();
    void RefreshHighestPassedLevel();
    void ValidateLevelProgress();
    bool IsLocationHighestPlayed(const std::string& currentLocation, const std::string& lastPassedLevel) const;

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<AccountManager> _account;
    base::Ref<Profile> _profile;
    base::Ref<LocationManager> _locations;
};

}  // namespace Zelk
