/*
 * Shows or hides a root object and replays the particle systems under its care.
 */
#include "ui/animators/FireworkController.h"

namespace Zelk {

DESCRIBE(FireworkController, BASE(engine::Component), FIELD(_rootGO), FIELD(_fireworks), METHOD(ShowFirework),
         METHOD(HideFirework));

void FireworkController::ShowFirework() {
    _rootGO->SetActive(true);
    for (const auto& firework : _fireworks) {
        firework->Stop();
        // Particles left from an earlier run go first.
        firework->Clear();
        firework->Play();
    }
}

}  // namespace Zelk
