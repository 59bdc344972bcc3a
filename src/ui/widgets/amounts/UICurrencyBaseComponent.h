#pragma once

#include "engine/motion/Particles.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// An amount beside its picture: a counter in a bar, a prize, a part of a price.
//
//     _coins->SetValue(350);    // at once
//     _coins->CountTo(1200);    // counts there
//     _coins->Hit();            // something has landed on it
class UICurrencyBaseComponent : public engine::Component {
public:
    DESCRIBED;
    bool showsSign = false;                                // +5
    std::string before;                                    // "x" for things that come in pieces
    float countTime = 0.5f;                                // seconds for more than a few
    float fewSteps = 8;                                    // so many or less take their share of that
    std::string tickSound = "CurrencyIncrementationTick";  // once for each time it counts up

    virtual void Setup(const engine::Asset<engine::Sprite>& icon, int64_t value);
    // Anything else than a number, such as "1 h".
    virtual void Setup(const engine::Asset<engine::Sprite>& icon, const std::string& text);
    void Setup(const std::string& text);
    virtual void SetValue(int64_t value);
    void CountTo(int64_t value, float delay = 0);
    void Hit();

    engine::Color& TextColor() const { return _number->color; }
    // Where it is counting to.
    int64_t Value() const { return _value; }
    bool IsCounting() const { return _counting.IsActive(); }
    // What things that belong here fly to.
    engine::SceneObject& Target() const { return _icon ? _icon->Owner() : Owner(); }

protected:
    // The amount as it is written now, on its way or at its end.
    virtual void Show(int64_t value);
    std::string TextOf(int64_t value) const;
    void OnDisable() override;

    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _number;
    base::Ref<engine::Particles> _hit;

private:
    void SetIcon(const engine::Asset<engine::Sprite>& icon);

    int64_t _value = 0, _shown = 0;
    engine::Tween _counting;
};

}  // namespace Zelk
