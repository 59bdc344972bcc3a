#include "config/IConfig.h"
#include "player/wallet/IWalletManager.h"
#include "store/shop/StoreItemViews.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// "vip/StoreTile": a product in the store. It is grey while the player cannot order it.
class VIPStoreItem : public BaseStoreItemView, public IStoreTile {
public:
    DESCRIBED;

    void ShowInStore(const StoreTileVisit& visit) override {
        const auto product = visit.services->Resolve<IConfig>()->Get<VIPProductsConfg>(visit.uid);
        if (!product) return;
        const bool canPurchase =
            visit.services->Resolve<IWalletManager>()->CanMakeTransaction(Transaction().Spend("vip", product->Price));
        _onlyAnnounces = canPurchase && product->ComingSoon;
        _price->text = std::to_string(product->Price);
        for (const auto& part : _greyParts) part->grey = canPurchase && !product->ComingSoon ? 0 : 1;
        _comingSoonHolder->SetActive(product->ComingSoon);
    }

protected:
    void OnCreate() override {
        BaseStoreItemView::OnCreate();
        _button->Clicked.Add(this, &VIPStoreItem::OnTap);
    }

private:
    // To a player who has too few coins the store itself tells how to earn them.
    void OnTap() {
        if (_onlyAnnounces) return _genericSpeechBubble->ShowSpeechBubble("COMING_SOON_BUTTON_TITLE", _price->Owner());
        OnClick(StoreItem(Item()), 0);
    }

    base::Ref<engine::Button> _button;
    base::Ref<engine::Label> _price;
    std::vector<base::Ref<engine::CanvasGroup>> _greyParts;
    base::Ref<engine::SceneObject> _comingSoonHolder;
    base::Ref<GenericSpeechBubble> _genericSpeechBubble;
    bool _onlyAnnounces = false;
};
DESCRIBE(VIPStoreItem, BASE(BaseStoreItemView), FIELD(_button), FIELD(_price), FIELD(_greyParts),
         FIELD(_comingSoonHolder), FIELD(_genericSpeechBubble));

}  // namespace Zelk
