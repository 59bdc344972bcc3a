#pragma once

#include "engine/motion/GoPool.h"
#include "engine/ui/Label.h"
#include "hud/wallet/AnimateCurrencyCommand.h"
#include "ui/effects/CurrencyImpactReceiver.h"

namespace Zelk {

class SpriteArrayAnimator;

// A currency on its way.
class GenericFlyingCurrencyItem : public engine::Component {
public:
    DESCRIBED;
    base::Ref<SpriteArrayAnimator> _spriteArrayAnimator;
    base::Ref<engine::Label> _countText;
};

// Plays the flights of currencies, one leaving after the other, and knows where each of them lands.
class CurrenciesAnimator : public engine::Component {
public:
    DESCRIBED;
    void Init(IContext& context);

    // They leave after those that wait already. Done when all have landed.
    base::Async<> AnimateCurrencies(std::vector<CurrencyFlight> flights,
                                    const CurrencyFlightSettings* settingsOverride);
    void Interrupt();
    // Null takes it back.
    void OverrideSettings(const std::string& currencyUid, const CurrencyFlightSettings* settings);

    // --- Where things land ---
    void AddReceiver(CurrencyImpactReceiver& receiver) { _receivers[receiver.PathUid()] = &receiver; }
    void RemoveReceiver(const CurrencyImpactReceiver& receiver) { _receivers.erase(receiver.PathUid()); }
    // That currency goes there while the receiver is on, whatever its settings say.
    void RouteTo(const std::string& currencyUid, CurrencyImpactReceiver& receiver) { _routes[currencyUid] = &receiver; }
    bool HasOwnReceiver(const std::string& currencyUid) const;
    CurrencyImpactReceiver* ReceiverOf(const std::string& currencyUid, const std::string& pathUid) const;
    CurrencyImpactReceiver* ReceiverOf(const std::string& currencyUid) const;

    // --- For the flights ---
    // The frames of its icon; none, and an error in the log, if it has none.
    std::vector<engine::Asset<engine::Sprite>> SpritesOf(const std::string& currencyUid,
                                                         const std::string& gameEventUid) const;
    engine::SceneObject& GetCurrencyObject(const CurrencyFlight& flight,
                                           const CurrencyFlightSettings& settings);  // from a pool
    void ShowImpactFx(const CurrencyFlightSettings& settings, engine::Vec3 position);
    void PlayHaptic() const;

private:
    const CurrencyFlightSettings& SettingsOf(const std::string& currencyUid) const;
    engine::GoPool& PoolOf(const engine::Asset<engine::Template>& prefab);

    base::OrderedMap<std::string, CurrencyFlightSettings> _settingsByCurrencyUid;
    CurrencyFlightSettings _defaultSetting;
    base::Ref<engine::SceneObject> _baseCurrencyPrefab;

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, CurrencyFlightSettings> _overriddenSettings;
    base::OrderedMap<std::string, base::Ref<CurrencyImpactReceiver>> _receivers, _routes;
    std::unique_ptr<engine::GoPool> _icons;
    base::OrderedMap<std::string, std::unique_ptr<engine::GoPool>> _poolsByPrefab;
    std::vector<base::Ref<AnimateCurrencyCommand>> _commands;
    double _nextCommandStartTime = 0;
};

}  // namespace Zelk
