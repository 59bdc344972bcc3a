#include "core/context/Services.h"
#include "services/helpdesk/IHelpDeskImpl.h"
#include "services/platform/VantorManager.h"

namespace Zelk {

// The publisher has one support page for everything, and tells the game nothing of what happens there.
class VantorZendeskWrapper : public base::Service, public IHelpDeskImpl, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _platform = context.Resolve<VantorManager>(); }

    void ShowHelpCenterWithConfig(const HelCenterOptions&) override { _platform->showSupport(); }
    void ShowRequestCreationWithConfig(const ContactConfig&) override { _platform->showSupport(); }
    void ShowRequestList() override { _platform->showSupport(); }

private:
    base::Ref<VantorManager> _platform;
};
SERVICE(VantorZendeskWrapper, IHelpDeskImpl).After("HelpDeskManager");

}  // namespace Zelk
