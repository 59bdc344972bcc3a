#pragma once

#include "core/device/Preferences.h"
#include "services/device/AndroidPermissionsController.h"
#include "services/notifications/NotificationTray.h"

namespace Zelk {

// The push service: gets the permission and this device's token, and passes on the messages that arrive. It knows
// nothing of what either means.
class NotificationService : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Tells a stored token at once, and the fetched one when it is there. Without the permission nothing is fetched.
    base::Async<> RefreshNotificationToken();
    base::Event<bool, const std::string&, const std::string&> TokenReceived;  // success, token, messaging token

    // The way in for the messaging service. A message that is not opened yet is shown first, and passed on when it is.
    void Receive(PushMessage message);
    base::Event<const PushMessage&> MessageReceived;

private:
    void OnOpened(const NotificationTray::Item& item);
    void OnPermissionChanged(const std::string& permission, PermissionStatus status);
    base::Async<> FetchToken();

    base::Ref<IContext> _context;
    base::Ref<Preferences> _preferences;
    bool _requestingToken = false, _isRefused = false;
};

// Sent on the MessageDispatcher by a feature whose moment is a good one to ask for the permission.
struct NotificationEnablingRequested {};

}  // namespace Zelk
