#pragma once

#include "ui/widgets/amounts/UICurrencyInsufficientComponent.h"
#include "ui/widgets/amounts/UITextNumberIncrementationAnimation.h"

namespace Zelk {

// How much of a goal the player has: "30" and "/100". What has come since the last time is counted up.
class UICurrencyInsufficientComponentWithGoal : public UICurrencyInsufficientComponent {
public:
    DESCRIBED;
    using UICurrencyBaseComponent::Setup;
    void Setup(const engine::Asset<engine::Sprite>& icon, int64_t goal) override;
    void CheckForInsufficient(int64_t balance) override;

    // For the next check.
    void SetupPreviousBalance(int64_t balance) { _previousBalance = balance; }
    void SetupTimeDelay(float delay) { _timeDelay = delay; }
    void LockAnimation(bool locked) { _locked = locked; }

    void EnablePulsationAnimation(bool enable);

protected:
    void Show(int64_t goal) override;
    void OnEnable() override { EnablePulsationAnimation(_pulses); }

private:
    int64_t Shown(int64_t balance) const;

    base::Ref<engine::Label> _goalNumberText;
    base::Ref<UITextNumberIncrementationAnimation> _textIncrementationAnimation;
    base::Ref<engine::Image> _additionalCurrencyImage;
    base::Ref<engine::Animator> _animator;
    std::string _pulseBool = "Idle";
    bool _clamp = true;  // never shows more than the goal

    std::optional<int64_t> _previousBalance;
    float _timeDelay = 0;
    bool _locked = false, _pulses = false, _animated = false;
};

}  // namespace Zelk
