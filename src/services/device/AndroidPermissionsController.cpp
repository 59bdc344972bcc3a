#include "services/device/AndroidPermissionsController.h"

#include "core/context/Services.h"

namespace Zelk {

DESCRIBE(GrantedPermissions, FIELD(granted));
SERVICE(AndroidPermissionsController);

static std::string PermissionKey(const std::string& permission) { return "Zelk.Permission." + permission; }

void AndroidPermissionsController::InitializeByContext(IContext& context) {
    _preferences = context.Resolve<Preferences>();
    _standIns = context.Resolve<StandIns>();
    _system.Load(context, "permissions");
}

bool AndroidPermissionsController::HasPermission(const std::string& permission) const {
    return std::ranges::count(_system->granted, permission) > 0;
}

PermissionStatus AndroidPermissionsController::GetPermissionCached(const std::string& permission) const {
    if (HasPermission(permission)) return PermissionStatus::Granted;
    return PermissionStatus(_preferences->GetInt(PermissionKey(permission)));
}

bool AndroidPermissionsController::IsRefused(const std::string& permission) const {
    const PermissionStatus status = GetPermissionCached(permission);
    return status == PermissionStatus::Denied || status == PermissionStatus::DeniedDontAskAgain;
}

void AndroidPermissionsController::Grant(const std::string& permission) {
    if (HasPermission(permission)) return;
    _system->granted.push_back(permission);
    _system.Save();
}

base::Async<PermissionStatus> AndroidPermissionsController::RequestPermission(std::string permission) {
    if (HasPermission(permission)) co_return PermissionStatus::Granted;
    PermissionStatus status = GetPermissionCached(permission);
    if (!IsRefused(permission)) status = co_await Prompt(permission);
    if (status == PermissionStatus::Granted) Grant(permission);
    _preferences->SetInt(PermissionKey(permission), int(status));
    _preferences->Save();

    const auto reported = status == PermissionStatus::Granted ? status : PermissionStatus::Denied;
    OnPermissionStatusChanged(permission, reported);
    if (status == PermissionStatus::DeniedDontAskAgain) OnPermissionForbidden(permission);
    co_return reported;
}

base::Async<PermissionStatus> AndroidPermissionsController::Prompt(std::string permission) {
    Sheet sheet{.kind = StandIn::Permission, .picture = "sheet_" + Permission::LastPart(permission)};
    for (char& letter : sheet.picture) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    sheet.textIds = {{"Question", "SHEET_PERMISSION_" + Permission::LastPart(permission)}};
    const Answer answer = co_await _standIns->Ask(sheet);
    if (answer.outcome == Outcome::Accept) co_return PermissionStatus::Granted;
    if (answer.outcome == Outcome::Never) co_return PermissionStatus::DeniedDontAskAgain;
    co_return answer.outcome == Outcome::Decline ? PermissionStatus::Denied : PermissionStatus::NotRequested;
}

}  // namespace Zelk
