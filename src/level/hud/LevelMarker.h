#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A level's number on a plate, with how far it has been passed: the view level/Marker, for lists of levels.
class LevelScreenPOIMarker : public engine::Component {
public:
    DESCRIBED;

    void Setup(int index, bool shouldAnimate, int levelStage);
    void SetBackground(const std::string& sprite) { _background->sprite = engine::Asset<engine::Sprite>(sprite); }
    void SetIcon(const std::string& sprite);

private:
    base::Ref<engine::Label> _index;
    base::Ref<engine::Image> _background, _icon;
    base::Ref<engine::Animator> _animator;
    std::vector<base::Ref<engine::SceneObject>> _progress;  // one for each stage that can be passed
};

}  // namespace Zelk
