#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "ui/components/SpriteArrayAnimator.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Counts up from nothing whenever it is set up.
class SelfIncrementalCurrencyComponent : public UICurrencyBaseComponent {
public:
    DESCRIBED;
    using UICurrencyBaseComponent::Setup;
    void Setup(const engine::Asset<engine::Sprite>& icon, int64_t value) override;

private:
    float _incrementDelay = 0, _incrementDuration = 1;
    engine::Curve _incrementationCurve;
    engine::Tween _increment;
};

// A prize that is multiplied: shows what it was before, and counts up once it is seen.
class UICurrencyAnimatedComponent : public UICurrencyBaseComponent {
public:
    DESCRIBED;
    using UICurrencyBaseComponent::Setup;
    void Setup(const engine::Asset<engine::Sprite>& icon, int64_t value) override;
    void Setup(const engine::Asset<engine::Sprite>& icon, const std::string& text) override;
    void SetupMultiplier(int multiplier) { _multiplier = multiplier; }
    void Animate();

protected:
    void OnEnable() override;

private:
    int _multiplier = 1;
    float _initialDelay = 0.5f, _timeOfAnimation = 2;
    bool _shouldBeAnimatedOnEnable = false;
    engine::Tween _animation;
    int64_t InitialValue() const { return Value() / std::max(1, _multiplier); }
};

// An amount that one can tap.
class UICurrencyBaseComponentWithButton : public UICurrencyBaseComponent {
public:
    DESCRIBED;
    void SetButtonAction(base::Delegate<> action);  // in place of all others
    void EnableButton(bool shown) { _button->Owner().SetActive(shown); }
    void SetButtonInteractable(bool interactable) { _button->interactable = interactable; }

private:
    base::Ref<engine::Button> _button;
};

class UICurrencyBaseComponentWithName : public UICurrencyBaseComponentWithButton {
public:
    DESCRIBED;
    void SetName(const std::string& nameId) { _textName->SetTextId(nameId); }

private:
    base::Ref<LocalizedText> _textName;
};

// A prize of a league. What is no plain number has a label of its own, and it may begin to move after its neighbours.
class UICurrencyComponentLeagueReward : public UICurrencyBaseComponent {
public:
    DESCRIBED;
    using UICurrencyBaseComponent::Setup;
    void Setup(const engine::Asset<engine::Sprite>& icon, const std::string& text) override;
    void UseCustomLocalization(bool use);
    void EnableAnimationWithDelay(float delay);

private:
    base::Ref<engine::Label> _extraNumberText;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::SceneObject> _animationHolder;
};

// So much every so many minutes.
class UICurrencyGenerationRateComponent : public UICurrencyBaseComponent {
public:
    DESCRIBED;
    using UICurrencyBaseComponent::Setup;
    void Setup(const engine::Asset<engine::Sprite>& icon, int64_t number, float minutes);

private:
    base::Ref<engine::Label> _time;
};

// An amount whose picture moves, if the currency has several.
class UICurrencyFXedComponent : public engine::Component {
public:
    DESCRIBED;

    void Setup(const std::string& currencyUid, int64_t number);

private:
    base::Ref<SpriteArrayAnimator> _icon;
    base::Ref<engine::Label> _number;
};

}  // namespace Zelk
