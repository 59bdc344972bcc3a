/*
 * Passes each call on to one curtain of a list, and moves on to the next at every Show.
 */
#include "ui/screens/TransitionPrefabCollection.h"

#include "base/Random.h"

namespace Zelk {

DESCRIBE(TransitionPrefabCollection, BASE(TransitionPrefab), FIELD(_prefabs));

void TransitionPrefabCollection::Show() {
    if (_current) _current->Hide(true);
    Owner().SetActive(true);
    const int count = int(_prefabs.size());
    if (_globalIterationIndex < 0) _globalIterationIndex = base::Random::Shared().Range(0, count);
    // With three curtains, an index of 4 becomes 5 and picks entry 2.
    _current = _prefabs.at(size_t(++_globalIterationIndex % count));
    _current->Show();
}

void TransitionPrefabCollection::Hide(bool immediately) {
    if (_current) _current->Hide(immediately);
}

}  // namespace Zelk
