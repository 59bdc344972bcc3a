#pragma once

#include "hud/frame/GenericHudManager.h"
#include "hud/top/TopBarCounters.h"
#include "ui/views/ModalsType.h"

namespace Zelk {

class AsyncAvatar;
class BalanceIncrementAnimation;
class ClockCountdownText;

// The upper strip of the HUD: which of its widgets stand on which screen, and what its buttons open.
class TopBarController : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);

    void ShowHud(bool shown);  // may be said in every frame
    base::Hold TemporaryShow(TopBarWidgets widgets, float delay);
    base::Hold ShowStarsInEditMode() { return _starsWidget->ShowWithProgressBar(); }
    StarsTopBarWidget& Stars() const { return *_starsWidget; }

    void MenuButtonClickHandler();
    void CloseCurrentScreen();  // leaves an event's map

private:
    void ShowAll();
    void SetAvatar();
    void OnScheduled(const CurrencyDictionary& currencies);
    void AnimateDelta(const CurrencyDictionary& currencies, float flightTime);
    TopBarWidget* CounterOf(const std::string& currencyUid) const;
    base::Async<> KeepUpDuringFlights(base::Ref<TopBarWidget> widget);
    void ProfileButtonClickHandler();
    void OpenThroughFlow(ModalsType type, std::string tag);

    base::Ref<TopBarWidget> _livesWidget, _walletWidget, _scoreWidget, _menuButton, _profileWidget, _eventWidget;
    base::Ref<StarsTopBarWidget> _starsWidget;
    base::Ref<BalanceIncrementAnimation> _gains;
    base::Ref<AsyncAvatar> _avatar;
    base::Ref<ClockCountdownText> _eventCountdown;
    base::Ref<PaletteApplier> _paletteApplier;

    base::Ref<IContext> _context;
    base::Ref<GenericHudManager> _hud;
    base::Ref<IUIWalletManager> _uiWallet;
    bool _isShown = false;
};

}  // namespace Zelk
