/*
 * Moves the rows of a list by giving each moving view a queue of motions, which a coroutine works
 * off from the front. The moves of rows change the model first and queue motions afterwards,
 * because targets are read from the model at the moment of queueing. A motion that ends calls its
 * delegate, and once no queue and no highlighted move is left, the list lays out its visible rows
 * again. A view that the list releases on the way loses its queue. Highlighted moves also block
 * scrolling and carry the content along with the row.
 */
#include "ui/widgets/lists/LoopScrollAnimaionController.h"

#include "ui/widgets/lists/SimpleGOPool.h"

namespace Zelk {

using engine::Tween;
using engine::Vec2;
using Motion = ScrollAnimatedMotionType;
using Animator = LoopScrollAnimaionController;

DESCRIBE(LoopScrollAnimaionController, BASE(engine::Component), FIELD(Settings));

// Views are used again for other rows, so a released one has to lose its motions, or they would
// move the row it shows next.
void Animator::OnCreate() { List().onItemReleasedEvent.Add(this, &Animator::Drop); }

// --- One row ---

std::shared_ptr<Animator::Queue> Animator::QueueOf(const LoopScrollListItem& row) const {
    const auto found = std::ranges::find_if(_queues, [&](auto& queue) { return queue->row.Get() == &row; });
    return found != _queues.end() ? *found : nullptr;
}

// Appends to the row's queue, or opens one and starts Play on it. A Play that already runs finds
// the addition, as it tests the deque before each step. A missing or inactive row is called back
// at once.
void Animator::PlayAnimationForItemInQueue(Row row, Motion action, int targetListIndex, float delay,
                                           base::Delegate<> onDone) {
    if (!row || !row->Owner().IsActive()) return onDone();
    // The target is fixed here and not when the motion starts, so the model must already be in its
    // new order.
    AnimationAction motion{action, delay, List().GetListItemContentTargetAnchoredPosition(targetListIndex), onDone};
    if (const auto queue = QueueOf(*row)) return queue->actions.push_back(std::move(motion));
    _queues.push_back(std::make_shared<Queue>(Queue{row, {std::move(motion)}}));
    Play(_queues.back());
}

// Holds the queue by shared pointer and copies the action in hand, since Drop may unlist the queue
// and clear its deque while this coroutine waits.
base::Async<> Animator::Play(std::shared_ptr<Queue> queue) {
    while (!queue->actions.empty()) {
        const AnimationAction action = queue->actions.front();
        if (queue->row && queue->row->Owner().IsActive()) {
            queue->tween = Move(*queue->row, action).SetDelay(action.delay);
            co_await queue->tween.Done();
        }
        if (!queue->actions.empty()) queue->actions.pop_front();
        base::Guard(action.onDone);
    }
    // If Drop has already taken the queue out, nothing is erased here and Drop sees to the
    // settling itself.
    if (std::erase(_queues, queue) > 0) SettleIfIdle();
}

Tween Animator::Move(LoopScrollListItem& row, const AnimationAction& action) {
    const ScrollListAnimationSettings& how = Settings;
    engine::RectTransform& rect = *row.Owner().Rect();
    const auto to = [&](Vec2 place, float seconds, engine::Ease ease, float overshoot) {
        return Tween::MoveAnchored(row.Owner(), place, seconds).SetEase(ease, overshoot);
    };
    switch (action.action) {
    case Motion::Remove:
        return to({how.animatedRemovingEndPositionX, rect.AnchoredPosition().y}, how.animatedRemovingDuration,
                  how.animatedRemovingEasingType, how.animatedRemovingEasingValue);
    case Motion::Appear:
        // It jumps to the side at once, at the height of its new place, and so waits out there
        // during a delay.
        rect.SetAnchoredPosition({how.animatedRemovingEndPositionX, action.target.y});
        return to(action.target, how.animatedAppearingDuration, how.animatedAppearingEasingType,
                  how.animatedAppearingEasingValue);
    case Motion::MoveWithBump:
        return to(action.target, how.animatedMoveWithBumpDuration, how.animatedMoveWithBumpEasingType,
                  how.animatedMoveEasingValue);
    case Motion::MoveSmooth:
        return to(action.target, how.animatedMoveSmoothDuration, how.animatedMoveWithSmoothEasingType,
                  how.animatedMoveEasingValue);
    case Motion::MoveFarWithBump:
        return to(action.target, how.animatedMoveFarWithBumpDuration, how.animatedMoveFarWithBumpEasingType,
                  how.animatedMoveFarEasingValue);
    case Motion::MoveFarSmooth:
        return to(action.target, how.animatedMoveFarSmoothDuration, how.animatedMoveFarSmoothEasingType,
                  how.animatedMoveFarEasingValue);
    case Motion::ScaleUp:
        return row.PlayAnimation(LoopScrollListItemAnimationType::ScaleUp, how);
    case Motion::ScaleToNormal:
        return row.PlayAnimation(LoopScrollListItemAnimationType::ScaleToNormal, how);
    }
    base::LogError("Invalid animation action type '{}'", int(action.action));
    return {};
}

// Its view is about to show another row: the motion that plays is still called back, those behind it are not.
void Animator::Drop(LoopScrollListItem& row) {
    const auto queue = QueueOf(row);
    if (!queue) return;
    // Cleared and unlisted before the kill, so that Play, when it goes on, finds nothing more to
    // play, calls back the one motion and ends.
    queue->actions.clear();
    std::erase(_queues, queue);
    queue->tween.Kill();
    Tween::Wait(0).OnComplete(this, &Animator::SettleIfIdle);  // not now: the list is in the middle of something
}

// Called at each possible end; while another queue or highlighted move is under way it does
// nothing, and the last one to finish brings the refresh.
void Animator::SettleIfIdle() {
    if (!IsPlayingAnimation()) List().RefreshVisibleLayout();
}

void Animator::StopAllAnimations() {
    // Walks a copy, because a Play that ends takes its queue out of _queues.
    for (const auto& queue : std::vector(_queues)) queue->tween.Kill(true);
    _currentContentTween.Kill(true);
}

Tween Animator::AnimateScrollMotionToPosition(float position, float duration, engine::Ease ease) {
    _currentContentTween.Kill();
    List().Scroll().StopMoving();
    const Vec2 place{List().Content().AnchoredPosition().x, position};
    return _currentContentTween = Tween::MoveAnchored(List().Content().Owner(), place, duration).SetEase(ease);
}

// --- Several rows ---

void Animator::MakeRoom(int first, int last) {
    for (const auto& [index, row] : List().VisibleItems()) {
        // These are indexes after the model change, both ends included. A row that has a queue
        // gets no pause, as it waits behind its earlier motions anyway.
        if (index < first || index > last) continue;
        PlayAnimationForItemInQueue(row, Motion::MoveWithBump, index,
                                    QueueOf(*row) ? 0 : Settings.animatedPausedStepDelay);
    }
}

void Animator::AnimatedRemoveItem(int listIndex) {
    if (listIndex < 0 || listIndex >= Count()) {
        return base::LogError("Remove item index out of range: '{}', total items count={}", listIndex, Count());
    }
    // The row below the window comes up with the others.
    const auto shown = List().VisibleItems();
    if (!shown.empty() && shown.back().first + 1 < Count()) List().ForceSpawnItem(shown.back().first + 1);
    if (auto* removed = List().RemoveListItemFromModel(listIndex)) {
        const base::Delegate<> giveBack(removed, [removed] { SimpleGOPool::ReturnObjectToPool(removed->Owner()); });
        PlayAnimationForItemInQueue(removed, Motion::Remove, listIndex, 0, giveBack);
    }
    // Count() lies one past the last row, which takes in every view from the gap on. The call
    // after it covers the case that no view had to move, where no queue would end and bring the
    // refresh.
    MakeRoom(listIndex, Count());
    SettleIfIdle();
}

void Animator::AnimatedMoveItemToPosition(int listIndex, int targetListIndex) {
    if (listIndex == targetListIndex) return;
    if (listIndex < 0 || listIndex >= Count()) {
        return base::LogError("Trying to animate move scroll index that is out of range [{}] (total count={})",
                              listIndex, Count());
    }
    if (targetListIndex < 0 || targetListIndex >= Count()) {
        return base::LogError(
            "Trying to animate move scroll item to the index that is out of range [{}] (total count={})",
            targetListIndex, Count());
    }
    const auto shown = List().VisibleItems();
    if (!shown.empty() && shown.back().first + 1 < Count()) List().ForceSpawnItem(shown.back().first + 1);
    const bool leaves = List().IsInSight(listIndex), comes = List().IsInSight(targetListIndex);
    const Row row = leaves || comes ? List().ForceSpawnItem(listIndex) : nullptr;
    List().ChangeModelItemListIndex(listIndex, targetListIndex);
    // The rows between have been renumbered by now. Moving 2 to 5 turns rows 3, 4, 5 into 2, 3, 4,
    // so 2 to 4 move; moving 5 to 2 turns 2, 3, 4 into 3, 4, 5, so 3 to 5 move.
    listIndex < targetListIndex ? MakeRoom(listIndex, targetListIndex - 1) : MakeRoom(targetListIndex + 1, listIndex);
    if (!row) return SettleIfIdle();

    List().Hold(*row, true);
    const base::Delegate<> letGo(row.Get(), [this, row] { List().Hold(*row, false); });
    // The hold must last until the final motion: if the row also comes in again, the release is
    // left to Appear.
    if (leaves) PlayAnimationForItemInQueue(row, Motion::Remove, listIndex, 0, comes ? nullptr : letGo);
    if (comes) PlayAnimationForItemInQueue(row, Motion::Appear, targetListIndex, 0, letGo);
}

void Animator::AnimatedSwapTwoListItems(int listItemFirst, int listItemSecond) {
    const Row first = List().ViewOf(listItemFirst), second = List().ViewOf(listItemSecond);
    if (!first || !second || first == second) return;
    List().ChangeModelItemListIndex(listItemFirst, listItemSecond);
    // The first change has shifted the second row by one. Swapping 2 and 5 leaves it at 4, from
    // where it goes to 2; swapping 5 and 2 leaves it at 3, from where it goes to 5.
    List().ChangeModelItemListIndex(listItemSecond + (listItemFirst < listItemSecond ? -1 : 1), listItemFirst);
    PlayAnimationForItemInQueue(first, Motion::Remove, listItemFirst);
    PlayAnimationForItemInQueue(first, Motion::Appear, listItemSecond);
    // Those between them move too if the two differ in height.
    const auto [upper, lower] = std::minmax(listItemFirst, listItemSecond);
    // Leaves out the index where the first row now belongs, since that one slides in by itself.
    listItemFirst == upper ? MakeRoom(upper, lower - 1) : MakeRoom(upper + 1, lower);
}

base::Async<> Animator::AnimatedMoveItemHighlightedWithAutofocus(int listIndex, int targetListIndex,
                                                                 HighlightedMoveCallbacks callbacks) {
    targetListIndex = std::min(targetListIndex, Count() - 1);
    if (listIndex != targetListIndex && listIndex >= 0 && listIndex < Count() && targetListIndex >= 0) {
        List().ScrollTo(listIndex);
        // Highlighted moves may overlap: the first one saves the scroll setting and the last one
        // restores it. A second save would record the false set here.
        if (_highlights++ == 0) _wasScrollable = std::exchange(List().Scroll().scrollable, false);
        co_await Highlight(List().ViewOf(listIndex), listIndex, targetListIndex, callbacks);
        if (--_highlights == 0) List().SetInteractable(_wasScrollable);
        SettleIfIdle();
    }
    callbacks.onDone();
}

base::Async<> Animator::Highlight(Row row, int listIndex, int targetListIndex, HighlightedMoveCallbacks callbacks) {
    const int count = Count(), step = listIndex < targetListIndex ? 1 : -1;
    const auto play = [&](Motion motion) {
        const base::Promise<> done;
        PlayAnimationForItemInQueue(row, motion, targetListIndex, 0, [done] { done.Resolve(); });
        return done.Future();
    };
    List().ChangeModelItemListIndex(listIndex, targetListIndex);
    if (!row) co_return;
    List().Hold(*row, true);
    row->Owner().MoveToFront();
    base::Guard([&] { callbacks.onBeforeItemScaleUp(*row); });

    // Rows that come into sight on the way have not made room yet. This listener ends with the journey, however that
    // ends.
    const base::Object journey;
    // On a way from 10 to 3 the step is -1, and a row spawned at 7 had number 6 before the change,
    // so it is put at place 6 until ShiftPassedRows moves it. The travelling row's own index, 3,
    // is left out.
    List().onItemSpawnedEvent.Add(
        &journey, [this, listIndex, targetListIndex, step](LoopScrollListItem& passed, int index) {
            if ((index - listIndex) * step < 0 || (targetListIndex - index) * step <= 0) return;
            passed.Owner().Rect()->SetAnchoredPosition(List().GetListItemContentTargetAnchoredPosition(index + step));
        });
    // Looks once a frame instead of awaiting the promise, so that the loss of the row ends the
    // wait too.
    for (const auto grown = play(Motion::ScaleUp); !grown.IsDone() && row;) co_await base::NextFrame();

    const float end =
        List().CalcContentPositionAtNormalizedPosition(List().CalcNormalizedItemPosition(targetListIndex));
    // Row and content start together with the same duration and easing type, so the window goes
    // along with the row. Just the content's tween is awaited.
    play(Motion::MoveFarSmooth);
    auto travel = AnimateScrollMotionToPosition(end, Settings.animatedMoveFarSmoothDuration,
                                                Settings.animatedMoveFarSmoothEasingType);
    co_await travel.Done();
    List().onItemSpawnedEvent.RemoveAll(&journey);

    if (row && row->Owner().IsActive()) {
        base::Guard([&] { callbacks.onBeforeItemScaleBack(*row); });
        if (Count() != count) {
            base::LogError("Scroll list count changed during animation. Prev count={}, current={}", count, Count());
        }
        ShiftPassedRows(listIndex, targetListIndex, callbacks.onOtherItemDidMoveDown);
        // Queued behind the far move, so the row does not shrink before that has ended.
        for (const auto shrunk = play(Motion::ScaleToNormal); !shrunk.IsDone() && row;) co_await base::NextFrame();
    }
    if (row) List().Hold(*row, false);
}

// One after the other, from where the row came. Only those with a view take a turn, or a long way would be a long wait.
void Animator::ShiftPassedRows(int listIndex, int targetListIndex, const base::Delegate<LoopScrollListItem&>& onMoved) {
    auto passed = List().VisibleItems();
    std::erase_if(passed, [&](auto& one) {
        const auto [first, last] = std::minmax(listIndex, targetListIndex);
        return one.first == targetListIndex || one.first < first || one.first > last;
    });
    if (targetListIndex < listIndex) std::ranges::reverse(passed);
    for (size_t turn = 0; turn < passed.size(); turn++) {
        const auto [index, row] = passed[turn];
        // The starts are spread over the length of one bump, however many rows there are: with
        // four rows they come at 0, 1/4, 1/2 and 3/4 of it.
        const float delay = Settings.animatedMoveWithBumpDuration * float(turn) / float(passed.size());
        PlayAnimationForItemInQueue(row, Motion::MoveWithBump, index, delay);
        // Fires when the row's delay is over, which is about when it sets off, not when it
        // arrives.
        Tween::Wait(delay).OnComplete(row, [onMoved, row = row] { onMoved(*row); });
    }
}

}  // namespace Zelk
