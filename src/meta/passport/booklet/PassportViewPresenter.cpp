/*
 * Holds the booklet's pages and animates the turn from one to the next. Swipes are measured here
 * and passed on as an event; which page follows is decided by the listener, which then calls Flip.
 */
#include "meta/passport/booklet/PassportViewPresenter.h"

#include "engine/scene/Screen.h"
#include "engine/scene/Template.h"
#include "ui/layout/OrientationTracker.h"

namespace Zelk {

DESCRIBE(PassportViewPresenter, BASE(ModalsViewPresenter), FIELD(_tabs), FIELD(_tapToContinueButton),
         FIELD(_minSwipeDistanceScreenPercentage), FIELD(_halfTimeAnimation), FIELD(_flipAnimationTime));

void PassportViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _tapToContinueButton->Clicked.Add(this, [this] { CloseButton->Click(); });
    engine::Touches::SwipeEnd.Add(this, &PassportViewPresenter::RegisterSwipe);
}

void PassportViewPresenter::OnContextInitialized(IContext& context) {
    // The tracker may be absent; swipes are then taken as they come.
    _orientationTracker = context.Find<IOrientationTracker>();
}

PassportTabView& PassportViewPresenter::AddLooseLeaf(const std::string& view) {
    engine::SceneObject& leaf = engine::Asset<engine::Template>(view)->Instantiate(_tabs.front()->Owner().Parent());
    _looseLeaf = leaf.GetComponent<PassportTabView>();
    return *_looseLeaf;
}

void PassportViewPresenter::HideAllPages() {
    // The flip has to stop first: left running, its last step would hide a page that may have been
    // shown again by then.
    _flip.Stop();
    for (const auto& tab : _tabs) tab->Hide();
    if (!_looseLeaf) return;
    _looseLeaf->Hide();
    _looseLeaf->Owner().DestroyNow();
}

void PassportViewPresenter::Flip(PassportTabView& from, PassportTabView& to, bool down) {
    _flip = Start(PlayFlip(&from, &to, down));
}

base::Async<> PassportViewPresenter::PlayFlip(base::Ref<PassportTabView> from, base::Ref<PassportTabView> to,
                                              bool down) {
    from->PlayFlip(down ? "FlipDownPrevious" : "FlipUpPrevious");
    to->PlayFlip(down ? "FlipDownNext" : "FlipUpNext");
    from->Owner().MoveToFront();
    from->PrepareForHideFlipping();
    // With the default times each half lasts 0.5 seconds. The old page stays active until the end,
    // because its other half is still in view.
    co_await base::Seconds(_halfTimeAnimation);
    to->Owner().MoveToFront();
    co_await base::Seconds(_flipAnimationTime - _halfTimeAnimation);
    from->Hide();
}

void PassportViewPresenter::RegisterSwipe(const engine::Gesture& swipe) {
    if (!IsVisible()) return;
    engine::Vec2 way = swipe.position - swipe.startPosition;
    // Rotated before it is measured, so up and down are meant as the player holds the device.
    if (_orientationTracker) way = _orientationTracker->GetOrientationRotatedVector(way, true);
    // At the default 15 percent, a screen 2000 high needs more than 300 of vertical travel;
    // sideways movement is ignored.
    if (std::abs(way.y) > _minSwipeDistanceScreenPercentage * engine::Screen::Size().y / 100) SwipeRegistered(way);
}

}  // namespace Zelk
