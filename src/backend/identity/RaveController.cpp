/*
 * Wraps the social service's sheets, which report through notifications, into coroutines that can
 * be awaited, and answers account questions through BrainCloudManager. A start step registers the
 * controller and waits until the service is ready. LogIn, LogOut and ManageProfile follow one
 * pattern: FirstOf begins to listen, the sheet or action is started, and the first notification
 * decides the result.
 */
#include "backend/identity/RaveController.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/JsonOrNull.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/context/GameHooks.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

base::Async<> InitializeRave(IncrementalContext& game) {
    const auto controller = std::make_shared<RaveController>();
    // One instance is registered under both types, so they share its state.
    game.AddServiceToRegister<RaveController>(controller);
    game.AddServiceToRegister<IAccountServers>(controller);
    // Has to come before the loop, as IsInitialized reads _rave, which is set in
    // InitializeByContext. The loop has no time limit: the step lasts until the service is
    // initialized.
    game.RegisterContext();
    while (!controller->IsInitialized()) co_await base::NextFrame();
    game.Resolve<MultiDevice>()->SetRaveController(controller.get());
    CrashLoggerService::Log("RaveID: " + ShortId(controller->CurrentRaveId()));
}

// {"error": "why"}, or else the text itself.
std::string MessageOfSignInError(const std::string& argument) {
    // {"error": "expired"} gives "expired", plain text gives itself and an empty argument gives
    // "unknown". The result is thus not empty, which matters because an empty error in
    // SignInResult stands for a cancelled sign-in.
    base::Json json = base::ParseJsonOrNull(argument);
    const bool hasMessage = json.is_object() && json["error"].is_string() && json["error"] != "";
    if (hasMessage) return json["error"];
    return argument.empty() ? "unknown" : argument;
}

}  // namespace

START_STEP("RaveInitializerCommand", InitializeRave);

void RaveController::InitializeByContext(IContext& context) {
    _context = &context;
    _rave = context.Resolve<VantorRave>();
    _center = context.Resolve<NotificationCenter>();
    _center->AddObserver({this, &RaveController::OnAccountDeletionSucceed},
                         vantorCommon::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_SUCCEEDED);
}

std::string RaveController::CurrentRaveId() const {
    const std::string& id = _rave->currentRaveId();
    if (id.empty())
        base::LogWarning("RaveController: CurrentRaveId: vantorRave.currentRaveId() returns null or empty string!");
    return id;
}

// The promise stays with the observers alone: when the game ends before an answer comes, so does the wait for it.
base::Async<RaveController::Notification> RaveController::FirstOf(std::vector<std::string> names) {
    struct Listener : base::Object {
    } listener;  // the observers fall silent with it
    auto first = [&] {
        const base::Promise<Notification> promise;
        for (const std::string& name : names) {
            // Each observer holds its own copy of the promise and its name, so the waiter learns
            // which notification came first.
            const auto tell = [promise, name](const std::string& argument) {
                promise.Resolve(Notification{name, argument});
            };
            _center->AddObserver({&listener, tell}, name);
        }
        return promise.Future();
    }();
    const Notification notification = co_await first;
    co_return notification;
}

base::Async<RaveController::SignInResult> RaveController::LogIn() {
    using namespace vantorCommon;
    // Listening starts before the sheet is shown, so that an answer that comes at once is not
    // missed.
    auto ending = FirstOf({Vantor_RAVE_USER_DID_LOGIN, Vantor_RAVE_SIGN_IN_CANCELLED,
                           Vantor_RAVE_SIGN_IN_FAILED_WITH_ERROR, Vantor_RAVE_USER_LOGIN_ERROR});
    _rave->presentSignIn();
    const Notification end = co_await ending;
    SignInResult result{.isSignedIn = end.name == Vantor_RAVE_USER_DID_LOGIN};
    if (!result.isSignedIn && end.name != Vantor_RAVE_SIGN_IN_CANCELLED)
        result.error = MessageOfSignInError(end.argument);
    co_return result;
}

base::Async<bool> RaveController::LogOut() {
    if (IsGuest()) {
        BDebug::LogError(LogCat::VantorRave, "Calling LogOut when vantorRave.isAuthenticated() is false");
        co_return false;
    }
    auto ending = FirstOf({vantorCommon::Vantor_RAVE_USER_DID_LOGIN, vantorCommon::Vantor_RAVE_USER_LOGIN_ERROR});
    _rave->logoutCurrentUser();
    const Notification end = co_await ending;
    // Logging out succeeds with a login notification, because a new guest takes the place of the
    // user who left.
    co_return end.name == vantorCommon::Vantor_RAVE_USER_DID_LOGIN;
}

base::Async<> RaveController::ManageProfile() {
    using namespace vantorCommon;
    auto ending =
        FirstOf({Vantor_RAVE_PROFILE_SUCCEEDED, Vantor_RAVE_PROFILE_CANCELLED, Vantor_RAVE_PROFILE_FAILED_WITH_ERROR});
    _rave->presentProfile();
    // The three endings count alike, so the notification is dropped.
    co_await ending;
}

base::Async<bool> RaveController::HasAccount(std::string userId) {
    const auto progress = co_await _context->Resolve<BrainCloudManager>()->ProgressOf(std::move(userId));
    // An account counts as existing when progress is found for the id.
    co_return progress.has_value();
}

// False means that no answer came, so the deletion may or may not have happened; a refusal is
// thrown. Example: the first call goes unanswered, sets _mayBeDeleted and returns false. The
// second meets SessionExpired, which now counts as proof of the deletion, so it clears the flag
// and returns true. Without that earlier call, SessionExpired is thrown on.
base::Async<bool> RaveController::DeleteAccount() {
    try {
        co_await _context->Resolve<BrainCloudManager>()->Send(Backend::DeleteAccount);
    } catch (const BackendError& error) {
        // Whoever asks again after a yes that was lost is nobody any more.
        const bool isGone = _mayBeDeleted && error.Is(BrainCloudError::SessionExpired);
        if (!error.IsUnanswered() && !isGone) throw;
        _mayBeDeleted = !isGone;
        co_return isGone;
    }
    _mayBeDeleted = false;
    co_return true;
}

// Runs on the service's notification, whoever asked for the deletion. DeleteAccount itself does
// not reset the local player.
void RaveController::OnAccountDeletionSucceed(const std::string&) {
    _context->Resolve<ResetPlayer>()->ResetLocalPlayer();
}

}  // namespace Zelk
