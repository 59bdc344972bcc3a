/*
 * Shows short effects from pools, one pool for each kind. Immediate and delayed requests both end
 * in SpawnEffect, which refuses them during the quiet time after an interruption or while the same
 * effect is locked at that place. A delayed request is a timer kept in a list, so that Interrupt
 * can kill it, and it meets these checks again when it is due.
 */
#include "ui/effects/OverlayEffectRenderer.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/text/TextUtility.h"
#include "engine/assets/Assets.h"
#include "ui/effects/DoFlyAnimator.h"

namespace Zelk {

SERVICE(OverlayEffectRenderer).MadeBy([](IContext&) { return &OverlayEffectRenderer::Instance(); });

using engine::Vec3;

DESCRIBE(SingleEffectSetting, FIELD(Effect), FIELD(AutoReleaseTime), FIELD(LockTime));
DESCRIBE(OverlayEffectSettings, FIELD(_overlayEffectSettings), FIELD(_defaultSetting));
DESCRIBE(IncrementNumberTextEffectController, BASE(engine::Component), FIELD(_text), FIELD(_animator));
DESCRIBE(OverlayEffectRenderer, BASE(engine::Component), FIELD(_effectSettings));

const SingleEffectSetting& OverlayEffectSettings::GetSetting(OverlayEffect effect) const {
    const auto found = std::ranges::find(_overlayEffectSettings, effect, &SingleEffectSetting::Effect);
    if (found != _overlayEffectSettings.end()) return *found;
    // A missing entry is logged but does no more harm than that, as the default setting is used in
    // its place.
    BDebug::LogError(LogCat::General, "Settings for {} not found, use default instead", base::ToText(effect));
    return _defaultSetting;
}

void IncrementNumberTextEffectController::Apply(const IncrementNumberTextParams& parameters) {
    _animator->Play(parameters.CurrencyUid == "vip" ? "Long" : "Main");
    _text->text = "+" + ToCurrency(parameters.Number);
}

OverlayEffectRenderer& OverlayEffectRenderer::Instance() {
    // The flight layer must have this component among its children, because the result is
    // dereferenced at once.
    return *DoFlyAnimator::Instance().GetComponentInChildren<OverlayEffectRenderer>();
}

void OverlayEffectRenderer::InitializeByContext(IContext& context) {
    PoolOf(OverlayEffect::CurrencyHit);  // the first coin that lands does not have to wait
    context.Resolve<MessageDispatcher>()->AddListener(this, &OverlayEffectRenderer::Interrupt);
}

engine::GoPool* OverlayEffectRenderer::PoolOf(OverlayEffect effect) {
    // For None there is neither template nor pool, and SpawnEffect takes the null as nothing to
    // show.
    if (effect == OverlayEffect::None) return nullptr;
    auto& pool = _poolMap[effect];
    if (pool) return pool.get();
    // CurrencyHit, for example, loads OverlayEffects/CurrencyHitEffect. The asset is kept in the
    // map beside the pool that was made from it.
    const auto& prefab = _templates[effect] =
        engine::Asset<engine::Template>("OverlayEffects/" + base::ToText(effect) + "Effect");
    pool = std::make_unique<engine::GoPool>(*prefab, &Owner(), effect == OverlayEffect::CurrencyHit ? 5 : 1);
    return pool.get();
}

bool OverlayEffectRenderer::TryLock(const SingleEffectSetting& setting, Vec3 position) {
    // Locks that have run out go first, so whatever is left still holds. A lock set at 10.0 for
    // 0.3 seconds refuses until 10.3; one with a lock time of 0 is already gone at the next call,
    // even in the same frame.
    std::erase_if(_locks, [](const Lock& lock) { return lock.end <= base::Clock::Time(); });
    const auto isSame = [&](const Lock& lock) { return lock.effect == setting.Effect && lock.position == position; };
    if (std::ranges::any_of(_locks, isSame)) return false;
    _locks.push_back({setting.Effect, position, base::Clock::Time() + setting.LockTime});
    return true;
}

void OverlayEffectRenderer::SpawnEffect(OverlayEffect effect, Vec3 position, const Parameters& parameters) {
    engine::GoPool* pool = PoolOf(effect);
    if (!pool || base::Clock::Time() < _quietUntil) return;
    const SingleEffectSetting& setting = _effectSettings->GetSetting(effect);
    if (!TryLock(setting, position)) return;
    // The pool gets 0 for an effect that stays until it is interrupted. A setting of exactly 0
    // must not turn into that, so it is raised to 0.001.
    auto& object = pool->Spawn(setting.AutoReleaseTime < 0 ? 0 : std::max(setting.AutoReleaseTime, 0.001f));
    object.SetPosition(position);
    auto* number = object.GetComponent<IncrementNumberTextEffectController>();
    if (number && parameters) number->Apply(*parameters);
}

void OverlayEffectRenderer::SpawnDelayedEffect(float delay, OverlayEffect effect, Vec3 position,
                                               Parameters parameters) {
    if (delay < 0.01f) {
        return BDebug::LogError(
            LogCat::General,
            "SpawnDelayedEffect: forbidden to use such a small delay: {}use synchronous method instead", delay);
    }
    if (base::Clock::Time() < _quietUntil) return;
    // Waits that are over are dropped here, or the list would grow with each delayed effect.
    std::erase_if(_delayedEffectsList, [](const engine::Tween& wait) { return !wait.IsActive(); });
    _delayedEffectsList.push_back(engine::Tween::Wait(delay).OnComplete(
        this, [this, effect, position, parameters] { SpawnEffect(effect, position, parameters); }));
}

void OverlayEffectRenderer::Interrupt(const LevelRewardInterruptionEvent&) {
    constexpr double timeToLand = 0.2;
    // After an interruption at 12.0, requests are refused until 12.2.
    _quietUntil = base::Clock::Time() + timeToLand;
    for (auto& [effect, pool] : _poolMap) pool->ForceReleaseAll();
    // The list is emptied before the first timer is killed, so the loop runs over a list of its
    // own.
    for (auto& wait : std::exchange(_delayedEffectsList, {})) wait.Kill();
}

}  // namespace Zelk
