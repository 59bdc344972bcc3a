// Logging in to the backend, and what its reply brings.
#include "backend/account/AccountManager.h"
#include "backend/identity/RaveController.h"
#include "backend/rpc/GameServerCalls.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/SessionEvents.h"
#include "core/device/AskingAgain.h"
#include "core/log/BDebug.h"
#include "player/Player.h"
#include "player/profile/LevelProgress.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

base::OrderedMap<std::string, std::string> OverridesOf(const BCAuthData& reply) {
    base::OrderedMap<std::string, std::string> overrides;
    for (const auto& [name, property] : reply.GlobalProperties) overrides[name] = property.Value;
    return overrides;
}

}  // namespace

void AccountManager::LoginQuillon(IContext& playerContext) {
    ReportLogin();
    _playerContext = &playerContext;
}

void AccountManager::ReportLogin() const { Analytics::LogEvent(LoginEvent(GetAuthSources())); }

void AccountManager::Synchronize() {
    if (_hasLoggedOut) return;
    CrashLoggerService::Log("AccountManager.Synchronize");
    _context->Resolve<GameServerCalls>()->SendLoadConfigsCommand();
    SendLoginCommand(false);
}

// One that is under way serves, unless the player has changed to another account meanwhile.
base::Async<bool> AccountManager::SendLoginCommand(bool applyChangesImmediately) {
    if (_login.IsDone() || applyChangesImmediately) _login = Authenticate(applyChangesImmediately, _login);
    return _login;
}

void AccountManager::RetryFailedLogin() {
    if (_hasLoginFailed) SendLoginCommand(false);
}

// The network may never have been away, and then nothing else reminds of it.
base::Async<> AccountManager::RetryUntilAnswered() {
    for (int failures = 1; _hasLoginFailed && !_hasLoggedOut; failures++) {
        co_await UntilWorthAskingAgain(failures);
        RetryFailedLogin();
        while (!_login.IsDone()) co_await base::NextFrame();
    }
}

base::Async<bool> AccountManager::Authenticate(bool applyChangesImmediately, base::Async<bool> earlier) {
    if (!earlier.IsDone()) co_await earlier;
    if (_hasLoggedOut) co_return false;
    _hasLoginFailed = false;
    ValidatePlayerState(*_player);
    const int maxLevel = TryGetPlayerProgress(*_player).value_or(0), revision = _profile->Revision();
    const std::string userId = UserId(), guestId = _device->GetOldUserId();
    const std::string profile = ProfileToSend(guestId.empty() ? FormerUserIdAtServer() : guestId);
    BCAuthData reply;
    try {
        reply = co_await _backend->RequestAuthentication(profile, maxLevel, _player->PlayerDO().ServerId.Or(""));
    } catch (const BackendError& error) {
        _hasLoginFailed = true;
        if (error.IsUnanswered() && _retrying.IsDone()) _retrying = RetryUntilAnswered();
        co_return false;
    }
    if (_hasLoggedOut || userId != UserId()) co_return false;
    if (reply.sessionId.empty()) {
        _nextServer = reply.ServerId;
        if (applyChangesImmediately || !IsLoggedIn()) {
            co_await TurnToNextServer();
            auto again = Authenticate(applyChangesImmediately, {});
            co_return co_await again;
        }
        _hasLoginFailed = true;
        NewerPlayerWaits.Guarded();
        co_return false;
    }
    _nextServer.clear();
    NoteSignIn(reply.ServerId);

    if (!guestId.empty()) _device->ResetOldUserId();
    // What the player has changed while the request was out is newer than the reply.
    if (_profile->Revision() == revision || !reply.GameData.IsEmpty()) UpdateFromBrainCloudResponse(reply);
    _profile->UpdateRaveInfo(_rave->CurrentRaveDisplayName(), _rave->CurrentRaveAvatar());
    _config->UpdateBrainCloudConfigOverrides(OverridesOf(reply));
    UpdateLocalPlayerWithServerData(reply);

    // A game that is being played waits for its next change of screens.
    if (applyChangesImmediately || !IsLoggedIn()) co_await TakeUpServersSave();
    if (_hasLoggedOut) co_return false;
    if (!guestId.empty() && guestId != userId) ForgetLostDeeds();  // he was asked before he signed in
    // A new account, a server that has lost its file, or levels that an earlier run has won offline. In a game that is
    // being played, the answer also tells whether another device has gone on.
    if ((IsLoggedIn() || reply.StoredMaxLevel < maxLevel) && !_uploader->IsBehind()) UploadPlayer();
    _uploader->Resume();
    UpdateRemoteUserProfileIfNeeded();

    _races = std::move(reply.RaceEventData);
    RemoteRaceEventsDataUpdated.Guarded(_races);
    _events = std::move(reply.GameEventData);
    RemoteEventsDataUpdated.Guarded(_events);
    SelectTeam(reply.TeamData);
    Authenticated.Guarded();
    co_return true;
}

base::Async<bool> AccountManager::UpdateLastGameEventDataFor(std::string eventId) {
    BCGameEventUpdateData reply;
    try {
        reply = co_await _backend->Send(Backend::GetSingleEventRemoteData, eventId);
    } catch (const BackendError&) {
        BDebug::LogError(LogCat::General, "Failed to fetch data for game event");
    }
    if (!reply.GameEventData) co_return false;
    const auto known = std::ranges::find(_events, reply.GameEventData->EventId, &BCUserGameEventData::EventId);
    if (known == _events.end()) co_return false;
    *known = std::move(*reply.GameEventData);
    co_return true;
}

base::Async<> AccountManager::Resume() {
    LookForNewerPlayer();
    auto sending = _context->Resolve<RpcCommandManager>()->Send(RPC::Resume());
    const RPC::Resume reply = co_await sending;
    if (!reply.IsSuccess()) co_return;
    Analytics::LogEvent(ResumeEvent(GetAuthSources()));
    SetTrivia(reply.CurrentTrivia.Or(""), reply.ResetTrivia);
}

void AccountManager::SetTrivia(std::string currentTrivia, bool resetTrivia) {
    _trivia = TriviaFromServer{std::move(currentTrivia), resetTrivia};
    TriviaUpdated.Guarded(*_trivia);
}

}  // namespace Zelk
