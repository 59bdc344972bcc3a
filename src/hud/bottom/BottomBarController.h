#pragma once

#include "hud/bottom/BottomBarButtonController.h"
#include "hud/bottom/MapScreenFlowButtonsController.h"
#include "hud/frame/SlidingPanel.h"
#include "player/wallet/CurrencyDictionary.h"
#include "ui/views/ScreenType.h"

namespace engine {
class Canvas;
class CanvasGroup;
}  // namespace engine

namespace Zelk {

class CurrencyImpactReceiver;
class IModalsManager;
class IScreensManager;
class PaletteApplier;
class ScreensController;

// The tabs along the lower edge, with the flow buttons above them. The bar stays, and stands in front, while the modal
// of one of its tabs is open, so that the player can go from one to the next.
class BottomBarController : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);

    void SetWanted(bool wanted, bool withFlowButtons);  // said in every frame
    base::Event<> ShownStateChanged;
    bool IsShown() const { return _bar->IsShown(); }
    bool IsReady() const { return _bar->IsAtRest(); }
    ButtonType Selected() const { return _selected; }

    void OpenTab(ButtonType type);  // unless a modal is open or in line
    // In place of the way home, until the screen changes.
    void OverrideBackButtonAction(base::Delegate<> action) { _backButtonAction = std::move(action); }

    BottomBarButtonController& Button(ButtonType type) const;
    engine::Vec2 PositionOf(ButtonType type) const;  // on the screen, wherever the bar is now
    MapScreenFlowButtonsController& MapScreenFlowButtons() const { return *_flowButtons; }

private:
    ButtonType OpenTabType() const;
    void OnShow();
    void RefreshLocks();
    void RefreshForCurrentScreen();
    void SelectButton(ButtonType type);
    void ShowLoneIcon();
    void FadeWithScreen();
    base::Async<> ShowSpeechBubbleWhenReady();
    base::Async<> ShowCollectionDuringFlights();

    void OnTap(ButtonType type, bool isLocked);
    void OnTabTap(ButtonType type, bool isLocked);
    void OnMainTap();
    void GoHome();
    void OnScreenChanging(ScreenType, ScreensController*) { _backButtonAction = nullptr; }
    void OnScreenChanged(ScreenType, ScreensController*);
    void OnFlightStarted(const CurrencyDictionary& currencies, float);

    base::Ref<SlidingPanel> _bar, _loneIcon;
    base::Ref<engine::Image> _loneIconImage, _flagImage;
    base::Ref<engine::Label> _currentLocationText;
    base::Ref<engine::Canvas> _canvas;
    base::Ref<engine::CanvasGroup> _canvasGroup;
    float _fadeTime = 0.2f;
    std::vector<base::Ref<BottomBarButtonController>> _buttons;
    base::Ref<MapScreenFlowButtonsController> _flowButtons;
    base::Ref<CurrencyImpactReceiver> _collectionReceiver;
    base::Ref<PaletteApplier> _paletteApplier;

    base::Ref<IContext> _context;
    base::Ref<GenericHudManager> _hud;
    base::Ref<IModalsManager> _modals;
    base::Ref<IScreensManager> _screens;
    base::Delegate<> _backButtonAction;
    ButtonType _selected = ButtonType::None, _selectedByScreen = ButtonType::None;
};

}  // namespace Zelk
