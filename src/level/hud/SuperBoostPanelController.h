#pragma once

#include "base/Async.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// The ring of the super boost. Stars from the board fill it; when it is full it glows, and sends one back.
class SuperBoostPanelController : public engine::Component {
public:
    DESCRIBED;

    void ResetOnRetry(bool isUnlocked);
    // From that place of the world. 1 is full.
    base::Async<> Fill(float progress, engine::Vec2 from);
    void Empty();
    // Done when its star has landed there.
    base::Async<> FlyTo(engine::Vec2 place);
    void Explain(const std::string& text) { _genericSpeechBubble->Say(text, Owner()); }
    bool IsReady() const { return _ready->Active(); }

    base::Event<> Clicked;

protected:
    void OnCreate() override;

private:
    base::Async<> Fly(engine::Vec2 from, engine::Vec2 to, int stars) const;
    void FillTo(float progress);

    base::Ref<engine::SceneObject> _unlockedHolder, _ready;
    base::Ref<engine::Image> _progressBarImage, _icon;
    base::Ref<engine::Button> _useSuperBoostButton;
    base::Ref<engine::Particles> _hit;
    base::Ref<GenericSpeechBubble> _genericSpeechBubble;
    float _progress = 0;  // with the stars that are still on their way
};

}  // namespace Zelk
