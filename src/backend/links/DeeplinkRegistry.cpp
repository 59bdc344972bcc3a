/*
 * Registers short links with the backend, throwing when refused, and looks long links up through
 * AskAboutLink, which puts up with a late login.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/links/AskAboutLink.h"
#include "core/context/Services.h"
#include "services/sharing/FirebaseManager.h"

namespace Zelk {

class DeeplinkRegistry : public base::Service, public IDeeplinkRegistry, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _backend = context.Resolve<BrainCloudManager>(); }

    base::Async<> RegisterDeeplink(std::string shortLink, std::string longLink) override {
        const BCDeepLinkData reply = co_await _backend->Send(Backend::RegisterDeeplink, shortLink, longLink);
        // A request that got through can still be refused, so the status in the reply is checked
        // as well.
        if (reply.LinkStatus != SocialLinkStatus::Success) throw base::Unavailable(base::ToText(reply.LinkStatus));
    }

    base::Async<std::string> LongLinkOf(std::string shortLink) override {
        const auto answer = AskAboutLink(*_backend, Backend::ResolveLink, shortLink);
        const std::optional<BCDeepLinkData> reply = co_await answer;
        // No reply in time comes out as an empty string, which a caller cannot tell from a reply
        // whose Deeplink is empty.
        co_return reply ? reply->Deeplink : std::string();
    }

private:
    base::Ref<BrainCloudManager> _backend;
};
SERVICE(DeeplinkRegistry, IDeeplinkRegistry).After("FirebaseManager");

}  // namespace Zelk
