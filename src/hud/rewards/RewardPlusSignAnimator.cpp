#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

// The plus between two prizes, which pops up after them. For clips and buttons to call.
class RewardPlusSignAnimator : public engine::Component {
public:
    DESCRIBED;

    void SetupDelay(float delay) {
        _motion.Kill();
        Owner().SetLocalScale({0, 0, 1});
        _motion = engine::Tween::Scale(Owner(), 1, 0.3f).SetEase(engine::Ease::OutBack).SetDelay(delay);
    }
    void PlayOutro() {
        _motion.Kill();
        _motion = engine::Tween::Scale(Owner(), 0, 0.18f);
    }

private:
    engine::Tween _motion;
};
DESCRIBE(RewardPlusSignAnimator, BASE(engine::Component), METHOD(SetupDelay), METHOD(PlayOutro));

}  // namespace Zelk
