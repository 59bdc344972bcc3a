/*
 * Plays a clip as a tween: the share of the tween becomes a time in the clip, a binding made at
 * the beginning writes that moment to the object, and then the clip's events passed since the last
 * step run.
 */
#include "engine/motion/ClipBinding.h"
#include "engine/motion/MotionKind.h"
#include "engine/motion/Tween.h"

namespace engine {

namespace {

class Playing final : public TweenMotion {
public:
    Playing(SceneObject& object, Asset<Clip> clip) : _object(object), _clip(std::move(clip)) {}

    void Begin(bool) override { _binding = std::make_unique<ClipBinding>(*_clip, _object, _fields); }
    void Apply(float share) override {
        const float time = share * _clip->length, seen = std::exchange(_seen, time);
        // A step back runs no events but forgets what was seen: in a looped clip of 1 s, 0.1 after
        // 1.0 runs none, and 0.2 after that runs those from 0 to 0.2.
        if (time < seen) _seen = -1;
        _binding->Clear();
        _binding->Apply(time);
        _binding->Write();
        for (const auto& event : _clip->Events()) {
            if (event.time > seen && event.time <= time) RunEvent(event, _object);
        }
    }
    void Stop() override {
        _binding->Clear();
        _binding->Write();
    }

private:
    SceneObject& _object;
    Asset<Clip> _clip;
    ClipFields _fields;
    std::unique_ptr<ClipBinding> _binding;
    float _seen = -1;
};

}  // namespace

Tween Tween::Play(SceneObject& object, const Asset<Clip>& clip) {
    if (!CheckMotion(clip, object.Path())) return Wait(0).SetOwner(&object);
    const float length = clip->length;
    // Any other ease would bend the clip's own timing.
    auto tween = Make(&object, std::make_unique<Playing>(object, clip), length).SetEase(Ease::Linear);
    return clip->loop ? tween.SetLoops(-1) : tween;
}

}  // namespace engine
