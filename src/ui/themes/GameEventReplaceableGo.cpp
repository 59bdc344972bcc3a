/*
 * Keeps the wanted decoration as the first child of its object, and builds it anew only when
 * another one is wanted.
 */
#include "ui/themes/GameEventReplaceableGo.h"

namespace Zelk {

DESCRIBE(GameEventReplaceableGo, BASE(engine::Component));

void GameEventReplaceableGo::Refresh(const std::string& gameEventUid, const std::string& name) {
    const auto wanted = _decorations ? _decorations->GetDecoration(gameEventUid, name) : nullptr;
    Owner().SetActive(bool(wanted));
    if (wanted && wanted == _shown) return;
    Clear();
    // Stays below Clear, which empties _shown.
    _shown = wanted;
    if (wanted) wanted->Instantiate(&Owner()).MoveToBack();
}

// The first child may also be one that the view itself has brought along.
void GameEventReplaceableGo::Clear() {
    InvokeOnGo([](engine::SceneObject& decoration) { decoration.DestroyNow(); });
    _shown = nullptr;
}

// Without children the callback is not run, so Clear may be called on an empty place.
void GameEventReplaceableGo::InvokeOnGo(const std::function<void(engine::SceneObject&)>& setup) const {
    if (!Owner().Children().empty()) setup(*Owner().Children().front());
}

}  // namespace Zelk
