#pragma once

#include "engine/ui/Image.h"

namespace Zelk {

// Lies over a window and takes all touches while that comes in. They were meant for what was there before: the second
// tap of a double one must not buy what the first has offered.
class EntranceGuard : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override { Start(Guard()); }

private:
    base::Async<> Guard();

    float _seconds = 0.4f;
};

}  // namespace Zelk
