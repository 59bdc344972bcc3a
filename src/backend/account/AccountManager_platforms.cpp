// Changing to another account: signing in, signing out, and starting anew. Each flow returns whether the game restarts.
#include "backend/account/AccountManager.h"
#include "backend/identity/RaveController.h"
#include "core/commands/CommandsSequence.h"
#include "core/commands/CustomActionCommand.h"
#include "core/commands/RestartGameCommand.h"
#include "core/commands/ScreenCommandManager.h"
#include "core/device/Connectivity.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"
#include "player/IPlayerManager.h"
#include "player/profile/LevelProgress.h"

namespace Zelk {

// Not yet while a sign-in is under way.
bool AccountManager::IsAnyPlatformLoggedIn() const { return _rave->IsLoggedIn() && _rave->CurrentRaveId() == UserId(); }
std::vector<std::string> AccountManager::GetAuthSources() const { return _rave->GetAuthSources(); }

void AccountManager::LoginToPlatforms() { Process(&AccountManager::Connect); }
// Nobody could come back to an account without a password. It is left for one of the player's own, with the journey.
void AccountManager::LogoutFromPlatforms() {
    const bool canComeBack = _rave->HasPassword() || !_rave->IsLoggedIn();
    Process(canComeBack ? &AccountManager::Disconnect : &AccountManager::Connect);
}
void AccountManager::ResetProgression() { Process(&AccountManager::Reset); }
void AccountManager::LoginPlatformAndRestart() { Process(&AccountManager::LoginAndRestart); }

// One at a time, and the loading view ends in whatever way the flow does.
void AccountManager::Process(base::Async<bool> (AccountManager::*flow)()) {
    if (!_processing.IsDone()) return;
    ProfileProcessingStateChanged.Guarded(true);
    _processing = (this->*flow)();
    _processing.Then(this, [this](const base::Async<bool>& ended) {
        if (ended.Succeeded() && ended.Get()) return;
        if (ended.Error()) base::LogException(ended.Error(), "changing the account");
        ProfileProcessingStateChanged.Guarded(false);
    });
}

base::Async<bool> AccountManager::Connect() {
    const RaveController::SignInResult result = co_await _rave->LogIn();
    if (!result.error.empty()) BDebug::LogError(LogCat::VantorRave, "Login FAILED arg={}", result.error);
    if (!result.isSignedIn) co_return false;

    const ProfileDataModel before = _profile->Data();
    const std::string previousId = _profile->Uid(), newId = _rave->CurrentRaveId();
    if (previousId != newId) {
        const bool goesOn = co_await MaySucceedGuest(newId);
        if (!goesOn) {
            _rave->TakeBackLogIn();
            co_return false;
        }
    }
    _device->SetOldUserId(previousId);
    _device->SetUserId(newId);
    _profile->Set(&ProfileDataModel::RaveAvatar, _rave->CurrentRaveAvatar());
    _profile->Set(&ProfileDataModel::RaveDisplayName, _rave->CurrentRaveDisplayName());
    if (previousId == newId) {
        UpdateRemoteUserProfileIfNeeded();
        while (!_profilePush.IsDone()) co_await base::NextFrame();
    } else {
        _profile->TakeOver([](ProfileDataModel& profile) { profile.LookNumber = 0; });  // the account has its own
        // What the guest's session still has to say is not about this account; its login lets saves go on.
        _serverProgress.reset();
        _uploader->Pause();
        _uploader->Forget();
    }
    const bool restarts = co_await LoginAndRestart();
    // Until the account has answered, the device knows whom it is to succeed.
    if (!restarts && previousId != newId && !_device->GetOldUserId().empty()) StayWith(before);
    co_return restarts;
}

// Before anything has changed, here or at the backend.
base::Async<bool> AccountManager::MaySucceedGuest(std::string accountId) {
    TwoJourneys journeys{.levelsOfDevice = TryGetPlayerProgress(*_player).value_or(0)};
    try {
        const std::optional<int> progress = co_await _backend->ProgressOf(accountId);
        journeys.levelsOfAccount = progress.value_or(0);
    } catch (const BackendError&) {
        FailedForWantOfServer.Guarded();
        co_return false;
    }
    if (journeys.levelsOfDevice == 0 || journeys.levelsOfAccount == 0) co_return true;
    const auto answer = [&] {
        const base::Promise<bool> promise;
        JourneysMeet.Guarded(journeys, promise);
        return promise.Future();
    }();
    ProfileProcessingStateChanged.Guarded(false);  // the loading view would cover the question
    while (!answer.IsDone()) co_await base::NextFrame();
    ProfileProcessingStateChanged.Guarded(true);
    co_return answer.Succeeded() && answer.Get();
}

// The account has not answered, so the player goes on as before, and what he wins from now on is his.
void AccountManager::StayWith(const ProfileDataModel& player) {
    _rave->TakeBackLogIn();
    _device->ReturnToOldUserId();
    _profile->TakeOver([&](ProfileDataModel& profile) { profile = player; });
    _login = Authenticate(false, _login);  // an answer that still comes has opened the account's session
    FailedForWantOfServer.Guarded();
}

base::Async<bool> AccountManager::LoginAndRestart() {
    const auto commands = std::make_shared<CommandsSequence>();
    commands->AddCommand(std::make_shared<CustomActionCommand>("LogInAgain", [this] { return LogInAgain(); }));
    commands->AddCommand(std::make_shared<RestartGameCommand>());
    _context->Resolve<ScreenCommandManager>()->PushCmd(commands);
    while (!commands->IsFinished()) co_await base::NextFrame();
    co_return commands->CurrentStatus() == CommandStatus::Success;
}

base::Async<> AccountManager::LogInAgain() {
    if (!Connectivity::Reachable) {
        _hasLoginFailed = true;
        throw base::Unavailable("Network not reachable.");
    }
    const bool succeeded = co_await SendLoginCommand(true);
    if (!succeeded) throw base::Unavailable("Login failed.");
}

// A session may have ended unnoticed, so a first failure only means that a new one is needed.
base::Async<bool> AccountManager::BringServerUpToDate() {
    for (int attempt = 0; attempt < 2; attempt++) {
        if (!_backend->IsAuthenticated()) co_await SendLoginCommand(false);
        auto saving = _context->Resolve<IPlayerManager>()->ForceSave();
        co_await saving;
        co_await _uploader->UntilIdle();
        if (_backend->IsAuthenticated()) co_return !_uploader->IsBehind();
    }
    co_return false;
}

base::Async<bool> AccountManager::Disconnect() {
    // The wipe must cost nothing: the account keeps only what the backend has.
    if (IsAnyPlatformLoggedIn()) {
        bool isSafe = co_await BringServerUpToDate();
        if (isSafe) isSafe = co_await _backend->SignOut();
        if (!isSafe) {
            FailedForWantOfServer.Guarded();
            co_return false;
        }
    }
    const bool isSignedOut = co_await _rave->LogOut();
    if (!isSignedOut) co_return false;

    const auto reset = _context->Resolve<ResetPlayer>();
    reset->ResetLocalPlayer();
    if (reset->ShouldNotRestart) co_return false;
    _context->Resolve<IRestartable>()->Restart();  // the start loads the new guest and logs in
    co_return true;
}

base::Async<bool> AccountManager::Reset() {
    if (!_backend->IsAuthenticated()) co_await SendLoginCommand(false);
    // A save that arrived after the reset would undo it.
    _uploader->Pause();
    co_await _uploader->UntilIdle();
    try {
        co_await _backend->SendSurely(Backend::ResetProgression);  // it cannot be half done
    } catch (const BackendError&) {
        _uploader->Resume();
        FailedForWantOfServer.Guarded();
        co_return false;
    }
    co_await _backend->SignOut();
    _context->Resolve<VantorRave>()->logoutCurrentUser();
    _context->Resolve<ResetPlayer>()->ResetLocalPlayer();
    _context->Resolve<IRestartable>()->Restart();
    co_return true;
}

}  // namespace Zelk
