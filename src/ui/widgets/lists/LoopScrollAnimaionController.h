#pragma once

#include "base/Async.h"
#include "ui/widgets/lists/LoopScroll.h"

#include <deque>

namespace Zelk {

ENUM(ScrollAnimatedMotionType, Remove, MoveWithBump, MoveSmooth, Appear, ScaleUp, ScaleToNormal, MoveFarWithBump,
     MoveFarSmooth);

// The moments of a highlighted move, for rows that want to show their new rank right then.
struct HighlightedMoveCallbacks {
    base::Delegate<LoopScrollListItem&> onBeforeItemScaleUp, onBeforeItemScaleBack, onOtherItemDidMoveDown;
    base::Delegate<> onDone;
};

// Moves the rows of the list beside it. Each row plays its motions one after the other. Whatever happens on the way,
// everybody is called back, and in the end all rows are filled anew and stand where they belong.
class LoopScrollAnimaionController : public engine::Component {
public:
    DESCRIBED;
    using Row = base::Ref<LoopScrollListItem>;
    ScrollListAnimationSettings Settings;

    // It slides out, and those below it close the gap.
    void AnimatedRemoveItem(int listIndex);
    // It slides out, and in again at its new place.
    void AnimatedMoveItemToPosition(int listIndex, int targetListIndex);
    // The first slides out and in again at the place of the second, which moves to where the first was. Both must have
    // a view.
    void AnimatedSwapTwoListItems(int listItemFirst, int listItemSecond);
    // The player has climbed: the list shows the row where it was, goes along to its new place, and the others make
    // room. Fingers wait meanwhile.
    base::Async<> AnimatedMoveItemHighlightedWithAutofocus(int listIndex, int targetListIndex,
                                                           HighlightedMoveCallbacks callbacks = {});

    // Towards where that index is now. For a row that is not there it is done at once.
    void PlayAnimationForItemInQueue(Row row, ScrollAnimatedMotionType action, int targetListIndex, float delay = 0,
                                     base::Delegate<> onDone = nullptr);
    // Until the content is scrolled by so many points.
    engine::Tween AnimateScrollMotionToPosition(float position, float duration, engine::Ease ease);
    // What moves now jumps to its end.
    void StopAllAnimations();
    bool IsPlayingAnimation() const { return !_queues.empty() || _highlights > 0; }

protected:
    void OnCreate() override;
    void OnDisable() override { StopAllAnimations(); }

private:
    struct AnimationAction {
        ScrollAnimatedMotionType action;
        float delay;
        engine::Vec2 target;
        base::Delegate<> onDone;
    };
    struct Queue {
        Row row;
        std::deque<AnimationAction> actions;  // the first one plays
        engine::Tween tween;
    };

    LoopScroll& List() const { return *GetComponent<LoopScroll>(); }
    int Count() const { return int(List().contentModel.size()); }
    base::Async<> Play(std::shared_ptr<Queue> queue);
    engine::Tween Move(LoopScrollListItem& row, const AnimationAction& action);
    std::shared_ptr<Queue> QueueOf(const LoopScrollListItem& row) const;
    void Drop(LoopScrollListItem& row);
    void MakeRoom(int first, int last);
    base::Async<> Highlight(Row row, int listIndex, int targetListIndex, HighlightedMoveCallbacks callbacks);
    void ShiftPassedRows(int listIndex, int targetListIndex, const base::Delegate<LoopScrollListItem&>& onMoved);
    void SettleIfIdle();

    std::vector<std::shared_ptr<Queue>> _queues;
    engine::Tween _currentContentTween;
    int _highlights = 0;
    bool _wasScrollable = true;
};

}  // namespace Zelk
