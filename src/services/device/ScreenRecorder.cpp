/*
 * Works out whether a session falls into the recording sample, from settings and progress kept in
 * the preferences. InitializeByContext decides on what is already stored there; ConfigsReady,
 * called by the PlayerReady hook, overwrites the same keys from the config table and has the
 * decision made again. A no can still turn into a yes during the session, but once _isSampled is
 * true it stays so, even if a later level goes past the limit.
 */
#include "services/device/ScreenRecorder.h"

#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/MultiDevice.h"
#include "engine/app/Device.h"
#include "player/IAccountManager.h"
#include "player/ILocationManager.h"
#include "services/platform/VantorManager.h"

#include <limits>

namespace Zelk {

SERVICE(ScreenRecorder);

namespace {

constexpr const char* recordingEnabledKey = "recording/enabled";
constexpr const char* sessionLimitKey = "recording/session_count_limit";
constexpr const char* usersPercentKey = "recording/users_percent";
constexpr const char* maxLevelKey = "recording/max_level";
constexpr const char* highestLevelKey = "user/highest_passed_level";

constexpr int MinMemSizeMb = 3072, UsersModLimit = 100;
constexpr int64_t DefaultSessionCountLimit = 3, DefaultMaxLevelToRecord = 4;
constexpr double DefaultRecordingUsersPercent = 100;

// A default of -1 marks a setting that was not stored. A stored 0 is kept: as a percentage it
// shuts everyone with a non-negative id out.
template <class Number>
Number UnlessNegative(Number stored, Number fallback) {
    return stored < 0 ? fallback : stored;
}

}  // namespace

void ScreenRecorder::InitializeByContext(IContext& context) {
    _context = &context;
    _preferences = context.Resolve<Preferences>();
    SetRecordingMode();
}

void ScreenRecorder::ConfigsReady() {
    // Added before the check of the table, so levels are followed even when SystemConfig is
    // absent.
    _context->Resolve<ILocationManager>()->LevelPassed.Add(this, [this](const auto&...) { StoreHighestPassedLevel(); });
    const auto system = _context->Resolve<IConfig>()->TryGetDefaultFromDictionary<SystemConfig>();
    if (!system) return;
    _preferences->SetInt(recordingEnabledKey, system->SmartlookEnabled);
    _preferences->SetInt(sessionLimitKey, system->SmartlookSessionCountLimit);
    _preferences->SetFloat(usersPercentKey, system->SmartlookUsersPercent);
    _preferences->SetInt(maxLevelKey, system->SmartlookMaxLevel);
    StoreHighestPassedLevel();
}

void ScreenRecorder::StoreHighestPassedLevel() {
    const std::string& uid = _context->Resolve<IAccountManager>()->Profile().HighestPassedLevelId();
    const auto level = _context->Resolve<IConfig>()->Get<ProgressionLevelConfig>(uid);
    // An empty id means that no level has been passed and counts as 0. An id the table does not
    // know becomes the largest int, which fails the level limit in Qualifies.
    const int unknown = uid.empty() ? 0 : std::numeric_limits<int>::max();
    _preferences->SetInt(highestLevelKey, level ? int(level->SortOrder) : unknown);
    // A write to the disk after every win is only worth it where it can matter; else the next save takes it along.
    if (_preferences->GetInt(recordingEnabledKey) == 1) _preferences->Save();
    SetRecordingMode();
}

void ScreenRecorder::SetRecordingMode() {
    // Leaves early while recording is off, before the hardware is read and the other services are
    // resolved.
    if (_isSampled || _preferences->GetInt(recordingEnabledKey) != 1) return;
    _isSampled = Qualifies(*_preferences, {.userId = _context->Resolve<VantorManager>()->userID(),
                                           .memoryMb = engine::Device::ReadHardware().systemMemory.value_or(0),
                                           .sessionNumber = _preferences->GetInt("user/sessionCount"),
                                           .hasDeviceId = _context->Resolve<MultiDevice>()->HasDeviceId()});
}

bool ScreenRecorder::Qualifies(const Preferences& settings, const RecordingCandidate& candidate) {
    const double percent = UnlessNegative(settings.GetFloat(usersPercentKey, -1), DefaultRecordingUsersPercent);
    if (settings.GetInt(recordingEnabledKey) != 1 || candidate.memoryMb < MinMemSizeMb) return false;
    // The remainder places a user in the same spot every time: id 1234 gives 34, which is in at 35
    // percent and out at 34. At 100 percent nobody is turned away here.
    if (double(candidate.userId % UsersModLimit) >= percent) return false;
    // The limits on sessions and levels bind only devices with an id; without one, the checks
    // above suffice.
    if (!candidate.hasDeviceId) return true;
    const int64_t sessionLimit = UnlessNegative(settings.GetInt(sessionLimitKey, -1), DefaultSessionCountLimit);
    const int64_t maxLevel = UnlessNegative(settings.GetInt(maxLevelKey, -1), DefaultMaxLevelToRecord);
    // The session limit is inclusive and the level limit is not: with the defaults, session 3
    // still qualifies, but a highest level of 4 does not. A level not yet stored reads as -1 and
    // passes.
    return candidate.sessionNumber <= sessionLimit && settings.GetInt(highestLevelKey, -1) < maxLevel;
}

static void DecideOnRecording(IContext& context) { context.Resolve<ScreenRecorder>()->ConfigsReady(); }
GAME_HOOK(PlayerReady, Features, DecideOnRecording);

}  // namespace Zelk
