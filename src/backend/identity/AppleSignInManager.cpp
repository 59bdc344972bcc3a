/*
 * Keeps track of who is signed in with an Apple identity and brings the user's name and e-mail
 * into the player's profile. A non-empty _appleUid means signed in; it is cached in the
 * preferences and read back by TryAutoLogin. LoadAppleData then looks on the device first and asks
 * the game server otherwise, while Login stores the data and uploads it. TryLoadProfileInfo needs
 * one of the two to have finished.
 */
#include "backend/identity/AppleSignInManager.h"

#include "backend/rpc/RpcCommandManager.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "player/profile/Profile.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "protocol/rpc/Core.h"

namespace Zelk {

// AppleIdToken is not listed, so the text that Store writes to the preferences does not contain
// it.
DESCRIBE(AppleData, FIELD(AppleGivenName), FIELD(AppleFamilyName), FIELD(AppleEmail));

namespace {

// These keys name entries that stay on the device between runs. With another spelling, the cached
// sign-in and the stored names would no longer be found.
constexpr const char* CachedAppleIdKey = "CACHED_APPLE_ID";
constexpr const char* AppleDataWaitsForUploadKey = "APPLE_DATA_WAITS_FOR_UPLOAD";
constexpr const char* madeUpUser = "traveller@example.com";

std::string AppleDataKey(const std::string& appleId) { return "APPLE_DATA_" + appleId; }

}  // namespace

AppleSignInManager::AppleSignInManager(IContext& context)
    : _context(&context),
      _preferences(context.Resolve<Preferences>()),
      _commands(context.Resolve<RpcCommandManager>()) {}

base::Text AppleSignInManager::GetPlatformToken() const {
    if (!_appleData) return {};
    if (!_appleData->AppleIdToken.empty()) return _appleData->AppleIdToken;
    BDebug::LogError(LogCat::General, "AppleIdToken is null or empty");
    return {};
}

base::Async<bool> AppleSignInManager::TryAutoLogin() {
    _appleUid = _preferences->GetString(CachedAppleIdKey);
    // The id is set before the data arrives, so during this wait IsLoggedIn is already true.
    if (IsLoggedIn()) _appleData = co_await LoadAppleData();
    // Asked afresh, since a Logout may have come during the wait.
    co_return IsLoggedIn();
}

std::string AppleSignInManager::Login() {
    if (IsLoggedIn()) return _appleUid;
    // Must be set first: Store builds its key from it and Upload sends it as the AppleId.
    _appleUid = madeUpUser;
    _appleData = AppleData{"made-up", "Robin", "Traveller", madeUpUser};
    _preferences->SetString(CachedAppleIdKey, _appleUid);
    Store(*_appleData);
    Upload(*_appleData);
    return _appleUid;
}

void AppleSignInManager::Logout() {
    _appleUid.clear();
    // Only the cached id is removed. The entry under AppleDataKey remains.
    _preferences->DeleteKey(CachedAppleIdKey);
    _preferences->Save();
    _context->Resolve<Profile>()->UpdateAppleInfo("", "", "", "");
}

bool AppleSignInManager::TryLoadProfileInfo() {
    if (!IsLoggedIn()) return false;
    if (!_appleData) {
        BDebug::LogError(LogCat::Social, "[AppleManager.LoadProfileInfo()] AppleData not found");
        return false;
    }
    // The family name goes before the given name here, the reverse of their order in AppleData.
    _context->Resolve<Profile>()->UpdateAppleInfo(_appleUid, _appleData->AppleFamilyName, _appleData->AppleGivenName,
                                                  _appleData->AppleEmail);
    return true;
}

base::Async<AppleData> AppleSignInManager::LoadAppleData() {
    if (const std::string stored = _preferences->GetString(AppleDataKey(_appleUid)); !stored.empty()) {
        const auto data = JsonConvertExtensions::DeserializeObject<AppleData>(stored);
        // An earlier upload failed, so it is tried again. It is not awaited, and signing in goes
        // on without it.
        if (_preferences->HasKey(AppleDataWaitsForUploadKey)) Upload(data);
        co_return data;
    }
    RPC::LoadAppleData question;
    question.AppleId = _appleUid;
    const auto answer = co_await _commands->Send(question);
    AppleData data{answer.AppleIdToken.Or(""), answer.AppleGivenName.Or(""), answer.AppleFamilyName.Or(""),
                   answer.AppleEmail.Or("")};
    if (answer.IsStatus(RPC::ResultType::Success)) {
        Store(data);
    } else {  // not stored, so that the next start asks again
        data.AppleGivenName = data.AppleFamilyName =
            _context->Resolve<ILocalizationManager>()->getLocalizedText("YOU_STANDART");
    }
    co_return data;
}

void AppleSignInManager::Store(const AppleData& data) {
    _preferences->SetString(AppleDataKey(_appleUid), JsonConvertExtensions::SerializeObject(data));
    _preferences->Save();
}

// Takes the data by value, since callers do not wait and a reference could outlive what it points
// to. A failure leaves a mark in the preferences, which LoadAppleData finds at a later start; a
// success removes it.
base::Async<> AppleSignInManager::Upload(AppleData data) {
    RPC::SaveAppleData command;
    command.AppleId = _appleUid;
    command.AppleIdToken = data.AppleIdToken;
    command.AppleGivenName = data.AppleGivenName;
    command.AppleFamilyName = data.AppleFamilyName;
    command.AppleEmail = data.AppleEmail;
    const auto answer = co_await _commands->Send(command);
    if (answer.IsStatus(RPC::ResultType::Success)) {
        _preferences->DeleteKey(AppleDataWaitsForUploadKey);
    } else {
        _preferences->SetInt(AppleDataWaitsForUploadKey, 1);
    }
    _preferences->Save();
}

}  // namespace Zelk
