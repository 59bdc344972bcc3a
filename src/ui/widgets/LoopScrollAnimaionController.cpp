/*
 * Animates the removal or the move of a row in the LoopScroll beside it. Both run between Begin,
 * which stops and locks scrolling, and End, which unlocks it and refreshes the layout. In between
 * the model is changed, which leaves the views where they were, and Settle lets them glide to
 * their new places. A call with a bad index, or while another animation plays, returns at once.
 */
#include "ui/widgets/LoopScrollAnimaionController.h"

#include "engine/motion/Tween.h"

namespace Zelk {

using engine::Ease;
using engine::Tween;

DESCRIBE(LoopScrollAnimaionController, BASE(engine::Component), FIELD(scaleTransformUp), FIELD(scaleDuration),
         FIELD(travelDuration), FIELD(moveDuration));

void LoopScrollAnimaionController::Begin() {
    _isPlaying = true;
    List().Scroll().StopMoving();
    List().Scroll().scrollable = false;
}

void LoopScrollAnimaionController::End() {
    _isPlaying = false;
    List().Scroll().scrollable = true;
    List().RefreshVisibleLayout();
}

base::Async<> LoopScrollAnimaionController::Settle(int from) {
    const float step = moveDuration / 8;
    for (const auto& [index, row] : List().VisibleItems()) {
        const engine::Vec2 place = List().GetListItemContentTargetAnchoredPosition(index);
        if (place == row->Owner().Rect()->AnchoredPosition()) continue;
        // Each row starts an eighth of moveDuration after its neighbour, but from the eighth on
        // all start together. With 0.5 seconds, a row 3 away waits 0.1875.
        const float delay = step * float(std::min(8, std::abs(index - from)));
        Tween::MoveAnchored(row->Owner(), place, moveDuration).SetEase(Ease::OutBounce).SetDelay(delay);
    }
    // The longest delay plus the motion itself.
    co_await base::Seconds(2 * moveDuration);
}

base::Async<> LoopScrollAnimaionController::AnimatedRemoveItem(int listIndex) {
    if (_isPlaying || listIndex < 0 || listIndex >= int(List().contentModel.size())) co_return;
    Begin();
    const base::Ref removed = List().RemoveListItemFromModel(listIndex);
    if (removed) {
        const float aside = -1.2f * List().Content().Size().x;
        co_await Tween::MoveAnchored(removed->Owner(),
                                     removed->Owner().Rect()->AnchoredPosition() + engine::Vec2{aside, 0}, 0.4f)
            .SetEase(Ease::InBack, 1)
            .Done();
    }
    // Checked again, as the view may have gone during the slide.
    if (removed) removed->Owner().Destroy();
    co_await Settle(listIndex);
    End();
}

base::Async<> LoopScrollAnimaionController::AnimatedMoveItemHighlightedWithAutofocus(int listIndex,
                                                                                     int targetListIndex) {
    const int count = int(List().contentModel.size());
    if (_isPlaying || listIndex < 0 || listIndex >= count || targetListIndex < 0 || targetListIndex >= count) co_return;
    List().ScrollTo(listIndex);
    const base::Ref row = List().ViewOf(listIndex);
    // A row without a template has no view even now. Leaving before Begin keeps the list unlocked.
    if (!row) co_return;
    Begin();
    // Otherwise the view would be released once its old place is scrolled away.
    List().Hold(*row, true);
    row->Owner().MoveToFront();
    co_await Tween::Scale(row->Owner(), scaleTransformUp, scaleDuration).Done();

    const engine::Vec2 place = List().GetListItemContentTargetAnchoredPosition(targetListIndex);
    // Content and row travel with the same duration and easing, so they stay together.
    Tween::MoveAnchored(List().Content().Owner(), {0, List().PositionToCentre(targetListIndex)}, travelDuration)
        .SetEase(Ease::InOutQuad);
    if (row) co_await Tween::MoveAnchored(row->Owner(), place, travelDuration).SetEase(Ease::InOutQuad).Done();

    // The indexes were checked against the old count; if it has changed, the model is left alone.
    if (count == int(List().contentModel.size())) List().ChangeModelItemListIndex(listIndex, targetListIndex);
    if (row) Tween::Scale(row->Owner(), 1, scaleDuration);
    co_await Settle(targetListIndex);
    // Before End, whose refresh does not place held rows.
    if (row) List().Hold(*row, false);
    End();
}

}  // namespace Zelk
