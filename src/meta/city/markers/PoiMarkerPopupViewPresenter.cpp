/*
 * Fills a sliding panel from a Content, with different returns for finished, locked and open ones;
 * closing only slides it out again.
 */
#include "meta/city/markers/PoiMarkerPopupViewPresenter.h"

#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(PoiMarkerPopupViewPresenter, BASE(ViewPresenter), FIELD(_characterImage), FIELD(_nameText), FIELD(_subText),
         FIELD(_descriptionText), FIELD(_actionButton), FIELD(_price), FIELD(_lockedObject));

void PoiMarkerPopupViewPresenter::OnCreate() {
    ViewPresenter::OnCreate();
    _actionButton->Clicked.Add(this, [this] {
        // Subscribed once and read at the tap, so a later InitView can replace _onGo without
        // adding a second handler.
        if (_onGo) _onGo();
    });
}

void PoiMarkerPopupViewPresenter::InitView(Content content) {
    SlideTo(FinalPosY);
    _characterImage->sprite = engine::Asset<engine::Sprite>(content.sprite);
    _nameText->SetTextId(content.nameTextId);
    _subText->SetTextId(content.jobTextId);
    _actionButton->Owner().SetActive(!content.isFinished);
    if (content.isFinished) return _descriptionText->SetTextId("POI_MARKER_COMPLETED");

    _onGo = std::move(content.onGo);
    _actionButton->interactable = !content.isLocked;
    _lockedObject->SetActive(content.isLocked);
    _price->Owner().SetActive(!content.isLocked && !content.price.Currencies.empty());
    if (content.isLocked) return _descriptionText->SetRawText(content.description);
    _descriptionText->SetTextId(content.description);
    // An empty price has hidden its owner above, and leaving here keeps begin() of an empty map
    // from being dereferenced.
    if (!_price->Owner().Active()) return;
    const auto& [currency, amount] = *content.price.Currencies.begin();
    _price->Setup(CurrencyIcon(currency), amount);
}

void PoiMarkerPopupViewPresenter::SlideTo(float y) {
    // A close during the 0.3 second opening must end that slide first, or two tweens would pull
    // towards 130 and 2000 at once.
    _slide.Kill();
    _slide = engine::Tween::MoveLocalY(Owner(), y, Duration);
}

}  // namespace Zelk
