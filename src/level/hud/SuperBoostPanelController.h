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

    // `fillSpeed` in rings a second.
    void ResetOnRetry(bool isUnlocked, float fillSpeed);
    // While a booster is in hand the full ring does not call for attention.
    void SetCalm(bool isCalm);
    void SetInteractable(bool interactable) { _useSuperBoostButton->interactable = interactable; }
    // From that place of the world. 1 is full.
    base::Async<> Fill(float progress, engine::Vec2 from);
    void Empty();
    // Done when its star has landed there.
    base::Async<> FlyTo(engine::Vec2 place);
    void Explain(const std::string& text) { _genericSpeechBubble->Say(text, Owner()); }
    bool IsReady() const { return _isFull; }

    base::Event<> Clicked;
    base::Event<> Filled;  // it is seen to be full

protected:
    void OnCreate() override;

private:
    base::Async<> Fly(engine::Vec2 from, engine::Vec2 to, int stars) const;
    engine::Vec2 ThumbPosition() const;
    void FillTo(float progress);
    void ShowReady(bool isReady);

    base::Ref<engine::SceneObject> _unlockedHolder, _ready;
    base::Ref<engine::Image> _progressBarImage, _icon;
    base::Ref<engine::Button> _useSuperBoostButton, _lockedButton;
    base::Ref<engine::Particles> _hit;
    base::Ref<GenericSpeechBubble> _genericSpeechBubble;
    float _progress = 0;  // with the stars that are still on their way
    float _fillSpeed = 0.5f, _ringRadius = 65, _secondsToHideProgressBar = 1;
    bool _isFull = false, _isCalm = false;
};

}  // namespace Zelk
