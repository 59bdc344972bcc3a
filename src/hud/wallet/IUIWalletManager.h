#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "player/wallet/CurrencyDictionary.h"

namespace engine {
class SceneObject;
}

namespace Zelk {

class CurrenciesAnimator;
struct CurrencyFlightSettings;

// Lets the player see what he has got: it flies to its counter, which counts it as it lands. It never pays.
//
//     _uiWallet->OverrideFlyingCurrencySourceTransform("regular", *_chest);
//     co_await _uiWallet->VisualizeAllTransactionsWithTag(TransactionTag::TipJar);
class IUIWalletManager {
public:
    virtual ~IUIWalletManager() = default;

    base::Event<const CurrencyDictionary&> CurrenciesScheduledToVisualizeEvent;  // in the order of their flights
    // With the seconds until the first of them lands.
    base::Event<const CurrencyDictionary&, float> CurrenciesVisualizationStartedEvent;
    base::Event<const std::string&> CurrencyVisualizationFinishedEvent;
    base::Event<> CurrenciesVisualizationEndedEvent;

    // Done when all has landed or was cut short, and always. Delayed modals wait until then.
    virtual base::Async<> VisualizeAllTransactionsWithTag(std::string transactionTag,
                                                          const CurrencyFlightSettings* settingsOverride = nullptr) = 0;
    // The counters count it, and nothing flies.
    virtual void TriggerTransactionsWithTag(const std::string& transactionTag) = 0;

    // Where the flights of the next visualisation start; otherwise in the middle of the screen.
    virtual void AddFlyingCurrencySourceTransform(const std::string& currencyUid, engine::SceneObject& from) = 0;
    virtual void OverrideFlyingCurrencySourceTransform(const std::string& currencyUid, engine::SceneObject& from) = 0;
    // That object flies itself, instead of icons, and is destroyed when it has landed.
    virtual void SetCurrencyInstance(const std::string& currencyUid, engine::SceneObject& instance) = 0;
    virtual void ResetCurrencyInstances() = 0;

    // How much of it the player has and has not seen arrive. Counters show that much less.
    virtual int64_t NotYetShown(std::string_view currencyUid) const = 0;
    virtual bool IsVisualizing() const = 0;
    virtual void Interrupt() = 0;  // all that flies lands at once
    virtual Zelk::CurrenciesAnimator& CurrenciesAnimator() const = 0;
};

}  // namespace Zelk
