#pragma once

#include "ui/screens/TransitionPrefab.h"

namespace Zelk {

// Several curtains that take turns, so that a change of screens is not always the same.
class TransitionPrefabCollection : public TransitionPrefab {
public:
    DESCRIBED;

    bool CanBeEnded() const override { return !_current || _current->CanBeEnded(); }
    void Show() override;
    void Hide(bool immediately = false) override;
    bool IsShown() const override { return _current && _current->IsShown(); }
    bool IsVisible() const override { return _current && _current->IsVisible(); }

private:
    static inline int _globalIterationIndex = -1;  // all collections go on in one cycle, from a random start
    std::vector<base::Ref<TransitionPrefab>> _prefabs;
    base::Ref<TransitionPrefab> _current;
};

}  // namespace Zelk
