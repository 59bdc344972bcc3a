/*
 * Shows or hides one object of a scene according to the bits of the built tasks, either at once or
 * with a clip when a task is built.
 */
#include "meta/episodes/scene/ScenePiece.h"

#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(ScenePiece, BASE(engine::Component), FIELD(from), FIELD(until), FIELD(during), FIELD(motion), FIELD(delay));

bool ScenePiece::IsThere(unsigned builtTasks) const {
    // Number 0 means no task and never counts as built, so a piece whose until is 0 stays. With
    // from 2 and until 5, bits 6 show the piece and bits 62 hide it.
    const auto isBuilt = [&](int task) { return task > 0 && task < 32 && (builtTasks >> task & 1); };
    return during == 0 && (from == 0 || isBuilt(from)) && !isBuilt(until);
}

void ScenePiece::Show(unsigned builtTasks) { Owner().SetActive(IsThere(builtTasks)); }

base::Async<> ScenePiece::Build(int task, unsigned builtTasks) {
    constexpr double effectSeconds = 3.5;
    if (task != from && task != until && task != during) co_return;
    if (delay > 0) co_await base::Seconds(delay);

    if (task == until) {
        // A piece that also comes with a task has its motion for coming, so it leaves by the
        // common clip.
        const auto wayOut = motion && from == 0 ? motion : engine::Asset<engine::Clip>("build/go");
        if (Owner().Active()) co_await Tween::Play(Owner(), wayOut).Done();
        Owner().SetActive(false);
    } else if (task == during) {
        Owner().SetActive(true);
        if (motion) Tween::Play(Owner(), motion);
        co_await base::Seconds(effectSeconds);
        Owner().SetActive(false);
    } else if (IsThere(builtTasks)) {
        Owner().SetActive(true);
        Tween::Play(Owner(), motion ? motion : engine::Asset<engine::Clip>("build/grow"));
    }
}

}  // namespace Zelk
