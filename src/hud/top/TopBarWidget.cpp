/*
 * Works out whether a piece of the top bar is there, where it stands and whether it is drawn over
 * the modals. SetWanted, TemporaryShow and ShowGain only change state and then call Apply, which
 * derives everything anew from that state. Apply also runs from OnUpdate, and this is how a hold
 * that has been let go takes effect without a call of its own. Init has to come first, since Apply
 * returns early until _modals is set.
 */
#include "hud/top/TopBarWidget.h"

#include "engine/ui/Canvas.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(TopBarWidget, BASE(engine::Component), FIELD(_body), FIELD(_canvas), FIELD(_button), FIELD(_impactReceiver),
         FIELD(_levelX));

void TopBarWidget::Init(IContext& context) {
    _context = &context;
    _hud = context.Resolve<GenericHudManager>();
    _uiWallet = context.Resolve<IUIWalletManager>();
    _modals = context.Resolve<IModalsManager>();
    _screens = context.Resolve<IScreensManager>();
    _defaultX = Owner().Rect()->AnchoredPosition().x;
    _canvas->order = TopSortingOrder;
    if (_button) _button->Clicked.Add(this, &TopBarWidget::OnButton);
    if (_impactReceiver) _uiWallet->CurrenciesAnimator().AddReceiver(*_impactReceiver);
}

void TopBarWidget::SetWanted(bool wanted) {
    _isWanted = wanted;
    Apply();
}

base::Hold TopBarWidget::TemporaryShow() {
    base::Hold hold = _temporaryShows.Take("temporary");
    Apply();
    return hold;
}

base::Hold TopBarWidget::ShowGain() {
    _areGainsOverModals = _modals->IsShowingAModal();
    base::Hold hold = _gains.Take("gain");
    Apply();
    return hold;
}

float TopBarWidget::PlaceX() const {
    return _levelX != 0 && HasAny(ScreenType::Levels, _screens->TargetScreen()) ? _levelX : _defaultX;
}

void TopBarWidget::Apply() {
    if (!_modals) return;
    const bool isShown = _isWanted || _temporaryShows.Any() || _gains.Any();
    // Asked before SetShown changes the answer; Refresh needs to know whether the body comes in
    // this very frame.
    const bool comes = isShown && !_body->IsShown();
    _body->SetShown(isShown);
    if (!isShown) return;

    const bool hasModal = _modals->IsShowingAModal();
    // While the wallet is visualizing, the flag follows the modals, so a gain also rises over one
    // that opens midway. After that it keeps its last value: a modal opened later covers the
    // counter even if a gain hold is still out.
    if (_uiWallet->IsVisualizing()) _areGainsOverModals = hasModal;
    const bool isLifted = hasModal && (_temporaryShows.Any() || (_gains.Any() && _areGainsOverModals));
    _canvas->overrideSorting = isLifted;
    _body->GetComponent<engine::CanvasGroup>()->catchesTouches = TakesTaps() && !isLifted;
    engine::RectTransform& rect = *Owner().Rect();
    if (const engine::Vec2 place{PlaceX(), rect.AnchoredPosition().y}; place.x != rect.AnchoredPosition().x) {
        rect.SetAnchoredPosition(place);
    }
    Refresh(comes);
}

void TopBarWidget::TriggerClickAction(base::Delegate<> action) const { _hud->ThroughFlow(std::move(action)); }

}  // namespace Zelk
