#include "base/JsonOrNull.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/app/Application.h"
#include "extras/links/DeepLinkManager.h"
#include "services/platform/NotificationCenter.h"
#include "services/sharing/DeviceSharing.h"

#include <nlohmann/json.hpp>

namespace Zelk {

// Brings the queue the links of the device: the one that the game was started with, those that are opened while it
// runs, and those of the publisher's library. Short links are left to FirebaseManager, which looks them up.
class CustomDeepLinkProvider : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _links = context.Resolve<DeepLinkManager>();
        engine::Application::LinkOpened.Add(this, &CustomDeepLinkProvider::OnDeepLinkEvent);
        engine::Application::Paused.Add(this, &CustomDeepLinkProvider::OnPaused);
        context.Resolve<NotificationCenter>()->AddObserver({this, &CustomDeepLinkProvider::OnVantorDeepLinkReceived},
                                                           vantorCommon::NOTIFICATION_DEEPLINK_ONDEEPLINKRECEIVED);
        // Taken, so that a restart does not open it again.
        if (!DeviceSharing::IsShortLink(engine::Application::LaunchLink)) {
            OnDeepLinkEvent(std::exchange(engine::Application::LaunchLink, ""));
        }
    }

private:
    void OnDeepLinkEvent(const std::string& url) {
        if (_links && !DeviceSharing::IsShortLink(url)) _links->NotifyUrl(url);
    }
    void OnPaused(bool isPaused) {
        if (_links) _links->OnApplicationFocus(!isPaused);
    }

    void OnVantorDeepLinkReceived(const std::string& text) {
        const auto json = base::ParseJsonOrNull(text);
        const auto valueOf = [&](const char* key) {
            return json.is_object() && json.contains(key) && json[key].is_string() ? json[key].get<std::string>() : "";
        };
        std::string url = valueOf("deepLinkString").empty() ? valueOf("link") : valueOf("deepLinkString");
        if (!url.empty()) {
            std::erase(url, '\\');
            url.erase(url.find_last_not_of('"') + 1);
            url.erase(0, url.find_first_not_of('"'));
            engine::Application::LinkOpened.Guarded(url);
        } else if (json.contains("af_status")) {
            return;  // tells where an install came from
        } else if (valueOf("error").empty()) {
            BDebug::LogError(LogCat::DeepLink,
                             "Received a deeplink with an error: {} without deepLinkString or link parameter", text);
        } else if (Connectivity::Reachable) {
            BDebug::LogError(LogCat::DeepLink, "Received a deeplink with an error: {}", text);
        }
    }

    base::Ref<DeepLinkManager> _links;
};
SERVICE(CustomDeepLinkProvider).After("DeepLinkManager");

}  // namespace Zelk
