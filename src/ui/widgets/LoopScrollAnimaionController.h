#pragma once

#include "base/Async.h"
#include "engine/motion/Ease.h"
#include "ui/widgets/LoopScroll.h"

namespace Zelk {

// Moves the rows of the list beside it. One thing at a time: fingers wait meanwhile.
class LoopScrollAnimaionController : public engine::Component {
public:
    DESCRIBED;
    float scaleTransformUp = 1.06f, scaleDuration = 0.2f;
    float travelDuration = 0.9f;
    float moveDuration = 0.5f;  // of the rows that make room, which begin one after the other within the same time

    // It slides out, and those below it close the gap.
    base::Async<> AnimatedRemoveItem(int listIndex);
    // The player has climbed: the list shows the row where it was, goes along to its new place, and the others make
    // room. Whatever happens on the way, in the end all rows are where they belong.
    base::Async<> AnimatedMoveItemHighlightedWithAutofocus(int listIndex, int targetListIndex);
    bool IsPlayingAnimation() const { return _isPlaying; }

private:
    LoopScroll& List() const { return *GetComponent<LoopScroll>(); }
    void Begin();
    // All rows go to where they belong, one after the other from that one on.
    base::Async<> Settle(int from);
    void End();

    bool _isPlaying = false;
};

}  // namespace Zelk
