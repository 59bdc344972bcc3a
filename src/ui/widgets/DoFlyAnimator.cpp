/*
 * Lets small pictures fly from one place on the screen to another, and counts a currency up as
 * they land. Collect turns an amount into settings for Launch, which takes the items one by one,
 * staggers their starts and waits for all flights. Fly moves a single item, runs the callbacks on
 * its arrival and gives it back. The flights of one launch share a Burst, which keeps the settings
 * alive and counts arrivals.
 */
#include "ui/widgets/DoFlyAnimator.h"

#include "engine/ui/Canvas.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/PathFactory.h"

namespace Zelk {

using engine::SceneObject;
using engine::Tween;

DESCRIBE(DoFlyAnimator, BASE(engine::Component), FIELD(_itemTemplate));

struct DoFlyAnimator::Burst {
    DoFlySettings settings;
    float side = 1;
    int arrived = 0;
};

DoFlyAnimator& DoFlyAnimator::Instance() {
    if (!_instance)
        _instance = engine::Asset<engine::Template>("widgets/Flights")->Instantiate().GetComponent<DoFlyAnimator>();
    return *_instance;
}

void DoFlyAnimator::OnCreate() { _items = std::make_unique<engine::GoPool>(*_itemTemplate, &Owner()); }

engine::Vec2 DoFlyAnimator::PlaceOf(const SceneObject& object) {
    return engine::Canvas::ScreenRect(*object.Rect()).Centre();
}

base::Async<> DoFlyAnimator::Collect(engine::Asset<engine::Sprite> icon, int64_t amount, const SceneObject& from,
                                     UICurrencyBaseComponent& to) {
    if (amount < 1) co_return;
    constexpr int64_t most = 8;
    // From the first wait on, only this reference and the shared rest are used, as the counter may
    // be gone before the last item lands.
    const base::Ref counter(&to);
    const auto left = std::make_shared<int64_t>(amount);
    const auto land = [counter, left](int64_t part) {
        *left -= part;
        if (counter && part > 0) counter->CountTo(counter->Value() + part);
    };

    DoFlySettings settings;
    settings.icon = std::move(icon);
    settings.stepsCount = int(std::min(amount, most));
    settings.fromPos = PlaceOf(from);
    settings.toPos = PlaceOf(to.Target());
    settings.startDelay = 0;
    settings.stepDelay = 0.06f;
    settings.flightDuration = 0.75f;
    settings.maxPrepOffset = 0.16f;
    settings.AnticipationMultipliers = {0.12f, -0.06f};
    settings.easeType = engine::Ease::InQuad;
    settings.startSoundUid = "CurrencyFlyStart";
    // An amount of 20 flies as 8 items worth 2 each, so 4 are left for the end. The amount is at
    // least 1 here, hence so is the divisor.
    settings.onTargetReachedCallback = [counter, land, part = amount / settings.stepsCount](int) {
        land(part);
        AudioProxy::PlaySound("CurrencyFlyEnd");
        if (counter) counter->Hit();
    };
    co_await Launch(std::move(settings));
    land(*left);  // what did not divide evenly, or got lost on the way
}

base::Async<> DoFlyAnimator::Launch(DoFlySettings settings) {
    const auto burst = std::make_shared<Burst>(Burst{std::move(settings)});
    const DoFlySettings& how = burst->settings;
    if (how.startDelay > 0) co_await base::Seconds(how.startDelay);
    if (how.onStartCallback) how.onStartCallback();

    std::vector<base::Async<>> flights;
    for (int step = 0; step < how.stepsCount; step++) {
        SceneObject* item = Take(how);
        // A factory may give nothing; that step is skipped, and without its delay.
        if (!item) continue;
        flights.push_back(Fly(burst, item));
        if (how.stepDelay > 0) co_await base::Seconds(how.stepDelay);
    }
    for (auto& flight : flights) co_await flight;
}

SceneObject* DoFlyAnimator::Take(const DoFlySettings& settings) {
    if (settings.factoryMethod) return settings.factoryMethod();
    SceneObject& item = _items->Spawn();
    if (auto* image = item.GetComponentInChildren<engine::Image>()) image->sprite = settings.icon;
    return &item;
}

base::Async<> DoFlyAnimator::Fly(std::shared_ptr<Burst> burst, base::Ref<SceneObject> item) {
    const DoFlySettings& how = burst->settings;
    const float seconds = how.flightDuration;
    item->SetPosition({how.fromPos, item->Position().z});
    item->SetActive(true);
    if (!how.startSoundUid.empty()) AudioProxy::PlaySound(how.startSoundUid);

    auto path = PathFactory::GetThreePointsRandomPathWithAnticipation(
        how.fromPos, how.toPos, how.minPrepOffset, how.maxPrepOffset, how.AnticipationMultipliers, burst->side);
    // The next item bows out to the other side.
    burst->side = -burst->side;
    for (auto& point : path) point.z = item->Position().z;
    item->SetLocalScale({0.3f, 0.3f, 1});
    Tween::Scale(*item, 1, 0.25f).SetEase(engine::Ease::OutBack);
    // The shrinking ends with the flight: of 0.75 seconds it takes the last 0.225, starting at
    // 0.525.
    Tween::Scale(*item, 0.75f, seconds * 0.3f).SetDelay(seconds * 0.7f);
    co_await Tween::Path(*item, std::move(path), seconds).SetEase(how.easeType).Done();

    if (!item) co_return;  // it went on the way
    // Counts in order of arrival, from 0, not in order of launch.
    const int index = burst->arrived++;
    base::Guard([&] {
        if (how.onTargetReachedCallback) how.onTargetReachedCallback(index);
        if (burst->arrived == how.stepsCount && how.onEndCallback) how.onEndCallback();
    });
    // A callback may have destroyed the item, so it is checked once more.
    if (!item) co_return;
    // A release method goes first. Without one, items from a factory are destroyed, and only those
    // spawned by the pool return to it.
    if (how.releaseMethod) {
        how.releaseMethod(*item);
    } else if (how.factoryMethod) {
        item->Destroy();
    } else {
        _items->Release(*item);
    }
}

}  // namespace Zelk
