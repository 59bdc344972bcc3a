#pragma once

#include "ui/layout/CustomLayoutGroup.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

// One of the steps below.
class UIProgressBarItem : public engine::Component {
public:
    DESCRIBED;
    void Setup(bool finished);
    void MarkAsSpecial();

private:
    base::Ref<engine::SceneObject> _finishedState, _unfinishedState, _specialHolder;
};

// Progress as a row of steps, of which the next one stands out.
class UIProgressBarComponent_Items : public engine::Component {
public:
    DESCRIBED;
    void SetProgress(int maxNumber, int progress);

private:
    base::Ref<engine::SceneObject> _root;
    base::Ref<UIProgressBarItem> _itemPrefab;
    base::Ref<ProgressBar> _bar;  // behind them, if there is one
};

// Progress as a number of things: three keys, five stars.
class UIQuantityProgressBarComponent : public engine::Component {
public:
    DESCRIBED;
    void SetupProgressQuantity(int quantity);

private:
    base::Ref<engine::SceneObject> _progressObjectPrefab, _progressObjectsContainer;
    base::Ref<CustomLayoutGroup> _layoutToRefresh;
};

}  // namespace Zelk
