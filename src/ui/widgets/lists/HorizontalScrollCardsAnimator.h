#pragma once

#include "engine/motion/Tween.h"
#include "ui/widgets/lists/PagedScroll.h"

namespace Zelk {

struct CardsMotion {
    DESCRIBED;
    float delayBeforeStart = 0, delayBetweenCards = 0.08f, time = 0.35f;
    float offset = 1000;
    engine::Curve ease{engine::Ease::OutBack};
};

// Deals the cards of a paged row in, one after the other, and takes them out again. Either stops the other.
class HorizontalScrollCardsAnimator : public engine::Component {
public:
    DESCRIBED;
    void ShowIntroAnimation(base::Delegate<> onComplete = {}, base::Delegate<int> onCardShown = {});
    void ShowOutroAnimation(base::Delegate<> onComplete = {});

private:
    void SetScrolling(bool scrolls);

    CardsMotion _introAnimParameters, _outroAnimParameters;
    base::Ref<engine::SceneObject> _itemsRoot;  // without a layout
    base::Ref<engine::ScrollView> _itemScrollRect;
    base::Ref<PagedScroll> _pages;
    engine::Tween _motion;
};

}  // namespace Zelk
