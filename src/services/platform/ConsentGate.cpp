#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "services/platform/VantorManager.h"

namespace Zelk {

// Holds the start until the player has answered the policies. It listens from the first step on, so that an answer of
// an earlier start costs no frame.
class ConsentGate : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _manager = context.Resolve<VantorManager>();
        _manager->addPolicyListener(nullptr, {this, &ConsentGate::OnPoliciesCompleted});
    }

    base::Async<> Pass() {
        co_await _manager->ShowPolicies();
        while (!_isCompleted) co_await base::NextFrame();
    }

private:
    void OnPoliciesCompleted(const std::string&) {
        const bool accepted = _manager->didAcceptPolicyControl(vantorCommon::THIRDPARTYTARGETEDADVERTISING);
        _manager->setLimitEventAndDataUsage(!accepted);
        _isCompleted = true;
    }

    base::Ref<VantorManager> _manager;
    bool _isCompleted = false;
};
SERVICE(ConsentGate).After("VantorManager");

static base::Async<> WaitForConsent(IncrementalContext& game) { return game.Resolve<ConsentGate>()->Pass(); }
START_STEP("PolicyConsentCommand", WaitForConsent);

}  // namespace Zelk
