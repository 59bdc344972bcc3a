#include "player/wallet/IWalletManager.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/widgets/amounts/CurrencyIcon.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

namespace Zelk {

// Beside a counter in a window: what the player has of one currency, without waiting for flights.
class LightweightWalletWidget : public ContextedUiBehaviour {
public:
    DESCRIBED;

protected:
    void InitWithContextInternal(IContext& context) override { _wallet = context.Find<IWalletManager>(); }
    void OnEnable() override { GetComponent<UICurrencyBaseComponent>()->Setup(CurrencyIcon(_currency), Balance()); }
    void OnUpdate() override { GetComponent<UICurrencyBaseComponent>()->CountTo(Balance()); }

private:
    int64_t Balance() const { return _wallet ? _wallet->Balance().GetCurrencyDelta(_currency) : 0; }

    std::string _currency = "regular";
    base::Ref<IWalletManager> _wallet;
};
DESCRIBE(LightweightWalletWidget, BASE(ContextedUiBehaviour), FIELD(_currency));

}  // namespace Zelk
