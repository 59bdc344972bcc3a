#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A short text that rises over something and fades. It may also stand in a view, switched off until it is played.
class FloatingTextEffect : public engine::Component {
public:
    DESCRIBED;

    // Over that object, which may be anywhere on the screen; null: from where it stands. A currency brings its icon.
    void PlayFloatingAnimation(const engine::SceneObject* playOnObject, const std::string& currency = {});
    engine::Label& FloatingText() const { return *_floatingText; }

private:
    void FitToText();
    void PlaceOver(const engine::SceneObject& object);

    base::Ref<engine::SceneObject> _rootObject;  // what rises
    base::Ref<engine::Label> _floatingText;
    base::Ref<engine::Image> _currencyImage;
    engine::Asset<engine::Clip> _motion;
    float _maxWidth = 800;

    engine::Tween _rising;
};

}  // namespace Zelk
