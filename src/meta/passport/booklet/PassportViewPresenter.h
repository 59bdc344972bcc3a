#pragma once

#include "engine/ui/Touches.h"
#include "meta/passport/PassportManager.h"
#include "meta/passport/booklet/PassportTabView.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class IOrientationTracker;

// The booklet: a cover, the pages in it, and the swipes that turn them.
class PassportViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<engine::Vec2> SwipeRegistered;  // one that went far enough up or down

    PassportTabView& GetTabView(PassportTab tab) const { return *_tabs.at(size_t(tab)); }
    PassportTabView& AddLooseLeaf(const std::string& view);  // it stays until the pages are hidden
    void HideAllPages();
    // The page that is left lies on top for the first half of it, the next one for the second. It ends with the window.
    void Flip(PassportTabView& from, PassportTabView& to, bool down);
    bool IsFlipping() const { return !_flip.IsDone(); }

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override;

private:
    base::Async<> PlayFlip(base::Ref<PassportTabView> from, base::Ref<PassportTabView> to, bool down);
    void RegisterSwipe(const engine::Gesture& swipe);

    std::vector<base::Ref<PassportTabView>> _tabs;  // in the order of PassportTab
    base::Ref<engine::Button> _tapToContinueButton;
    float _minSwipeDistanceScreenPercentage = 15;
    float _halfTimeAnimation = 0.5f, _flipAnimationTime = 1;

    base::Ref<IOrientationTracker> _orientationTracker;
    base::Ref<PassportTabView> _looseLeaf;
    base::Async<> _flip;
};

}  // namespace Zelk
