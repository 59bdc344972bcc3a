/*
 * Fills a popup with a sight's picture and name and slides it in; InitView and Hide both move it
 * through SlideTo, and button presses are passed on as the popup's own events.
 */
#include "meta/sights/parts/MapPOIConditionPopup.h"

#include "core/text/TextUtility.h"
#include "engine/motion/Tween.h"

namespace Zelk {

DESCRIBE(ResourceItem, BASE(engine::Component), FIELD(_image), FIELD(_requiredText), FIELD(_notEnoughText));
DESCRIBE(MapPOIConditionPopupViewPresenter, BASE(ViewPresenter), FIELD(_resourceGrid), FIELD(_poiImage),
         FIELD(_wonderText), FIELD(_buildButton), FIELD(_buyButton), FIELD(_askFriendsButton));

void ResourceItem::SetAmount(int64_t amount, bool enough) {
    _requiredText->Owner().SetActive(enough);
    // Exactly one of the two labels is shown, and the amount is written to that one.
    _notEnoughText->Owner().SetActive(!enough);
    (enough ? _requiredText : _notEnoughText)->text = ToCurrency(amount);
}

void MapPOIConditionPopupViewPresenter::OnCreate() {
    ViewPresenter::OnCreate();
    _buyButton->Clicked.Add(this, [this] { OnBuy(); });
    _askFriendsButton->Clicked.Add(this, [this] { OnAskFriends(); });
}

void MapPOIConditionPopupViewPresenter::InitView(const POIEntity& entity) {
    SlideTo(FinalPosY);
    _poiImage->sprite = engine::Asset<engine::Sprite>(entity.IconName());
    _wonderText->text = entity.Name();
    // Sets the buttons anew, so nothing from an earlier sight stays visible.
    _buildButton->Owner().SetActive(true);
    _buyButton->Owner().SetActive(false);
    _askFriendsButton->Owner().SetActive(false);
    _resourceGrid->DestroyChildren();
}

void MapPOIConditionPopupViewPresenter::SlideTo(float y) {
    // A slide still under way is ended first; otherwise a Hide soon after InitView would leave two
    // tweens pulling at the same height.
    engine::Tween::KillAll(Owner());
    engine::Tween::MoveLocalY(Owner(), y, Duration);
}

}  // namespace Zelk
