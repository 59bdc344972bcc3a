/*
 * Obtains the push token and carries messages to whoever listens. A token request goes from the
 * stored token through the permission to FetchToken, and after a refusal it rests until
 * OnPermissionChanged resumes it. An unopened message makes a round trip: Receive puts it in the
 * tray, OnOpened marks it and calls Receive again, and then MessageReceived is raised.
 */
#include "services/notifications/NotificationService.h"

#include "base/Hash.h"
#include "core/context/Services.h"
#include "services/platform/FirebaseInitializer.h"
#include "services/platform/VantorManager.h"

namespace Zelk {

SERVICE(NotificationService);

constexpr const char* PermissionPrefKey = "notification/permission_modal";
constexpr const char* CachedFcmTokenKey = "notification/cached_fcm_token";

void NotificationService::InitializeByContext(IContext& context) {
    _context = &context;
    _preferences = context.Resolve<Preferences>();
    context.Resolve<NotificationTray>()->Opened.Add(this, &NotificationService::OnOpened);
    context.Resolve<AndroidPermissionsController>()->OnPermissionStatusChanged.Add(
        this, &NotificationService::OnPermissionChanged);
}

base::Async<> NotificationService::RefreshNotificationToken() {
    // Stays set while a request waits, after a refusal too, so a further call returns at once.
    // FetchToken clears it.
    if (std::exchange(_requestingToken, true)) co_return;
    const std::string stored = _preferences->GetString(CachedFcmTokenKey);
    // Raised before the permission is looked at, so listeners must be in place before the first
    // call. A fetched token follows as a second event.
    if (!stored.empty()) TokenReceived(true, stored, stored);

    // After a refusal the request waits for the player to think better of it, who is left in peace until then.
    const auto permissions = _context->Resolve<AndroidPermissionsController>();
    _isRefused = permissions->IsRefused(Permission::PostNotifications);
    if (_isRefused) co_return;
    // _isRefused is false during the wait. A Granted event raised by this very request is thus
    // ignored in OnPermissionChanged, and the token is fetched once, below.
    const PermissionStatus status = co_await permissions->RequestPermission(Permission::PostNotifications);
    _isRefused = status != PermissionStatus::Granted;
    if (!_isRefused) co_await FetchToken();
}

void NotificationService::OnPermissionChanged(const std::string& permission, PermissionStatus status) {
    if (permission != Permission::PostNotifications || status != PermissionStatus::Granted) return;
    // Only a request that was refused before is resumed. Taking the flag back at once keeps a
    // second Granted event from fetching again.
    if (std::exchange(_isRefused, false)) FetchToken();
}

base::Async<> NotificationService::FetchToken() {
    _preferences->SetInt(PermissionPrefKey, 1);
    const bool isUsable = co_await _context->Resolve<FirebaseInitializer>()->Usable();
    co_await base::NextFrame();
    // Cleared before the checks below, so that RefreshNotificationToken can be called again after
    // a failed fetch.
    _requestingToken = false;
    const auto platform = _context->Resolve<VantorManager>();
    if (!isUsable || !platform->checkForInternetConnection()) co_return;
    // Derived from the device's id, so the same device gets the same token again.
    const std::string token = base::Hash("push " + platform->vantorUDID());
    _preferences->SetString(CachedFcmTokenKey, token);
    _preferences->Save();
    TokenReceived(true, token, "");
}

void NotificationService::Receive(PushMessage message) {
    // Until Firebase is initialized a message is dropped, opened or not.
    if (!_context->Resolve<FirebaseInitializer>()->IsInitialized()) return;
    if (message.NotificationOpened) return MessageReceived.Guarded(message);
    // Due now, so the tray shows it in one of its next updates. With isLocal false, OnOpened here
    // takes it up and NotificationManager leaves it alone.
    _context->Resolve<NotificationTray>()->Schedule(
        {.message = std::move(message), .due = base::Clock::Now(), .isLocal = false});
}

void NotificationService::OnOpened(const NotificationTray::Item& item) {
    if (item.isLocal) return;
    PushMessage message = item.message;
    // Without the mark, Receive would put the message back into the tray instead of passing it on.
    message.NotificationOpened = true;
    Receive(std::move(message));
}

}  // namespace Zelk
