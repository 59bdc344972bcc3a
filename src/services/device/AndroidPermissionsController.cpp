/*
 * Keeps track of what the player has allowed and asks where the answer is still open. The record
 * in _system holds the present grants, and the preferences hold the last answer for a permission;
 * a grant outranks that answer. Requests and the settings sheet both go through StandIns, write
 * the result down and then raise OnPermissionStatusChanged, so listeners already find the new
 * state. InitializeByContext has to run first, as it fills the references the other methods use.
 */
#include "services/device/AndroidPermissionsController.h"

#include "core/context/Services.h"
#include "core/text/ILocalizationManager.h"

namespace Zelk {

DESCRIBE(GrantedPermissions, FIELD(granted));
SERVICE(AndroidPermissionsController);

static std::string PermissionKey(const std::string& permission) { return "Zelk.Permission." + permission; }

// "android.permission.CAMERA" becomes "sheet_camera".
static std::string PictureOfPermission(const std::string& permission) {
    std::string picture = "sheet_" + Permission::LastPart(permission);
    for (char& letter : picture) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return picture;
}

void AndroidPermissionsController::InitializeByContext(IContext& context) {
    _context = &context;
    _preferences = context.Resolve<Preferences>();
    _standIns = context.Resolve<StandIns>();
    _system.Load(context, "permissions");
}

bool AndroidPermissionsController::HasPermission(const std::string& permission) const {
    return std::ranges::count(_system->granted, permission) > 0;
}

PermissionStatus AndroidPermissionsController::GetPermissionCached(const std::string& permission) const {
    // The grants are asked first because Grant leaves the preferences alone: after a change in the
    // settings an old Denied may still be stored there.
    if (HasPermission(permission)) return PermissionStatus::Granted;
    return PermissionStatus(_preferences->GetInt(PermissionKey(permission)));
}

// Unknown and NotRequested are not refusals, so such a permission can still be asked for.
bool AndroidPermissionsController::IsRefused(const std::string& permission) const {
    const PermissionStatus status = GetPermissionCached(permission);
    return status == PermissionStatus::Denied || status == PermissionStatus::DeniedDontAskAgain;
}

void AndroidPermissionsController::Grant(const std::string& permission) {
    if (HasPermission(permission)) return;
    _system->granted.push_back(permission);
    _system.Save();
}

void AndroidPermissionsController::Revoke(const std::string& permission) {
    std::erase(_system->granted, permission);
    _system.Save();
    // The stored refusal keeps RequestPermission from prompting again and makes Obtain lead to the
    // settings.
    _preferences->SetInt(PermissionKey(permission), int(PermissionStatus::Denied));
    _preferences->Save();
}

base::Async<> AndroidPermissionsController::ShowSystemSettings() {
    static constexpr const char* listed[] = {Permission::PostNotifications, Permission::Camera};
    const auto texts = _context->Resolve<ILocalizationManager>();
    Sheet sheet{.kind = StandIn::Settings};
    for (const char* permission : listed) {
        const char* state = HasPermission(permission) ? "SHEET_SETTINGS_ALLOWED"
                            : IsRefused(permission)   ? "SHEET_SETTINGS_NOT_ALLOWED"
                                                      : "SHEET_SETTINGS_NOT_ASKED";
        sheet.choices.push_back({PictureOfPermission(permission),
                                 texts->getLocalizedText("SHEET_SETTINGS_" + Permission::LastPart(permission)),
                                 texts->getLocalizedText(state)});
    }
    const Answer answer = co_await _standIns->Ask(sheet);
    // The choices were added in the order of the list, so the choice is an index into it. The
    // bounds check must precede the access below.
    if (answer.outcome != Outcome::Accept || size_t(answer.choice) >= std::size(listed)) co_return;

    const std::string chosen = listed[answer.choice];
    HasPermission(chosen) ? Revoke(chosen) : Grant(chosen);
    OnPermissionStatusChanged(chosen, GetPermissionCached(chosen));
    // Shows the sheet again with the new state while the player is the one answering. With a fixed
    // Accept instead, every round would switch the permission over and start another.
    if (StandIns::OutcomeOf(StandIn::Settings) == Outcome::Ask) co_await ShowSystemSettings();
}

// The permission is taken by value because the coroutine still needs it after waiting, when a
// caller's string may be gone.
base::Async<PermissionStatus> AndroidPermissionsController::RequestPermission(std::string permission) {
    if (HasPermission(permission)) co_return PermissionStatus::Granted;
    PermissionStatus status = GetPermissionCached(permission);
    if (!IsRefused(permission)) status = co_await Prompt(permission);
    if (status == PermissionStatus::Granted) Grant(permission);
    // The exact status is stored, even NotRequested, which leaves the question open for the next
    // request.
    _preferences->SetInt(PermissionKey(permission), int(status));
    _preferences->Save();

    // Callers and listeners learn just Granted or Denied; a sheet left without an answer is
    // reported as Denied too.
    const auto reported = status == PermissionStatus::Granted ? status : PermissionStatus::Denied;
    OnPermissionStatusChanged(permission, reported);
    // Also raised when the refusal for good was remembered and no sheet was shown.
    if (status == PermissionStatus::DeniedDontAskAgain) OnPermissionForbidden(permission);
    co_return reported;
}

void AndroidPermissionsController::Obtain(const std::string& permission) {
    if (IsRefused(permission)) {
        ShowSystemSettings();
    } else {
        RequestPermission(permission);
    }
}

base::Async<PermissionStatus> AndroidPermissionsController::Prompt(std::string permission) {
    Sheet sheet{.kind = StandIn::Permission, .picture = PictureOfPermission(permission)};
    sheet.textIds = {{"Question", "SHEET_PERMISSION_" + Permission::LastPart(permission)}};
    const Answer answer = co_await _standIns->Ask(sheet);
    if (answer.outcome == Outcome::Accept) co_return PermissionStatus::Granted;
    if (answer.outcome == Outcome::Never) co_return PermissionStatus::DeniedDontAskAgain;
    // Outcomes other than the three named here count as not asked.
    co_return answer.outcome == Outcome::Decline ? PermissionStatus::Denied : PermissionStatus::NotRequested;
}

}  // namespace Zelk
