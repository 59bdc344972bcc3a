/*
 * Turns the controller's OnPermissionForbidden event into a modal with a close button, whose title
 * and description are each looked up for that permission first and in a general wording second.
 */
#include "core/context/Services.h"
#include "services/device/AndroidPermissionsController.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

// Tells the player why something does not work after its permission was refused for good.
class AndroidPermissionsManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _genericModalFactory = context.Resolve<GenericModalFactory>();
        _localization = context.Resolve<ILocalizationManager>();
        context.Resolve<AndroidPermissionsController>()->OnPermissionForbidden.Add(
            this, &AndroidPermissionsManager::OnPermissionForbidden);
    }

private:
    void OnPermissionForbidden(const std::string& permission) {
        const std::string part = Permission::LastPart(permission);
        _genericModalFactory->ShowWithCloseButton(TextFor(part, "TITLE"), TextFor(part, "DESCRIPTION"));
    }

    std::string TextFor(const std::string& part, const std::string& which) const {
        const std::string ownId = "PERMISSION_FORBIDDEN_" + part + "_" + which;
        // A missing text shows by its id coming back unchanged. If the part is CAMERA and
        // "PERMISSION_FORBIDDEN_CAMERA_TITLE" returns itself, the title falls back to
        // "PERMISSION_FORBIDDEN_TITLE". Title and description fall back separately.
        const std::string own = _localization->getLocalizedText(ownId, true);
        return own != ownId ? own : _localization->getLocalizedText("PERMISSION_FORBIDDEN_" + which);
    }

    base::Ref<GenericModalFactory> _genericModalFactory;
    base::Ref<ILocalizationManager> _localization;
};
SERVICE(AndroidPermissionsManager).After("AssetDownloadManager");

}  // namespace Zelk
