/*
 * Keeps the player's profile in step with the game: trophies, the highest passed level, the last
 * unlocked location and the switch for notifications. UpdateProfileFromGameState works out the
 * trophies, level and location afresh once the player's services are made; after that, events from
 * the locations, the account and the settings each change their part. The profile is changed first
 * and the account is asked to update the remote one afterwards, so that it finds the new values.
 */
#include "app/account/ProfileUpdater.h"

#include "backend/account/AccountManager.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "core/analytics/Analytics.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "meta/locations/LocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/profile/ProfileMessages.h"
#include "services/liveops/LeanplumManager.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

SERVICE(ProfileUpdater).After("PlayerProfileLocal");

// Last of all, since a journey may still pass levels.
static void UpdateProfile(IContext& context) { context.Resolve<ProfileUpdater>()->UpdateProfileFromGameState(); }
GAME_HOOK(PlayerServicesMade, Profile, UpdateProfile);

// Asks the location itself, which has to have counted the level as passed already.
static bool IsPassedLevelHighest(const std::string& levelUid, Location& location) {
    return location.GetHighestPassedLevelUid() == levelUid;
}

void ProfileUpdater::InitializeByContext(IContext& context) {
    _context = &context;
    _config = context.Resolve<IConfig>();
    _account = context.Resolve<AccountManager>();
    _profile = context.Resolve<Profile>();
    _locations = context.Resolve<LocationManager>();

    _locations->LevelPassed.Add(this, &ProfileUpdater::OnLevelPassed);
    _locations->LocationUnlocked.Add(this, &ProfileUpdater::OnLocationUnlocked);
    _locations->LocationsDataUpdated.Add(this, &ProfileUpdater::RefreshHighestPassedLevel);
    _account->LocalPlayerKept.Add(this, &ProfileUpdater::ValidateLevelProgress);
    context.Resolve<UserSettings>()->NotificationsSettingsChanged.Add(
        this, &ProfileUpdater::RefreshNotificationsEnabledSettings);
    // The event above tells of later changes only, so the present setting is fetched once here.
    RefreshNotificationsEnabledSettings();
    context.Resolve<MessageDispatcher>()->AddListener<LevelStarted>(
        this, [this](const LevelStarted&) { _account->UpdateRemoteUserProfileIfNeeded(); });
}

void ProfileUpdater::UpdateProfileFromGameState() {
    int trophies = 0;
    // The trophies are the sum of the stages, and a missing state counts as none: stages 3, none
    // and 1 give 4. Counting afresh replaces whatever number the profile had.
    for (const auto& level : _account->LocalPlayer()->PlayerDO().LevelStates) trophies += level ? level->Stage : 0;
    _profile->SetTrophies(trophies, _config->GetDefault<SystemConfig>()->MaxProgressionLevel);

    const std::string location = _locations->GetLastUnlockedLocation(true);
    const std::string level = _locations->MainProgression()->GetHighestPassedLevelUid();
    _profile->TakeOver([&](ProfileDataModel& profile) {
        // An empty answer leaves the old value in place, so a state that knows no location or
        // level does not wipe the profile.
        if (!location.empty()) profile.LastUnlockedLocationId = location;
        if (!level.empty()) profile.HighestPassedLevelId = level;
    });
    // For the service that writes to players, and no other.
    if (const std::string email = _profile->Email(); !email.empty())
        _context->Resolve<LeanplumManager>()->SetUserProperty("email", email);
    _account->UpdateRemoteUserProfileIfNeeded();
}

void ProfileUpdater::OnLevelPassed(std::shared_ptr<PBGame::LevelState> level, bool nextStageReached) {
    if (!level) return;
    const auto location = _context->Resolve<IPlayerManager>()->CurrentLocation();
    // Without a new stage, or on a side map, no trophy is added and no TrophyWonEvent sent. The
    // remote profile is still brought up to date below.
    if (nextStageReached && location && !location->IsSideMapLocation()) {
        const std::string levelUid(level->SourceUid.View());
        _profile->AddTrophyAndSetLevelPassed(levelUid);
        // Both have to hold: the current location is not behind the one the level belongs to, and
        // the level is the highest passed there. Playing an older level again leaves the highest
        // one and its analytics alone.
        if (IsLocationHighestPlayed(location->Uid(), levelUid) && IsPassedLevelHighest(levelUid, *location)) {
            RefreshHighestPassedLevel();
            const auto row = _config->Get<ProgressionLevelConfig>(levelUid);
            Analytics::SetUserProperty("highest_passed_level", levelUid);
            // A level without a row in the table is reported with the largest float, which stands
            // out from real sort orders.
            Analytics::SetUserProperty("highest_passed_level_num",
                                       row ? float(row->SortOrder) : std::numeric_limits<float>::max());
        }
        _context->Resolve<MessageDispatcher>()->TriggerEvent(TrophyWonEvent{levelUid});
    }
    _account->UpdateRemoteUserProfileIfNeeded();
}

// With the player in the third location, a level of the second gives true; with the player in the
// second, a level of the third gives false. The same location is true without a look at the order.
bool ProfileUpdater::IsLocationHighestPlayed(const std::string& currentLocation,
                                             const std::string& lastPassedLevel) const {
    const std::string other = _locations->GetLocationUidByLevelUid(lastPassedLevel);
    return other == currentLocation ||
           _locations->GetLocationOrder(currentLocation) >= _locations->GetLocationOrder(other);
}

void ProfileUpdater::OnLocationUnlocked(const std::string& locationUid) {
    _profile->Set(&ProfileDataModel::LastUnlockedLocationId, locationUid);
    _account->UpdateRemoteUserProfileIfNeeded();
}

void ProfileUpdater::RefreshNotificationsEnabledSettings() {
    // Copies the switch into the profile only; the remote profile follows with the next update
    // that another event asks for.
    _profile->Set(&ProfileDataModel::NotificationsEnabled, _context->Resolve<UserSettings>()->NotificationsON());
}

// All cities share the main progression, which also knows the answer once a city is finished.
void ProfileUpdater::RefreshHighestPassedLevel() {
    const std::string location = _locations->GetLastUnlockedLocation(true);
    _profile->UpdateLevelAndLocation(location, _locations->MainProgression()->GetHighestPassedLevelUid());
}

// A newer table may have dropped the level that the profile names.
void ProfileUpdater::ValidateLevelProgress() {
    const std::string& levelUid = _profile->HighestPassedLevelId();
    // An empty uid means that no level has been passed yet, so there is nothing to look up. A uid
    // without a row is replaced by what the main progression names now.
    if (!levelUid.empty() && !_config->Get<ProgressionLevelConfig>(levelUid)) RefreshHighestPassedLevel();
}

}  // namespace Zelk
