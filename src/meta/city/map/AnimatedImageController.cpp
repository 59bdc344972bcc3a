/*
 * Puts the animated figures of a city on its map. For each config row of the city
 * AddAnimatedDecorations makes a loadable, whose constructor creates an empty holder and starts
 * loading the figure into it. The map then calls TryLoad with its view, which shows or hides the
 * holder. The holder's grey is also the measure of sleep: it can be set before the figure exists
 * and is applied to its speed once it has loaded.
 */
#include "config/tables/City.h"
#include "engine/assets/Assets.h"
#include "engine/motion/Skeleton.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/RectTransform.h"
#include "meta/city/map/LocationController.h"
#include "meta/city/wonders/WondersManager.h"

namespace Zelk {

namespace {

// A figure that moves on the map while it is in view. One that belongs to a wonder sleeps, grey and still, until that
// wonder is restored.
class AnimatedImageController : public MapLoadable {
public:
    AnimatedImageController(LocationController& map, std::shared_ptr<const AnimatedDecorationConfig> config);
    void TryLoad(const engine::Rect& view) override;
    // Also true when loading is over without a skeleton, so such a figure does not hold up the
    // map.
    bool IsReady() const override { return _loading.IsDone(); }

private:
    static constexpr int Depth = 2;
    base::Async<> LoadFigure();
    void OnWonderRestorationStarted(const Wonder& wonder);
    void SetAsleep(float share);

    std::shared_ptr<const AnimatedDecorationConfig> _config;
    base::Ref<engine::CanvasGroup> _holder;
    // Null until the figure has loaded, and for good if its prefab has no skeleton.
    base::Ref<engine::Skeleton> _source;
    base::Async<> _loading;
    // The speed that the prefab came with. Sleep sets the current speed to 0, so waking needs this
    // to return to it.
    float _ownSpeed = 1;
};

AnimatedImageController::AnimatedImageController(LocationController& map,
                                                 std::shared_ptr<const AnimatedDecorationConfig> config)
    : _config(std::move(config)) {
    engine::SceneObject& holder = engine::SceneObject::Create(_config->Uid, &map.Decorations(Depth));
    _holder = &holder.AddComponent<engine::CanvasGroup>();
    // The figure may lie over things that can be tapped, and must let touches through.
    _holder->catchesTouches = false;
    holder.SetLocalPosition(ToVector2(_config->Position));
    // Hidden until TryLoad has found it in view.
    holder.SetActive(false);

    const auto wonders = map.Context().Resolve<WondersManager>();
    wonders->WonderRestorationStarted.Add(this, &AnimatedImageController::OnWonderRestorationStarted);
    // Becomes 1 for a figure whose wonder is still veiled and 0 for the others. It stands before
    // LoadFigure, which reads this value back when it is done.
    SetAsleep(!_config->RelatedPlaceable.empty() && wonders->ShouldShowVail(_config->RelatedPlaceable));
    _loading = LoadFigure();
}

base::Async<> AnimatedImageController::LoadFigure() {
    // Only logged: the figure is still loaded and shown, with whatever its prefab has set.
    if (!_config->AnimationData) base::LogError("Missing animation data of {}", _config->Uid);
    const auto view = co_await engine::Assets::Load<engine::Template>(_config->Prefab);
    if (!view) throw base::NotFound("Resource " + _config->Prefab + " not found");
    _source = view->Instantiate(&_holder->Owner()).GetComponentInChildren<engine::Skeleton>(true);
    if (!_source) co_return;
    // Must be read before SetAsleep below changes the speed.
    _ownSpeed = _source->speed;
    _source->mirrored = _config->Flipped;
    if (const auto& data = _config->AnimationData) {
        _source->skin = data->Skin;
        (data->StartingLoop ? _source->animation : _source->first) = data->StartAnimation;
        // A figure that is already running has to start over to take up the new skin and
        // animation. An inactive one is left alone.
        if (_source->IsActive()) _source->Restart();
    }
    // The skeleton did not exist when the constructor set the sleep, or when a wonder began to
    // wake it, so its speed is brought in line now.
    SetAsleep(_holder->grey);
}

// Loads nothing, as that began in the constructor; it only switches the holder. Just the height
// matters: at y 1000 with a box 300 high, the figure counts as in view from 850 to 1150.
void AnimatedImageController::TryLoad(const engine::Rect& view) {
    const float middle = ToVector2(_config->Position).y, reach = ToVector2(_config->VisualBoxSize).y / 2;
    _holder->Owner().SetActive(IsInView(view, middle - reach, middle + reach));
}

void AnimatedImageController::OnWonderRestorationStarted(const Wonder& wonder) {
    constexpr float wakingTime = 2;
    if (wonder.Uid != _config->RelatedPlaceable) return;
    // Starts from the present grey, so a figure that is already awake goes from 0 to 0 and shows
    // no jump.
    engine::Tween::Value(this, _holder->grey, 0.0f, wakingTime, [this](float share) { SetAsleep(share); });
}

// 1 is fully grey and still, 0 is in colour at its own speed, 0.25 is a quarter grey at three
// quarters of the speed. Before the figure has loaded only the grey is kept.
void AnimatedImageController::SetAsleep(float share) {
    _holder->grey = share;
    if (_source) _source->speed = _ownSpeed * (1 - share);
}

void AddAnimatedDecorations(LocationController& map) {
    // The table holds the decorations of all cities, of which only those of this map are taken.
    for (const auto& [uid, row] : map.Context().Resolve<IConfig>()->Get<AnimatedDecorationConfig>()) {
        if (row->LocationUid == map.LocationUid()) map.AddLoadable<AnimatedImageController>(map, row);
    }
}
MAP_LOADABLES(AddAnimatedDecorations, 10);

}  // namespace

}  // namespace Zelk
