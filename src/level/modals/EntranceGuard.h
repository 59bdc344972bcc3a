#pragma once

#include "engine/ui/Image.h"

namespace Zelk {

// Lies over a window and takes all touches and the back key while that comes in. They were meant for what was there
// before: who still wants a move on the board, or the level's menu, must neither buy nor give up.
class EntranceGuard : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override { Start(Guard()); }

private:
    base::Async<> Guard();
    void Take(bool isGuarding);

    float _seconds = 0.4f;
};

}  // namespace Zelk
