#pragma once

#include "base/Hold.h"
#include "core/context/IContext.h"
#include "engine/ui/Button.h"
#include "hud/frame/SlidingPanel.h"

namespace engine {
class Canvas;
}

namespace Zelk {

class CurrencyImpactReceiver;
class GenericHudManager;
class IModalsManager;
class IScreensManager;
class IUIWalletManager;

// One piece of the top bar. It is there with the bar, and by itself, over any modal, while somebody holds it there.
class TopBarWidget : public engine::Component {
public:
    DESCRIBED;
    static constexpr int TopSortingOrder = 320;  // over the modals, under what flies

    base::Event<> OnClicked;

    virtual void Init(IContext& context);
    void SetWanted(bool wanted);
    base::Hold TemporaryShow();  // it takes no taps while it stands over a modal
    // The same for what comes in, but a modal that has waited until all has landed opens over it.
    base::Hold ShowGain();
    bool IsShown() const { return _body->IsShown(); }

protected:
    // Brings what it shows up to date, in every frame in which it is shown; at once when it has just come.
    virtual void Refresh(bool /*atOnce*/) {}
    virtual float PlaceX() const;
    virtual bool TakesTaps() const { return _isWanted; }
    // The action runs once the showing of a level's rewards has been cut short.
    void TriggerClickAction(base::Delegate<> action) const;
    void Apply();
    void OnUpdate() override { Apply(); }

    base::Ref<IContext> _context;
    base::Ref<GenericHudManager> _hud;
    base::Ref<IUIWalletManager> _uiWallet;
    base::Ref<engine::Button> _button;
    base::Ref<CurrencyImpactReceiver> _impactReceiver;  // does not slide, so flights can aim at it beforehand
    bool _isWanted = false;

private:
    void OnButton() { OnClicked(); }

    base::Ref<SlidingPanel> _body;
    base::Ref<engine::Canvas> _canvas;
    float _levelX = 0;  // where it stands on the screens of levels; 0: as on the maps

    base::Ref<IModalsManager> _modals;
    base::Ref<IScreensManager> _screens;
    base::Holds _temporaryShows, _gains;
    bool _areGainsOverModals = false;
    float _defaultX = 0;
};

}  // namespace Zelk
