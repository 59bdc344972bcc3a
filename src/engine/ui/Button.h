#pragma once

#include "engine/scene/NamedCall.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/Touches.h"

namespace engine {

// Reacts to a tap: gives way under the finger, and is grey while it does not react. Needs a graphic on the same object
// or below that catches the touch.
class Button : public CanvasPart,
               public PointerDownHandler,
               public PointerUpHandler,
               public PointerExitHandler,
               public PointerEnterHandler,
               public ClickHandler {
public:
    DESCRIBED;

    bool interactable = true;
    bool greyWhenOff = true;
    // It takes or ends something for good: coins, a heart, a try, an answer, an account. No hasty tap reaches it.
    bool decides = false;
    float pressedScale = 0.93f;
    Color pressedColor{0.92f, 0.92f, 0.92f}, disabledColor;  // tint all that it shows
    std::vector<NamedCall> onClick;  // from the template; code adds its own to Clicked, and may clear that
    base::Event<> Clicked;
    base::Event<> Tapped;  // comes first, whatever the click does to its button: for what lets it be heard and felt

    // It reacts: itself and all groups around it.
    bool Reacts() const { return IsActive() && interactable && CanvasGroup::Allows(Owner()); }
    bool IsPressed() const { return _isDown; }
    // How long it has been on display; one that decides also in this place, and as willing as now.
    double SecondsThere() const;
    // As if it were tapped, if it reacts.
    void Click();

    void OnPointerDown(const Pointer&) override;
    void OnPointerUp(const Pointer&) override;
    void OnPointerEnter(const Pointer&) override;
    void OnPointerExit(const Pointer&) override;
    void OnPointerClick(const Pointer&) override;

protected:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    bool Enter(CanvasPass& pass) override;
    void Exit(CanvasPass& pass) override;
    Rank GetRank() const override { return ControlRank; }

private:
    void SetDown(bool down);
    void Settle();
    void Follow();

    double _since = 0;
    Vec3 _place;  // where the player looks for its middle
    bool _reacted = false;
    bool _isDown = false, _isHeld = false;
    const Graphic* _cover = nullptr;  // only to see whether it is another one
    float _moving = 0;                // seconds since it was pressed or let go, while it moves
    float _scale = 1, _from = 1;
    Vec3 _rest;  // its object's scale
    float _greyAround = 0;
    Color _tintAround;
};

}  // namespace engine
