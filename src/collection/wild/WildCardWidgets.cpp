/*
 * Draws the bar of tokens toward the next wild card, raises the wild card button above other
 * canvases while it is lifted, and sets up two modal windows. Setting the bar at once and filling
 * it over time both end in Draw, and both first kill the tween kept in _filling, so an old
 * animation cannot overwrite a newer value. The token modal takes its numbers from the collection
 * whenever it is shown.
 */
#include "collection/wild/WildCardWidgets.h"

#include "collection/album/AlbumModalController.h"

namespace Zelk {

DESCRIBE(WildCardTokenProgressWidget, BASE(engine::Component), FIELD(_wildCardTokenButton), FIELD(_wctProgressBar),
         FIELD(_wctProgressText), FIELD(_wcOnProgressBar), FIELD(_fillDelaySeconds), FIELD(_fillSeconds));
DESCRIBE(WildCardButtonWidget, BASE(engine::Component), FIELD(_wildCardButton), FIELD(_canvas), FIELD(_shineEffect),
         FIELD(_notifierWidget));

void WildCardTokenProgressWidget::SetProgress(int tokens, int tokensPerWildCard) {
    _filling.Kill();
    Draw(float(tokens), tokensPerWildCard);
}

engine::Tween WildCardTokenProgressWidget::Fill(int from, int to, int tokensPerWildCard) {
    _filling.Kill();
    const auto draw = [this, tokensPerWildCard](float tokens) { Draw(tokens, tokensPerWildCard); };
    // Kept as well as returned: SetProgress, the next Fill and OnDisable can stop it, while the
    // caller gets it to build on.
    _filling = engine::Tween::Value(this, float(from), float(to), _fillSeconds, draw);
    return _filling.SetEase(engine::Ease::OutSine).SetDelay(_fillDelaySeconds);
}

void WildCardTokenProgressWidget::Draw(float tokens, int tokensPerWildCard) {
    _wctProgressBar->SetProgress(tokens / float(tokensPerWildCard));
    // The bar takes the fraction, the text the nearest whole number: halfway through a tween, 12.4
    // of 50 puts the bar at 0.248 and reads "12/50".
    _wctProgressText->text = fmt::format("{}/{}", std::lround(tokens), tokensPerWildCard);
}

void WildCardButtonWidget::OnCreate() {
    _notifierWidget->Init(_wildCards);
    _lifts.Changed.Add(this, &WildCardButtonWidget::SetLifted);
}

void WildCardButtonWidget::SetLifted(bool isLifted) {
    _canvas->overrideSorting = isLifted;
    _shineEffect->SetActive(isLifted);
}

// --- The two windows that explain them ---

// For a player who has no wild card yet. Its button is never on.
class WildCardModalController : public AlbumModalController<> {};
MODAL(WildCardModal, WildCardModalController);

class WildCardTokenModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<WildCardTokenProgressWidget> _wctProgressWidget;
};
DESCRIBE(WildCardTokenModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_wctProgressWidget));

class WildCardTokenModalController : public AlbumModalController<WildCardTokenModalViewPresenter> {
protected:
    void OnShow() override {
        ModalsController::OnShow();
        const int price = _collection->Catalog().TokensPerWildCard();
        // Whole prices are left out, since the bar shows one wild card only: 130 tokens at a price
        // of 50 read "30/50", and exactly 100 read "0/50". The price must not be zero here.
        View()._wctProgressWidget->SetProgress(_collection->WildCardTokenAmount() % price, price);
    }
};
MODAL(WildCardTokenModal, WildCardTokenModalController);

}  // namespace Zelk
