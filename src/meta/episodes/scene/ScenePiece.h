#pragma once

#include "engine/motion/Clip.h"
#include "engine/scene/Component.h"

namespace Zelk {

// Ties a thing in a scene to one of its tasks, by the task's number: docs/scenes.md.
class ScenePiece : public engine::Component {
public:
    DESCRIBED;
    int from = 0;                        // it comes with this task
    int until = 0;                       // it goes with this one
    int during = 0;                      // it is there only while this one is built: dust, tools, fireworks
    engine::Asset<engine::Clip> motion;  // how it comes; what only goes, goes that way
    float delay = 0;                     // after the first star has landed

    // At once. Each bit stands for a task that is built: 1 << number.
    void Show(unsigned builtTasks);
    // Plays its share in building that task, if it has one.
    base::Async<> Build(int task, unsigned builtTasks);

private:
    bool IsThere(unsigned builtTasks) const;
};

}  // namespace Zelk
