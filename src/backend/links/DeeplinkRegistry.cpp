#include "backend/braincloud/BrainCloudManager.h"
#include "core/context/Services.h"
#include "protocol/backend/Links.h"
#include "services/sharing/FirebaseManager.h"

namespace Zelk {

class DeeplinkRegistry : public base::Service, public IDeeplinkRegistry, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _backend = context.Resolve<BrainCloudManager>(); }

    base::Async<> RegisterDeeplink(std::string shortLink, std::string longLink) override {
        const BCDeepLinkData reply = co_await _backend->Send(Backend::RegisterDeeplink, shortLink, longLink);
        if (reply.LinkStatus != SocialLinkStatus::Success) throw base::Unavailable(base::ToText(reply.LinkStatus));
    }

private:
    base::Ref<BrainCloudManager> _backend;
};
SERVICE(DeeplinkRegistry, IDeeplinkRegistry).After("FirebaseManager");

}  // namespace Zelk
