#pragma once

#include "engine/ui/RectTransform.h"

namespace Zelk {

// Switches off the entries of a scrolling list that lie outside its mask. They must not be placed by a layout, which
// would close the gaps.
class AutoDisableNotVisibleListItemsInScrollWithMask : public engine::Component {
public:
    DESCRIBED;

    void RegisterTargetListItem(engine::RectTransform& item) { _listItems.push_back(&item); }
    void Clear() { _listItems.clear(); }

protected:
    void OnLateUpdate() override;

private:
    base::Ref<engine::RectTransform> _maskRect;
    float _xExpand = 0, _yExpand = 0;  // by how much wider and higher each entry counts
    std::vector<base::Ref<engine::RectTransform>> _listItems;
};

}  // namespace Zelk
