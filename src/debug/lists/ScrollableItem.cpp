#include "engine/ui/Label.h"
#include "ui/widgets/lists/LoopScrollListItem.h"

namespace Zelk {

// A cell of "debug/CellSandbox". It shows its number.
class ScrollableItem : public LoopScrollListItem {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override {
        LoopScrollListItem::OnInit(index, model);
        GetComponentInChildren<engine::Label>(true)->text = std::to_string(index);
    }
};
DESCRIBE(ScrollableItem, BASE(LoopScrollListItem));

}  // namespace Zelk
