/*
 * Queues flights of currencies and supplies what they need on their way. AnimateCurrencies makes
 * one command for each flight, spaces their starts and keeps them alive until all are done;
 * meanwhile the commands call back for their receiver, sprites and pooled icon. Settings and
 * receivers are found from the special to the general: an override or route for the currency comes
 * first, then what its kind or path has. Init must have run before, since the context and the icon
 * pool come from it.
 */
#include "hud/wallet/CurrenciesAnimator.h"

#include "base/Clock.h"
#include "core/log/BDebug.h"
#include "core/text/TextUtility.h"
#include "hud/frame/HudDoors.h"
#include "hud/frame/IHudEvents.h"
#include "player/InventoryIds.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/components/SpriteArrayAnimator.h"
#include "ui/effects/TransformDrivenPaths.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(GenericFlyingCurrencyItem, BASE(engine::Component), FIELD(_spriteArrayAnimator), FIELD(_countText));

DESCRIBE(CurrenciesAnimator, BASE(engine::Component), FIELD(_settingsByCurrencyUid), FIELD(_defaultSetting),
         FIELD(_baseCurrencyPrefab));

void CurrenciesAnimator::Init(IContext& context) {
    _context = &context;
    _icons = std::make_unique<engine::GoPool>(*_baseCurrencyPrefab, &Owner(), 10);
}

base::Async<> CurrenciesAnimator::AnimateCurrencies(std::vector<CurrencyFlight> flights,
                                                    const CurrencyFlightSettings* settingsOverride) {
    // The list only refers to commands, which belong to the call of AnimateCurrencies that made
    // them. Their entries turn null when that call ends, and are swept out here so that the list
    // does not keep growing.
    std::erase(_commands, nullptr);
    std::vector<std::unique_ptr<AnimateCurrencyCommand>> commands;
    std::vector<base::Async<>> running;
    for (CurrencyFlight& flight : flights) {
        // Copied, so that an override set or removed later does not change a flight that is
        // already queued. The uid has to be read before the flight is moved into its command
        // below.
        const CurrencyFlightSettings settings = settingsOverride ? *settingsOverride : SettingsOf(flight.currencyUid);
        // The queue is shared by all calls, so a second call lines up behind the first; after a
        // quiet time the clock is ahead and the flight starts at once. At time 10, with a pause of
        // 0.5 and a delay of 0.25, the first starts at 10 and the next at 10.75.
        const double start = std::max(_nextCommandStartTime, double(base::Clock::Time()));
        _nextCommandStartTime = start + settings.PauseTime + settings.DelayBeforeNextCurrency;
        commands.push_back(std::make_unique<AnimateCurrencyCommand>(*this, std::move(flight), settings));
        _commands.emplace_back(commands.back().get());
        running.push_back(commands.back()->Execute(start));
    }
    while (!std::ranges::all_of(running, &base::Async<>::IsDone)) co_await base::NextFrame();
}

void CurrenciesAnimator::Interrupt() {
    // Later flights need not wait for the places of those cut short. The commands are only marked
    // here: they run to their end by themselves and report their landings then.
    _nextCommandStartTime = 0;
    for (const auto& command : _commands) {
        if (command) command->ForceComplete();
    }
}

void CurrenciesAnimator::OverrideSettings(const std::string& currencyUid, const CurrencyFlightSettings* settings) {
    if (settings) {
        _overriddenSettings[currencyUid] = *settings;
    } else {
        _overriddenSettings.erase(currencyUid);
    }
}

const CurrencyFlightSettings& CurrenciesAnimator::SettingsOf(const std::string& currencyUid) const {
    // Compared with the exact uid, before it is reduced to a kind: an override for one star
    // currency leaves the other stars as they are.
    if (const auto* overridden = _overriddenSettings.Find(currencyUid)) return *overridden;
    // All stars fly alike, and so do all scores of maps.
    const std::string kind = WalletResources::IsStarCurrency(currencyUid)           ? InventoryItems::Star
                             : InventoryItems::IsSpecialGameEventScore(currencyUid) ? "score"
                                                                                    : currencyUid;
    const auto* own = _settingsByCurrencyUid.Find(kind);
    return own ? *own : _defaultSetting;
}

bool CurrenciesAnimator::HasOwnReceiver(const std::string& currencyUid) const {
    const auto* own = _receivers.Find(_defaultSetting.PathUid);
    // Compares where the currency would really land with the receiver of the default path. If
    // nothing is registered for that path, the answer is true for any currency.
    return !own || *own != ReceiverOf(currencyUid);
}

CurrencyImpactReceiver* CurrenciesAnimator::ReceiverOf(const std::string& currencyUid,
                                                       const std::string& pathUid) const {
    if (const auto* routed = _routes.Find(currencyUid); routed && *routed) {
        // One that refuses the currency does so while it is away, too: that must not land elsewhere instead.
        const auto* way = (*routed)->GetComponent<TransformDrivenPathHolder>();
        // A blocked receiver is returned on purpose: Execute sees the block and skips the flight
        // without an error. One that is merely inactive is passed over, and the search goes on by
        // path.
        if ((*routed)->IsActive() || (way && way->IsBlocked())) return routed->Get();
    }
    const auto cards = _context->Find<ICardRewards>();
    // Rewards of a collection go to one common receiver, whatever path their settings name.
    const auto* receiver = _receivers.Find(cards && cards->IsCollectionReward(currencyUid) ? "collection" : pathUid);
    // With null, a flight that aims at its receiver has no path and is logged by its command; on
    // the other routes it still flies, and only the receiver's reaction is left out.
    return receiver ? receiver->Get() : nullptr;
}

CurrencyImpactReceiver* CurrenciesAnimator::ReceiverOf(const std::string& currencyUid) const {
    return ReceiverOf(currencyUid, SettingsOf(currencyUid).PathUid);
}

std::vector<engine::Asset<engine::Sprite>> CurrenciesAnimator::SpritesOf(const std::string& currencyUid,
                                                                         const std::string& gameEventUid) const {
    // Asked each time, because the next event has another icon for the same score.
    if (const auto events = _context->Find<IHudEvents>()) {
        if (auto sprite = events->GetScoreSprite(currencyUid, gameEventUid)) return {sprite};
    }
    auto sprites = CurrencyIcons(currencyUid);
    // Scores may rightly have no icon left, so for them an empty list is not logged. Render takes
    // it as a sign to fly nothing.
    const bool isOfAnEndedEvent = InventoryItems::IsGameEventScore(currencyUid);
    if (sprites.empty() && !isOfAnEndedEvent)
        BDebug::LogError(LogCat::Wallet, "Couldn't find icons for currency: {}", currencyUid);
    return sprites;
}

engine::GoPool& CurrenciesAnimator::PoolOf(const engine::Asset<engine::Template>& prefab) {
    // Pools are made on first use and kept by the prefab's name, so prefabs with the same name
    // share one.
    auto& pool = _poolsByPrefab[prefab.Name()];
    if (!pool) pool = std::make_unique<engine::GoPool>(*prefab, &Owner());
    return *pool;
}

void CurrenciesAnimator::ShowImpactFx(const CurrencyFlightSettings& settings, engine::Vec3 position) {
    PoolOf(settings.ImpactFxPrefab).Spawn(settings.ImpactFxLifetime).SetPosition(position);
}

engine::SceneObject& CurrenciesAnimator::GetCurrencyObject(const CurrencyFlight& flight,
                                                           const CurrencyFlightSettings& settings) {
    // Whoever asks for the object has to give it back to its pool; FlyIcon does so after the move.
    engine::GoPool& pool = settings.PrefabOverride ? PoolOf(settings.PrefabOverride) : *_icons;
    auto& item = pool.Spawn<GenericFlyingCurrencyItem>();
    const auto sprites = SpritesOf(flight.currencyUid, flight.gameEventUid);
    item._spriteArrayAnimator->SetupSprites(sprites);
    if (sprites.size() > 1) item._spriteArrayAnimator->StartAnimation();
    const bool isLife = flight.currencyUid == WalletCurrencies::LifeCurrency;
    // Written each time, even when empty, because a pooled item still has the text of its last
    // flight.
    item._countText->text = settings.ShouldShowEmbeddedNumber ? ToCurrency(flight.amount) : isLife ? "1" : "";
    item.Owner().MoveToFront();
    return item.Owner();
}

void CurrenciesAnimator::PlayHaptic() const {
    if (const auto vibrations = _context->Find<IVibrationsWrapper>()) vibrations->PlayHaptic(ImpactPreset::LightImpact);
}

}  // namespace Zelk
