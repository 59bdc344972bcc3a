/*
 * Finds out who is playing from three sources in turn: the preferences, the social login and the
 * device. Asking can also write: GetUserId stores its answer once a social login is set, and
 * GetDeviceId stores the id that it settles on. Each change is saved at once.
 */
#include "core/device/MultiDevice.h"

#include "base/Log.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/device/Guid.h"
#include "core/device/PlatformUtil.h"

namespace Zelk {

namespace {

constexpr const char* UserIdKey = "user/userid";
constexpr const char* UserOldIdKey = "user/oldUserid";
constexpr const char* DeviceIdKey = "user/udid";
constexpr const char* CountryKey = "user/country";

// Many devices report this one.
constexpr std::string_view SharedDeviceId = "cd9e459ea708a948d5c2f5a6ca8838cf";

// "abcdef" becomes "abc***". An empty id stays empty, so the log still shows that there was none.
std::string Masked(std::string_view id) { return id.empty() ? "" : std::string(id.substr(0, 3)) + "***"; }

// This reaches the crash logger as well as the log, so callers mask ids first.
void Note(const std::string& change) {
    base::LogInfo("{}", change);
    CrashLoggerService::Log(change);
}

}  // namespace

std::string MultiDevice::GetUserId() {
    std::string stored = _preferences->GetString(UserIdKey);
    if (!stored.empty()) return stored;
    base::Text current = _raveController ? _raveController->CurrentUserId() : base::Text();
    std::string userId = current.IsEmpty() ? GetDeviceId() : *current;
    // Before the social login is there, this may still become another one.
    if (_raveController) SetUserId(userId);
    return userId;
}

bool MultiDevice::HasUserId() const { return !_preferences->GetString(UserIdKey).empty(); }

void MultiDevice::SetUserId(const std::string& userId) {
    Note("MultiDevice.SetUserId:" + Masked(userId));
    _preferences->SetString(UserIdKey, userId);
    _preferences->Save();
}

std::string MultiDevice::GetOldUserId() const { return _preferences->GetString(UserOldIdKey); }

void MultiDevice::SetOldUserId(const std::string& userId) {
    Note("MultiDevice.SetOldUserId:" + Masked(userId));
    _preferences->SetString(UserOldIdKey, userId);
    _preferences->Save();
}

void MultiDevice::ResetOldUserId() {
    Note("MultiDevice.ResetOldUserId");
    _preferences->DeleteKey(UserOldIdKey);
    _preferences->Save();
}

void MultiDevice::ReturnToOldUserId() {
    const std::string userId = GetOldUserId();
    // Without this an empty id would replace the current one.
    if (userId.empty()) return;
    // Set before the old one is deleted: if the game ends in between, the old id is still stored.
    SetUserId(userId);
    ResetOldUserId();
}

bool MultiDevice::HasDeviceId() const { return _preferences->HasKey(DeviceIdKey); }

std::string MultiDevice::GetDeviceId() {
    std::string id = _preferences->GetString(DeviceIdKey);
    if (!id.empty()) return id;
    id = PlatformUtil::Facts().deviceId;
    // An id that many devices share cannot tell them apart, so a random one takes its place and is
    // stored below.
    if (id.empty() || id == SharedDeviceId) id = NewGuid();
    for (char& letter : id) {
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    }
    _preferences->SetString(DeviceIdKey, id);
    _preferences->Save();
    return id;
}

std::string MultiDevice::GetCountryCode() const {
    const std::string stored = _preferences->GetString(CountryKey);
    return stored.empty() ? PlatformUtil::Facts().countryCode : stored;
}

void MultiDevice::SetRaveController(IRaveIdentity* controller) {
    // Set first, because GetUserId below uses it: with nothing stored, it takes this controller's
    // id, stores it, and the two are equal.
    _raveController = controller;
    base::Text current = controller ? controller->CurrentUserId() : base::Text();
    // A login that knows nobody yet is no reason to forget who is playing.
    if (current.IsEmpty() || *current == GetUserId()) return;
    base::LogInfo("Different UserId rave:{} userId:{}", Masked(*current), Masked(GetUserId()));
    // Deleting is enough: the next GetUserId finds nothing stored, takes the login's id and stores
    // that.
    _preferences->DeleteKey(UserIdKey);
    _preferences->Save();
}

}  // namespace Zelk
