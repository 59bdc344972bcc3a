#pragma once

#include "base/Async.h"
#include "engine/motion/Ease.h"
#include "engine/motion/GoPool.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

#include <functional>

namespace Zelk {

// How a burst of things flies from one place of the screen to another.
struct DoFlySettings {
    engine::Asset<engine::Sprite> icon;
    engine::Vec2 fromPos, toPos;
    int stepsCount = 10;  // so many, one after the other
    float startDelay = 0.1f, stepDelay = 0.1f, flightDuration = 0.9f;

    // They bend to both sides in turn, by shares of the distance, after they have gathered themselves.
    float minPrepOffset = 0, maxPrepOffset = 0.2f;
    engine::Vec2 AnticipationMultipliers;
    engine::Ease easeType = engine::Ease::InOutSine;
    std::string pathUid;        // instead they all take this way through the view, see TransformDrivenPaths.h
    std::string startSoundUid;  // for each of them
    float startSoundDelay = 0;

    // For those who bring their own things instead of the icon, and take them back. A null one is left out.
    std::function<engine::SceneObject*()> factoryMethod;
    std::function<void(engine::SceneObject&)> releaseMethod;

    std::function<void()> onStartCallback;
    std::function<void()> onSingleStartCallback;       // for each of them, instead of the sound
    std::function<void(int)> onTargetReachedCallback;  // counts them, from 0
    std::function<void()> onEndCallback;               // only if all have arrived: await the burst to be sure

    // For the animators, as one of them sets off.
    void PlaceAtStart(engine::SceneObject& item) const;
    void TellStart() const;
};

// The layer over screens and modals where coins, stars and prizes fly to where they belong:
//
//     DoFlyAnimator::Instance().Collect(CurrencyIcon("regular"), 250, *_chest, *_coins);
class DoFlyAnimator : public engine::Component {
public:
    DESCRIBED;
    static DoFlyAnimator& Instance();  // there when it is first asked for

    // Pieces of what was won go to its counter, which counts up by all of it as they land.
    base::Async<> Collect(engine::Asset<engine::Sprite> icon, int64_t amount, const engine::SceneObject& from,
                          UICurrencyBaseComponent& to);
    // Done when none of them flies any more, for whatever reason. Stop() on it takes them all back without a word.
    base::Async<> Launch(DoFlySettings settings);

    // The middle of something on a canvas or in the world, as a place for flights.
    static engine::Vec2 PlaceOf(const engine::SceneObject& object);

protected:
    void OnCreate() override;

private:
    struct Burst;
    engine::SceneObject* Take(const DoFlySettings& settings);
    void GiveBack(const DoFlySettings& settings, engine::SceneObject& item);
    static std::vector<engine::Vec3> NextPath(Burst& burst);
    base::Async<> Fly(std::shared_ptr<Burst> burst, base::Ref<engine::SceneObject> item);

    static inline base::Ref<DoFlyAnimator> _instance;
    base::Ref<engine::SceneObject> _itemTemplate;
    std::unique_ptr<engine::GoPool> _items;
};

}  // namespace Zelk
