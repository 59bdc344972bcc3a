#include "core/context/Services.h"
#include "store/purchases/IAPClaimModal.h"
#include "store/purchases/IapPurchaseProcessor.h"

namespace Zelk {

// Shows the purchases that arrive by themselves: after a restart, a lost reply or a restore.
class IapPurchasesMonitor : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        context.Resolve<IapManager>()->PaidUnasked.Add(this, [this](const std::string& uid) { Show(uid); });
    }

private:
    base::Async<> Show(std::string productUid) {
        const auto product = _context->Resolve<IapManager>()->GetIapConfig(productUid);
        const bool isInStore = _context->Resolve<IModalsManager>()->IsShowingModal(ModalsType::Store);
        auto claim = ShowClaimModal(*_context, {product->Icon, product->IconPrefab, product->Name, GoodsOf(*product)},
                                    isInStore ? ShowMode::Immediate : ShowMode::Delayed);
        const ModalEnd end = co_await claim;
        if (end == ModalEnd::Closed && _context)
            _context->Resolve<IapPurchaseProcessor>()->ShowWhatFollows({productUid});
    }

    base::Ref<IContext> _context;
};
SERVICE(IapPurchasesMonitor);

}  // namespace Zelk
