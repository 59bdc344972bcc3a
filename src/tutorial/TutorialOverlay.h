#pragma once

#include "core/context/IContext.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/texts/LocalizedText.h"

#include <functional>

namespace Zelk {

// Darkens the screen but for some rectangles of it, in points of the screen. Touches go through these alone.
class DimmingWithHoles : public engine::Graphic {
public:
    DESCRIBED;
    std::vector<engine::Rect> holes;
    engine::Asset<engine::Sprite> shape;  // of a hole; sliced
    float shapeScale = 1;

    bool Catches(engine::Vec2 point) const override;

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;
};

// All that a tutorial lays over the game: a dimming, the guide with his words, a hand, an arrow. Lifted elements stand
// between the dimming and the rest. While another window opens over what it speaks of, it gives way.
class TutorialOverlay : public engine::Component {
public:
    DESCRIBED;
    using Place = std::function<engine::Rect()>;  // on the screen; asked in every frame

    static TutorialOverlay& Open(IContext& context);
    // Takes no touch from now on, fades and destroys itself.
    void Leave();
    void Clear();  // nothing shows, and all touches go through
    // It gives way to this as to a window.
    void GiveWayWhile(std::function<bool()> isCovered) { _isCovered = std::move(isCovered); }

    void Lock(bool isLocked);  // no touch gets through, and none counts
    void Dim(bool isDimmed);
    void SetHoles(std::function<std::vector<engine::Rect>()> holes) { _holes = std::move(holes); }

    // The guide stands beside the first of these places, where he hides as little as he can of them all; at the lower
    // edge if there are none.
    void Say(const std::string& textId, std::vector<Place> about = {});
    void Silence();
    // Taps on a place, or moves from it to another, again and again.
    void ShowHand(Place from, Place to = nullptr, engine::Vec2 offset = {});
    void HideHand();
    // Its tip touches the place, from the side of the middle of the screen.
    void ShowArrow(Place at);
    void HideArrow();

    // The whole screen is a button.
    void AwaitTap(bool isAwaited);
    bool TakeTap() { return std::exchange(_isTapped, false); }

    // What the player is asked to do now, as he sees it: a tap, or a swipe to another place.
    struct Request {
        engine::Vec2 from, to;
    };
    std::optional<Request> Asked() const;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    bool MustGiveWay() const;
    void Follow();
    void PlaceGuide();
    bool PointsDown(float fingertip) const;
    void MoveHand();
    void PointArrow();
    void OnTap();

    base::Ref<DimmingWithHoles> _dimming;
    base::Ref<engine::SceneObject> _locker, _front, _hand, _arrow, _guide, _goOn;
    base::Ref<engine::Button> _tapArea;
    base::Ref<LocalizedText> _words;
    float _margin = 24;
    float _secondsToEnter = 0.5f, _secondsAfterSkip = 0.4f;

    base::Ref<IModalsManager> _modals;
    base::Ref<IScreensManager> _screens;
    base::Ref<ModalsController> _beneath;  // the window of which it speaks
    std::function<bool()> _isCovered;
    std::function<std::vector<engine::Rect>()> _holes;
    Place _from, _to, _arrowPlace;
    std::vector<Place> _about;
    engine::Vec2 _handOffset;
    double _handStart = 0, _deafUntil = 0, _enteredAt = 0;
    bool _isTapped = false, _isGivingWay = false, _isLeaving = false;
};

}  // namespace Zelk
