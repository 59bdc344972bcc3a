/*
 * Declares the component behind IUIWalletManager, which holds the state shared by visualisations
 * that may overlap. Origins gather between requests and go as a whole to the next one; amounts
 * underway belong to the running coroutine and are only referred to from here. Holds tell whether
 * something is being shown and whether the scrim is up. InitializeByContext has to run before
 * anything is requested, since the wallet and the HUD come from the context.
 */
#pragma once

#include "base/Hold.h"
#include "core/context/IContext.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/Transaction.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class CurrenciesAmountFloatingTexts;
class DroppableAnimator;
class GenericHudManager;
class IModalsManager;
class IScreensManager;
class IWalletManager;
class ScreensController;
struct LevelRewardInterruptionEvent;

class UIWalletManager : public engine::Component, public IUIWalletManager, public IContextInitializable {
public:
    DESCRIBED;
    static constexpr double FallbackTransactionModalsBlockingTime = 10;

    void InitializeByContext(IContext& context) override;

    base::Async<> VisualizeAllTransactionsWithTag(std::string transactionTag,
                                                  const CurrencyFlightSettings* settingsOverride = nullptr) override;
    void TriggerTransactionsWithTag(const std::string& transactionTag) override;
    // Flies what the player has not got.
    base::Async<> DebugVisualizeDelta(CurrencyDictionary amounts, const CurrencyFlightSettings* settingsOverride);

    void AddFlyingCurrencySourceTransform(const std::string& currencyUid, engine::SceneObject& from) override;
    void OverrideFlyingCurrencySourceTransform(const std::string& currencyUid, engine::SceneObject& from) override;
    void SetCurrencyInstance(const std::string& currencyUid, engine::SceneObject& instance) override;
    // Sources stay registered; only the objects that would fly themselves are forgotten.
    void ResetCurrencyInstances() override { _origins.instances.clear(); }

    int64_t NotYetShown(std::string_view currencyUid) const override;
    // True while at least one visualisation with income runs, including debug ones and those
    // without flying icons.
    bool IsVisualizing() const override { return _visualizations.Any(); }
    void Interrupt() override;
    Zelk::CurrenciesAnimator& CurrenciesAnimator() const override { return *_currenciesAnimator; }

protected:
    void OnUpdate() override;

private:
    using Objects = base::OrderedMap<std::string, std::vector<base::Ref<engine::SceneObject>>>;
    // Keyed by currency, with references that may turn null when an object is destroyed, so
    // readers check or erase them before use.
    struct Origins {
        Objects sources, instances;
        std::vector<engine::Vec2> GetSourcePositions(const std::string& currencyUid) const;
    };
    // What one visualisation has taken out of the pool and not landed yet. It is shown as arrived when this goes.
    struct Underway : base::Object {
        CurrencyDictionary amounts;
    };

    TransactionDelta TakeDelta(const std::string& transactionTag);
    // isBooked says that the amounts came out of the pool and are part of the player's balance;
    // only then may they count as not yet shown.
    base::Async<> Visualize(TransactionDelta delta, const CurrencyFlightSettings* settingsOverride, bool isBooked);
    base::Async<> Fly(TransactionDelta income, Origins origins, base::Ref<Underway> underway,
                      const CurrencyFlightSettings* settingsOverride);
    base::Async<> Drop(TransactionDelta income, Origins origins, base::Ref<Underway> underway);
    void ShowScrim(bool shown);
    void OnScrimClicked();
    void OnInterruption(const LevelRewardInterruptionEvent&) { Interrupt(); }
    // Flights aim at places on the current screen, so they are ended when it starts to change.
    void OnScreenChanging(ScreenType, ScreensController*) { Interrupt(); }
    void OnLivesChanged(bool isHidden);
    base::Async<> ShowLives();

    base::Ref<Zelk::CurrenciesAnimator> _currenciesAnimator;
    base::Ref<DroppableAnimator> _droppableAnimator;
    base::Ref<CurrenciesAmountFloatingTexts> _floatingTexts;
    base::Ref<engine::Button> _scrimButton;
    float _leftoverDelay = 1.5f;  // gains that nobody has shown fly by themselves after so long at rest

    base::Ref<IContext> _context;
    base::Ref<IWalletManager> _wallet;
    base::Ref<IModalsManager> _modals;
    base::Ref<IScreensManager> _screens;
    base::Ref<GenericHudManager> _hud;
    Origins _origins;
    // Refers to locals of running Visualize calls. Ended ones leave null entries, which the next
    // Visualize removes and NotYetShown skips.
    std::vector<base::Ref<Underway>> _underway;
    // Taken by tag and given back when the coroutine's scope ends. Fly alone takes a scrim, so
    // drops leave the screen open to touches.
    base::Holds _visualizations, _scrims;
    engine::Tween _scrimFade;
    // Clock time before which OnUpdate starts no flight by itself; it moves on as long as anything
    // is in the way.
    double _busyUntil = 0;
    // Only ever counts up. A drop compares it with its own copy, so nobody has to clear it.
    int _interruptions = 0;
};

}  // namespace Zelk
