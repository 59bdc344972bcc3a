/*
 * Builds the dots anew on each call, cloning one of two originals for each page and putting the
 * selector inside the chosen dot.
 */
#include "ui/widgets/navigation/BulletsController.h"

namespace Zelk {

DESCRIBE(BulletsController, BASE(engine::Component), FIELD(_enabledBulletOriginal), FIELD(_disabledBulletOriginal),
         FIELD(_selectorOriginal));

void BulletsController::SetBullets(const std::vector<bool>& visited, int selectedBulletNumber) {
    Clear();
    for (const bool isVisited : visited) {
        engine::SceneObject& bullet = (isVisited ? _enabledBulletOriginal : _disabledBulletOriginal)->Clone(&Owner());
        bullet.SetActive(true);
        // The size before the dot is added is its index from 0; a number outside the list, such as
        // -1, gives no selector.
        if (int(_bullets.size()) == selectedBulletNumber) _selectorOriginal->Clone(&bullet).SetActive(true);
        _bullets.emplace_back(&bullet);
    }
}

void BulletsController::Clear() {
    for (const auto& bullet : std::exchange(_bullets, {})) bullet->DestroyNow();
}

}  // namespace Zelk
