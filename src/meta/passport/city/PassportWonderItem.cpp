/*
 * Draws one wonder and turns taps on it into events for the page. Setup must come first: it copies
 * the wonder, decides whether this is its reveal and hides both action buttons. SetAsNextWonder
 * may then bring one of them back.
 */
#include "meta/passport/city/PassportWonderItem.h"

#include "config/tables/Map.h"
#include "meta/city/wonders/WondersManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"

namespace Zelk {

DESCRIBE(PassportWonderItem, BASE(engine::Component), FIELD(_button), FIELD(_giftboxButton), FIELD(_goButton),
         FIELD(_wonderIcons), FIELD(_hiddenWonderView), FIELD(_lockedLocationWonderView), FIELD(_revealedWonderView),
         FIELD(_wonderItemText), FIELD(_goButtonAnimator), FIELD(_checkmarkAnimator), FIELD(_wonderRestoreButton));

void PassportWonderItem::OnCreate() {
    _button->Clicked.Add(this, &PassportWonderItem::ButtonHandler);
    _giftboxButton->Clicked.Add(this, [this] { GiftboxClicked(*this); });
    _goButton->Clicked.Add(this, [this] { GoClicked(); });
}

void PassportWonderItem::Setup(IContext& context, const Wonder& wonder) {
    const auto locations = context.Resolve<ILocationManager>();
    // The last win is taken from the player's current city, which need not be the one on the page.
    const std::string lastWin =
        locations->GetHighestPassedLevelUid(context.Resolve<IPlayerManager>()->CurrentLocationUid());
    _wonder = wonder;
    _isLocationLocked = !locations->IsLocationUnlocked(wonder.LocationUid);
    _justRevealed = wonder.JustRevealed && lastWin == wonder.LevelUid;
    // Cleared at once so that a later Setup does not reveal it again; this item keeps its own flag
    // and still counts as restored.
    if (_justRevealed) context.Resolve<WondersManager>()->ClearJustRevealed(wonder.Uid);
    Owner().SetName(wonder.Uid);

    const auto sight = context.Resolve<IConfig>()->Get<POIEntityConfig>(wonder.POIEntityUid);
    // A wonder without an entry in the table uses the name and icon that it carries itself.
    const std::string name = sight ? sight->Name : wonder.FallbackName,
                      icon = sight ? sight->Icon : wonder.FallbackIcon;
    name.empty() ? _wonderItemText->ClearText() : _wonderItemText->SetTextId(name);
    for (const auto& image : _wonderIcons) image->Show(icon.empty() ? "Fauna_Icon" : icon);

    _revealedWonderView->SetActive(IsRestored());
    _checkmarkAnimator->SetEnabled(_justRevealed);
    _hiddenWonderView->SetActive(!IsRestored());
    _lockedLocationWonderView->SetActive(_isLocationLocked);
    _wonderRestoreButton->Setup(wonder, {this, [this] { RestoreClicked(); }});
    _wonderRestoreButton->Owner().SetActive(false);
    _goButton->Owner().SetActive(false);
}

void PassportWonderItem::SetAsNextWonder(bool previousJustRevealed) {
    if (_isLocationLocked) return;
    // The next wonder offers either restoring or going on to play, never both.
    _wonderRestoreButton->Owner().SetActive(_wonder.CanBeRestored());
    _goButton->Owner().SetActive(!_wonder.CanBeRestored());
    _goButtonAnimator->SetEnabled(previousJustRevealed);
}

void PassportWonderItem::ButtonHandler() {
    if (_isLocationLocked) return;
    // An unrestored wonder answers a tap anywhere on it as if its gift box had been tapped.
    IsRestored() ? Clicked(*this) : GiftboxClicked(*this);
}

}  // namespace Zelk
