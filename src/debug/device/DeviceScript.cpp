/*
 * Adds a "device" step to the play scripts. The word after it picks one branch, which resolves the
 * matching service from the context and makes a single call on it. An unknown word throws BadData.
 */
#include "core/context/Services.h"
#include "engine/app/PlayScript.h"
#include "services/ads/VideoAdsPlayer.h"
#include "services/device/AndroidPermissionsController.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "services/identity/VantorRave.h"
#include "services/platform/VantorManager.h"
#include "services/sharing/FirebaseManager.h"

namespace Zelk {

// The script step "device WHAT" asks one of the device's services directly, wherever the game is.
class DeviceScript : public base::Service, public IContextInitializable {
public:
    // The step holds a reference to the context and nothing of this object, which is why Ask is
    // static and gets the context handed in.
    void InitializeByContext(IContext& context) override {
        engine::PlayScript::Add(
            "device", [context = base::Ref(&context)](engine::App&, const std::string& what) { Ask(*context, what); });
    }

private:
    // Words are compared exactly, so "Camera" or a trailing space ends in the exception. Services
    // are resolved when the step runs, not when it is added.
    static void Ask(IContext& context, const std::string& what) {
        if (what == "signin") {
            context.Resolve<VantorRave>()->presentSignIn();
        } else if (what == "profile") {
            context.Resolve<VantorRave>()->presentProfile();
        } else if (what == "help") {
            context.Resolve<HelpDeskManager>()->ShowHelpCenter();
        } else if (what == "terms") {
            context.Resolve<VantorManager>()->showTerms();
        } else if (what == "alert") {
            context.Resolve<VantorManager>()->showNoConnectivityAlert();
        } else if (what == "film") {
            context.Resolve<VideoAdsPlayer>()->Play("script");
        } else if (what == "camera") {
            context.Resolve<AndroidPermissionsController>()->RequestPermission(Permission::Camera);
        } else if (what == "share") {
            context.Resolve<FirebaseManager>()->SharePOILink("script", "", "", "");
        } else {
            // Names the words of the branches above; a new branch needs its word added here as
            // well.
            throw base::BadData("device knows signin, profile, help, terms, alert, film, camera and share");
        }
    }
};
SERVICE(DeviceScript).After("VideoAdsPlayer");

}  // namespace Zelk
