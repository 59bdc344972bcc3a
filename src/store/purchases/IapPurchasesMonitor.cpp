#include "core/context/Services.h"
#include "store/purchases/IAPClaimModal.h"
#include "store/purchases/IapPurchaseProcessor.h"

namespace Zelk {

// Shows the purchases that arrive by themselves: after a restart, a lost reply or a restore.
class IapPurchasesMonitor : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        context.Resolve<IapManager>()->PaidUnasked.Add(this, [this](const auto& uids) { Show(uids); });
    }

private:
    // Several come in one window, under a name for them all.
    base::Async<> Show(std::vector<std::string> productUids) {
        BoughtThing thing;
        for (const std::string& uid : productUids) {
            const auto product = _context->Resolve<IapManager>()->GetIapConfig(uid);
            thing.icon = product->Icon;
            thing.iconPrefab = product->IconPrefab;
            thing.name = productUids.size() == 1 ? product->Name : "IAP_SEVERAL_NAME";
            thing.goods += GoodsOf(*product);
        }
        // Whoever has asked for them, in the store or in the settings, sees at once that they are there.
        const auto modals = _context->Resolve<IModalsManager>();
        const bool isAwaited =
            modals->IsShowingModal(ModalsType::Store) || modals->IsShowingModal(ModalsType::SettingsModal);
        auto claim = ShowClaimModal(*_context, thing, isAwaited ? ShowMode::Immediate : ShowMode::Delayed, true);
        const ModalEnd end = co_await claim;
        if (end == ModalEnd::Closed && _context)
            _context->Resolve<IapPurchaseProcessor>()->ShowWhatFollows({productUids.back()});
    }

    base::Ref<IContext> _context;
};
SERVICE(IapPurchasesMonitor);

}  // namespace Zelk
