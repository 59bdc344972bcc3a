/*
 * Carries out one flight, from waiting for its turn to its last landing. Execute finds the
 * receiver and the path, Render flies either the given object or a group of icons along it, and at
 * the end the object is destroyed and finished is called. The icons run side by side as coroutines
 * and meet in Land, which counts them and divides the amount among them. All share
 * _forceCompleted: waits and moves look at it in every frame and end early, but icons under way
 * still go through Land, so their shares are not lost.
 */
#include "hud/wallet/AnimateCurrencyCommand.h"

#include "base/Clock.h"
#include "core/log/BDebug.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Screen.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/effects/TransformDrivenPaths.h"

namespace Zelk {

using engine::Tween;

AnimateCurrencyCommand::AnimateCurrencyCommand(CurrenciesAnimator& animator, CurrencyFlight flight,
                                               CurrencyFlightSettings settings)
    : _animator(&animator), _flight(std::move(flight)), _settings(std::move(settings)) {
    if (!_flight.instance) return;
    // Its window may close before its turn has come.
    _flight.from = DoFlyAnimator::PlaceOf(*_flight.instance);
    Tween::KillAll(*_flight.instance, true);
    _flight.instance->SetParent(&animator.Owner());
}

base::Async<> AnimateCurrencyCommand::Execute(double startTime) {
    co_await Wait(startTime - base::Clock::Time());
    // Looked up after the wait and not in the constructor, because the receivers may change while
    // the command is queued.
    _receiver = _animator->ReceiverOf(_flight.currencyUid, _settings.PathUid);
    const bool isBlocked =
        _settings.RouteType == RouteType::TransformDriven && TransformDrivenPathsRegister::IsBlocked(_settings.PathUid);
    // A receiver that takes nothing at present is no fault: its currency just does not fly.
    const auto* wayIn = _receiver ? _receiver->GetComponent<TransformDrivenPathHolder>() : nullptr;
    const bool isRefused = wayIn && wayIn->IsBlocked();
    if (Path path = GetPath(); isBlocked || path.empty()) {
        BDebug::LogError(LogCat::General, "path is {} for {}", isBlocked ? "blocked" : "null or empty",
                         _flight.currencyUid);
    } else if (!isRefused) {
        co_await Render(std::move(path));
        co_await Wait(_settings.CompletionDelay);
    }
    if (_flight.instance) _flight.instance->Destroy();
    base::Guard([&] { _flight.finished(); });
}

base::Async<> AnimateCurrencyCommand::Wait(double seconds) {
    // A start time that has already passed gives an end that is not ahead of the clock, and the
    // loop is left without waiting for a frame.
    const double end = base::Clock::Time() + seconds;
    while (base::Clock::Time() < end && !_forceCompleted) co_await base::NextFrame();
}

AnimateCurrencyCommand::Path AnimateCurrencyCommand::GetPath() const {
    if (_settings.RouteType == RouteType::ToReceiver) {
        if (!_receiver) return {};
        const engine::Vec2 from = _flight.from.value_or(engine::Screen::Area().Centre());
        const engine::Vec2 to = DoFlyAnimator::PlaceOf(_receiver->Owner());
        const engine::Vec2 way = to - from;
        // At right angles to the way, with 0.16 of its length; the sign makes ways to the left and
        // to the right bend towards the same vertical side. From (0, 0) to (100, 0) this is (0,
        // -16), and the path is (0, 0), (-6, -9.6), (45, -16), (100, 0): a short swing back, then
        // an arc. To (-100, 0) it is (0, -16) again.
        const engine::Vec2 aside = engine::Vec2{way.y, -way.x} * (way.x < 0 ? -0.16f : 0.16f);
        return {from, from - way * 0.06f + aside * 0.6f, from + way * 0.45f + aside, to};
    }
    Path path = _settings.RouteType == RouteType::CoordinateDriven
                    ? _settings.GetCoordinateDrivenPath(engine::Screen::Size())
                    : TransformDrivenPathsRegister::GetPositions(_settings.PathUid);
    if (!_flight.instance || path.size() < 2) return path;
    // The way begins where the object stands, and ends where it always does.
    const engine::Vec3 shift = engine::Vec3(*_flight.from) - path.front();
    const size_t last = path.size() - 1;
    for (size_t i = 0; i < last; i++) path[i] += shift * (float(last - i) / float(last));
    return path;
}

base::Async<> AnimateCurrencyCommand::Render(Path path) {
    // Drawn once and used twice: started is told this value, and the first icon or the instance
    // must then fly for just as long.
    const float firstDuration = _settings.GetRandomDuration();
    const bool fliesItself = _flight.instance && !_settings.ReplacesInstance;
    // Without sprites there is nothing to fly. The command then calls neither started nor landed,
    // and the caller hears only finished, from Execute.
    if (!fliesItself && _animator->SpritesOf(_flight.currencyUid, _flight.gameEventUid).empty()) co_return;
    base::Guard([&] { _flight.started(_forceCompleted ? 0 : firstDuration); });
    if (fliesItself) {
        co_await FlyInstance(std::move(path), firstDuration);
        co_return;
    }

    if (_flight.instance) Tween::Scale(*_flight.instance, 0, 0.25f).SetEase(engine::Ease::InBack);
    const int count = _settings.ClampCount(_flight.amount);
    if (_settings.ShouldShowNumber && count > 1 && !_forceCompleted) {
        // Not awaited: the number runs beside the icons, and the flight does not wait for it.
        ShowNumber(path.front());
    }
    std::vector<base::Async<>> icons;
    for (int i = 0; i < count; i++) {
        const float duration = i == 0 ? firstDuration : _settings.GetRandomDuration();
        icons.push_back(FlyIcon(i, count, _settings.ModifyOffsetPositions(path, count), duration));
    }
    co_await base::All(icons);
}

base::Async<> AnimateCurrencyCommand::ShowNumber(engine::Vec3 position) {
    co_await Wait(_settings.DelayBeforeShowNumber);
    OverlayEffectRenderer::Instance().SpawnEffect(OverlayEffect::IncrementNumberText, position,
                                                  IncrementNumberTextParams{_flight.currencyUid, _flight.amount});
}

base::Async<> AnimateCurrencyCommand::FlyIcon(int index, int count, Path path, float duration) {
    co_await Wait(_settings.GetStartTimeOffset(index, count));
    const engine::Vec3 end = path.back();
    // An icon that is cut short before it leaves takes no object from the pool, but it still
    // reaches Land below, since the count there must be completed.
    if (!_forceCompleted) {
        const base::Ref icon = &_animator->GetCurrencyObject(_flight, _settings);
        icon->SetPosition(path.front());
        // Drives only the look, evenly over time; the position follows its own curve in Move. The
        // lambda holds its own copy of the settings and so does not depend on the command.
        Tween::Value(icon.Get(), 0.0f, 1.0f, duration, [icon, settings = _settings](float share) {
            const float scale = settings.ScaleCurve.AtShare(share);
            icon->SetLocalScale({scale, scale, 1});
            icon->SetLocalAngle(-360 * settings.Turns * share);
            icon->GetComponent<engine::CanvasGroup>()->alpha = settings.AlphaCurve.AtShare(share);
            icon->GetComponent<GenericFlyingCurrencyItem>()->_countText->color.a =
                settings.ShouldShowEmbeddedNumber ? settings.EmbeddedNumberAlpha.AtShare(share) : 1;
        }).SetEase(engine::Ease::Linear);
        SetTriggersOf(*icon);
        if (_settings.ImpactFxPrefab) ShowImpactFx(end);
        co_await Move(icon, std::move(path), duration);
        // The object goes back to the pool and will be used again. A tween left on it would go on
        // changing the scale, alpha or triggers of a later flight.
        if (icon) Tween::KillAll(*icon);
        engine::GoPool::ReleaseToPool(icon.Get());
    }
    Land(count, end);
}

// They are tweens of the icon, and so end with its flight.
void AnimateCurrencyCommand::SetTriggersOf(engine::SceneObject& icon) const {
    const base::Ref animator = icon.GetComponent<engine::Animator>();
    if (!animator) return;
    for (const auto& [trigger, seconds] : _settings.AnimTriggers) {
        // The tween changes nothing and serves as a timer for its trigger.
        Tween::Value(&icon, 0.0f, 1.0f, seconds, [](float) {}).OnComplete(animator.Get(), [animator, name = trigger] {
            animator->SetTrigger(name);
        });
    }
}

base::Async<> AnimateCurrencyCommand::ShowImpactFx(engine::Vec3 position) {
    co_await Wait(_settings.ImpactFxDelay);
    // Asked after the wait, because being cut short is one of the ways in which that wait ends.
    if (!_forceCompleted) _animator->ShowImpactFx(_settings, position);
}

base::Async<> AnimateCurrencyCommand::FlyInstance(Path path, float duration) {
    const engine::Vec3 end = path.back();
    _flight.instance->MoveToFront();
    Tween::Scale(*_flight.instance, 0.45f, duration).SetEase(engine::Ease::InQuad);
    co_await Move(_flight.instance, std::move(path), duration);
    // Only hidden here, since Execute destroys it after the completion delay. It may also have
    // gone during the flight, hence the check; the whole amount lands in either case.
    if (_flight.instance) _flight.instance->SetActive(false);
    Land(1, end);
}

base::Async<> AnimateCurrencyCommand::Move(base::Ref<engine::SceneObject> object, Path path, float duration) {
    if (_forceCompleted) co_return;
    AudioProxy::PlaySound("CurrencyFlyStart");
    _animator->PlayHaptic();
    // With a carrier the path is not used: the object copies the position of a moving transform in
    // every frame, and the tween only keeps the time.
    std::optional<FollowingTransform> carrier;
    if (_settings.RouteType == RouteType::TransformDriven) {
        carrier = TransformDrivenPathsRegister::GetFollowingTransform(_settings.PathUid);
    }
    Tween move;
    if (carrier) {
        carrier->Start(duration);
        move = Tween::Wait(duration);
    } else {
        // The object already stands at the first point. A path of a single point keeps it, so that
        // the tween has somewhere to go.
        if (path.size() > 1) path.erase(path.begin());
        move = Tween::Path(*object, std::move(path), duration).SetEase(_settings.TranslationCurve);
    }
    while (move.IsActive() && object && !_forceCompleted) {
        if (carrier && carrier->Transform) object->SetPosition(carrier->Transform->Position());
        co_await base::NextFrame();
    }
    move.Kill();
    // Reached also when the flight is cut short or the object is gone, so every Start is matched
    // by an End.
    if (carrier) carrier->End();
}

void AnimateCurrencyCommand::Land(int count, engine::Vec3 position) {
    // Counts in the order of landing, not of leaving, as the durations are random. Whoever lands
    // last carries the remainder: 10 over 3 icons gives 3, 3 and 4.
    const int index = _countFinished++;
    const bool isLast = _countFinished == count;
    base::Guard([&] {
        _flight.landed(_flight.amount / count + (isLast ? _flight.amount % count : 0));
        // When cut short, the icons land almost together, so the receiver is told only of the last
        // one. The shares above are still reported one by one.
        if (_receiver && (isLast || !_forceCompleted)) _receiver->Receive(index, count, position);
    });
}

}  // namespace Zelk
