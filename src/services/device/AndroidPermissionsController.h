#pragma once

#include "base/Event.h"
#include "core/device/Preferences.h"
#include "services/platform/PlatformRecord.h"
#include "services/platform/StandIns.h"

namespace Zelk {

ENUM(PermissionStatus, Unknown = -1, NotRequested = 0, Denied = 1, Granted = 2, DeniedDontAskAgain = 3);

namespace Permission {
inline constexpr const char* Camera = "android.permission.CAMERA";
inline constexpr const char* PostNotifications = "android.permission.POST_NOTIFICATIONS";

// "CAMERA": by this its texts are named.
inline std::string LastPart(const std::string& permission) { return permission.substr(permission.rfind('.') + 1); }
}  // namespace Permission

struct GrantedPermissions {
    DESCRIBED;
    std::vector<std::string> granted;
};

// Asks the player for a permission, once: a refusal is remembered, and answers every later request.
class AndroidPermissionsController : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool HasPermission(const std::string& permission) const;
    PermissionStatus GetPermissionCached(const std::string& permission) const;
    bool IsRefused(const std::string& permission) const;
    // Granted or Denied.
    base::Async<PermissionStatus> RequestPermission(std::string permission);
    // For whoever switches on what needs it: after a refusal, leads to the system's settings.
    void Obtain(const std::string& permission);
    // The stand-in for the system's settings, which alone can undo an answer. Ends when the player leaves them.
    base::Async<> ShowSystemSettings();
    // As those do.
    void Revoke(const std::string& permission);
    void Grant(const std::string& permission);

    base::Event<const std::string&, PermissionStatus> OnPermissionStatusChanged;
    base::Event<const std::string&> OnPermissionForbidden;  // a request has met a refusal for good

private:
    base::Async<PermissionStatus> Prompt(std::string permission);

    base::Ref<IContext> _context;
    base::Ref<Preferences> _preferences;
    base::Ref<StandIns> _standIns;
    PlatformRecord<GrantedPermissions> _system;
};

}  // namespace Zelk
