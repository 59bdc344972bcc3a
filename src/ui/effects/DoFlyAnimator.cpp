/*
 * Flies bursts of items across the screen and reports each landing. Collect turns an amount into
 * settings whose callback feeds the counter, then awaits Launch, which takes items one by one and
 * starts a Fly for each. Every Fly follows its path, calls back on arrival and returns its item to
 * the pool or to the caller's own methods. Launch and its flights share one Burst, which holds the
 * settings, the arrival count and the flag that ends them early.
 */
#include "ui/effects/DoFlyAnimator.h"

#include "base/Clock.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/CurrencyAnimationHelper.h"
#include "ui/effects/CurrencyImpactReceiver.h"
#include "ui/effects/PathFactory.h"
#include "ui/effects/TransformDrivenPaths.h"

namespace Zelk {

using engine::SceneObject;
using engine::Tween;

DESCRIBE(DoFlyAnimator, BASE(engine::Component), FIELD(_itemTemplate));

void DoFlySettings::PlaceAtStart(SceneObject& item) const {
    item.SetPosition({fromPos, item.Position().z});
    item.SetActive(true);
}

// The callback wins over the sound, and a sound with no positive delay plays at once.
void DoFlySettings::TellStart() const {
    if (onSingleStartCallback) {
        base::Guard(onSingleStartCallback);
    } else if (!startSoundUid.empty() && startSoundDelay > 0) {
        Tween::Wait(startSoundDelay).OnComplete([sound = startSoundUid] { AudioProxy::PlaySound(sound); });
    } else if (!startSoundUid.empty()) {
        AudioProxy::PlaySound(startSoundUid);
    }
}

// Held by shared pointer, since a flight may still need the settings after Launch itself has
// ended.
struct DoFlyAnimator::Burst {
    DoFlySettings settings;
    float side = 1;
    int arrived = 0;
    bool isOver = false;  // while some still fly: it was stopped
};

DoFlyAnimator& DoFlyAnimator::Instance() {
    if (!_instance)
        _instance = engine::Asset<engine::Template>("widgets/Flights")->Instantiate().GetComponent<DoFlyAnimator>();
    return *_instance;
}

void DoFlyAnimator::OnCreate() { _items = std::make_unique<engine::GoPool>(*_itemTemplate, &Owner()); }

engine::Vec2 DoFlyAnimator::PlaceOf(const SceneObject& object) {
    return CurrencyAnimationHelper::ConvertFromPositionTransformToVector(&object, engine::Camera::Main()).Xy();
}

base::Async<> DoFlyAnimator::Collect(engine::Asset<engine::Sprite> icon, int64_t amount, const SceneObject& from,
                                     UICurrencyBaseComponent& to) {
    if (amount < 1) co_return;
    constexpr int64_t most = 8;
    const int pieces = int(std::min(amount, most));
    const base::Ref counter(&to);
    const base::Ref receiver = &to.Owner().GetOrAddComponent<CurrencyImpactReceiver>();
    // Shared between the landing callback and the end of Collect, so both subtract from the same
    // remainder.
    const auto left = std::make_shared<int64_t>(amount);
    const auto land = [counter, left](int64_t part) {
        *left -= part;
        // The final call may bring 0 when the amount divided evenly, and the counter may be gone
        // by then; neither must reach CountTo.
        if (counter && part > 0) counter->CountTo(counter->Value() + part);
    };

    DoFlySettings settings;
    settings.icon = std::move(icon);
    settings.stepsCount = pieces;
    settings.fromPos = PlaceOf(from);
    settings.toPos = PlaceOf(to.Target());
    settings.pathUid = receiver->PathUid();
    settings.startDelay = 0;
    settings.stepDelay = 0.06f;
    settings.flightDuration = 0.75f;
    settings.maxPrepOffset = 0.16f;
    settings.AnticipationMultipliers = {0.12f, -0.06f};
    settings.easeType = engine::Ease::InQuad;
    settings.startSoundUid = "CurrencyFlyStart";
    settings.onTargetReachedCallback = [=, place = settings.toPos](int index) {
        // Whole division: 250 in 8 pieces lands 31 each, 248 together, and the last 2 are added
        // once the burst is over. An amount of 5 makes 5 pieces of 1.
        land(amount / pieces);
        if (receiver) receiver->Receive(index, pieces, place);
        if (counter) counter->Hit();
    };
    if (pieces > 1) {
        OverlayEffectRenderer::Instance().SpawnEffect(OverlayEffect::IncrementNumberText, settings.fromPos,
                                                      IncrementNumberTextParams{.Number = amount});
    }
    co_await Launch(std::move(settings));
    land(*left);  // what did not divide evenly, or got lost on the way
}

base::Async<> DoFlyAnimator::Launch(DoFlySettings settings) {
    const auto burst = std::make_shared<Burst>(Burst{std::move(settings)});
    // Its destructor also runs when Launch is stopped halfway, so flights still under way see
    // isOver, skip their callbacks and give their items back.
    struct Ending {
        Burst& burst;
        ~Ending() { burst.isOver = true; }
    } const ending{*burst};
    const DoFlySettings& how = burst->settings;
    if (how.startDelay > 0) co_await base::Seconds(how.startDelay);
    if (how.onStartCallback) how.onStartCallback();
    std::vector<base::Async<>> flights;
    for (int step = 0; step < how.stepsCount; step++) {
        SceneObject* item = Take(how);
        // A skipped step still counts in stepsCount, so arrivals stay below it and onEndCallback
        // is not called for this burst.
        if (!item) continue;
        flights.push_back(Fly(burst, item));
        if (how.stepDelay > 0) co_await base::Seconds(how.stepDelay);
    }
    while (!std::ranges::all_of(flights, &base::Async<>::IsDone)) co_await base::NextFrame();
}

SceneObject* DoFlyAnimator::Take(const DoFlySettings& settings) {
    if (settings.factoryMethod) return settings.factoryMethod();
    SceneObject& item = _items->Spawn();
    if (auto* image = item.GetComponentInChildren<engine::Image>()) image->sprite = settings.icon;
    // Pooled items may carry scale tweens from their last flight, which would fight the new ones.
    Tween::KillAll(item);
    item.SetLocalScale({0.3f, 0.3f, 1});
    Tween::Scale(item, 1, 0.25f).SetEase(engine::Ease::OutBack);
    // Shrinks during the last 30 percent of the flight: for 0.75 seconds it begins after 0.525 and
    // takes 0.225.
    Tween::Scale(item, 0.75f, settings.flightDuration * 0.3f).SetDelay(settings.flightDuration * 0.7f);
    return &item;
}

// Must mirror Take: only items spawned from the pool go back there. Those made by factoryMethod
// are destroyed unless releaseMethod takes them.
void DoFlyAnimator::GiveBack(const DoFlySettings& settings, SceneObject& item) {
    if (settings.releaseMethod) {
        settings.releaseMethod(item);
    } else if (settings.factoryMethod) {
        item.Destroy();
    } else {
        _items->Release(item);
    }
}

std::vector<engine::Vec3> DoFlyAnimator::NextPath(Burst& burst) {
    const DoFlySettings& how = burst.settings;
    auto path = how.pathUid.empty() ? PathFactory::Path() : TransformDrivenPathsRegister::GetPositions(how.pathUid);
    // No path uid, or one that yields no points, falls through to a random bent path.
    if (!path.empty()) return path;
    return PathFactory::GetThreePointsRandomPathWithAnticipation(how.fromPos, how.toPos, how.minPrepOffset,
                                                                 how.maxPrepOffset, how.AnticipationMultipliers,
                                                                 std::exchange(burst.side, -burst.side));
}

base::Async<> DoFlyAnimator::Fly(std::shared_ptr<Burst> burst, base::Ref<SceneObject> item) {
    const DoFlySettings& how = burst->settings;
    how.PlaceAtStart(*item);
    auto path = NextPath(*burst);
    // Keeps the item at its own depth, as the points bring a z of their own.
    for (auto& point : path) point.z = item->Position().z;
    Tween flight = Tween::Path(*item, std::move(path), how.flightDuration).SetEase(how.easeType);
    how.TellStart();
    while (flight.IsActive() && !burst->isOver) co_await base::NextFrame();
    // The loop also ends when the burst is over, and then the tween must not go on moving an item
    // that is about to be given back.
    flight.Kill();
    if (item && !burst->isOver) {
        // Numbered by arrival, not by departure, so the last index belongs to whichever item lands
        // last.
        const int index = burst->arrived++;
        base::Guard([&] {
            if (how.onTargetReachedCallback) how.onTargetReachedCallback(index);
            if (burst->arrived == how.stepsCount && how.onEndCallback) how.onEndCallback();
        });
    }
    // The item can have been destroyed during the flight or by a callback, so it is checked again.
    if (item) GiveBack(how, *item);
}

}  // namespace Zelk
