/*
 * Declares the token bar and the wild card button as components that pass on the clicks of their
 * inner buttons. The bar is either set at once or filled by a tween that it owns until it is
 * disabled; the button counts its lifts and changes its look as they come and go.
 */
#pragma once

#include "base/Hold.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "hud/badges/NotifierWidget.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// The tokens on the way to the next wild card, which waits at the end of the bar.
class WildCardTokenProgressWidget : public engine::Component {
public:
    DESCRIBED;
    base::Event<>& Clicked() const { return _wildCardTokenButton->Clicked; }
    engine::SceneObject& WildCard() const { return *_wcOnProgressBar; }

    void SetProgress(int tokens, int tokensPerWildCard);
    engine::Tween Fill(int from, int to, int tokensPerWildCard);

protected:
    // A hidden bar must not go on being drawn; it stays at the value that the last Draw gave it.
    void OnDisable() override { _filling.Kill(); }

private:
    void Draw(float tokens, int tokensPerWildCard);

    base::Ref<engine::Button> _wildCardTokenButton;
    base::Ref<ProgressBar> _wctProgressBar;
    base::Ref<engine::Label> _wctProgressText;
    base::Ref<engine::SceneObject> _wcOnProgressBar;
    // With these values a Fill ends 1.2 seconds after its start: 0.4 of waiting, then 0.8 of
    // movement.
    float _fillDelaySeconds = 0.4f, _fillSeconds = 0.8f;
    engine::Tween _filling;
};

class WildCardButtonWidget : public engine::Component {
public:
    DESCRIBED;
    base::Event<>& Clicked() const { return _wildCardButton->Clicked; }
    void SetCount(int wildCards) { _wildCards.SetNotifier(wildCards, wildCards); }
    base::Hold Lift() { return _lifts.Take("modal"); }  // it shines in front of the modals meanwhile

protected:
    void OnCreate() override;

private:
    void SetLifted(bool isLifted);

    base::Ref<engine::Button> _wildCardButton;
    base::Ref<engine::Canvas> _canvas;
    base::Ref<engine::SceneObject> _shineEffect;
    base::Ref<NotifierWidget> _notifierWidget;
    BaseNotifier _wildCards;
    base::Holds _lifts;
};

}  // namespace Zelk
