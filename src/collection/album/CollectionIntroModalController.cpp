#include "collection/CollectionResourceManager.h"
#include "collection/album/AlbumModalController.h"
#include "collection/cards/CardView.h"
#include "core/analytics/events/InteractionEvents.h"

namespace Zelk {

// Holds up some of the first set's cards, as a promise.
class CollectionIntroModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    std::vector<base::Ref<CardView>> _cards;  // the first gets the rarest
};
DESCRIBE(CollectionIntroModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_cards));

// Whoever opens it gives the first pack afterwards: see CollectionWindows.
class CollectionIntroModalController : public AlbumModalController<CollectionIntroModalViewPresenter> {
protected:
    void OnShow() override {
        ModalsController::OnShow();
        LogInteraction("auto_popups", "collections", "intro");
        _services->Resolve<CollectionResourceManager>()->PreWarm();
        const CardCatalog& catalog = _collection->Catalog();
        if (catalog.Sets().empty()) return;
        const auto& cards = catalog.GetCardsOfSet(catalog.Sets().front()->Uid);
        for (size_t i = 0; i < std::min(cards.size(), View()._cards.size()); i++) {
            View()._cards[i]->SetCard(cards[i], CardSide::Face);
            View()._cards[i]->DisableTouchable();
        }
    }
    void OnHide() override { LogInteraction("tap_on_auto_popups", "collections_clicks", "intro"); }
};
MODAL(CollectionIntroModal, CollectionIntroModalController);

// The rules, on one page.
class CollectionInfoModalController : public AlbumModalController<> {};
MODAL(CollectionInfoModal, CollectionInfoModalController);

}  // namespace Zelk
