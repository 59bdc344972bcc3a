/*
 * Rebuilds a row from clones of this item, one for each entry, and then scales the row to fit.
 */
#include "hud/widgets/RewardItem.h"

#include "engine/scene/Template.h"
#include "hud/widgets/ShrinkToRoom.h"

namespace Zelk {

DESCRIBE(RewardItem, BASE(engine::Component), FIELD(_icon), FIELD(_amount));

void RewardItem::Fill(engine::SceneObject& list, const std::vector<ItemListPanelViewData>& items) const {
    list.DestroyChildren();
    for (const auto& item : items) {
        RewardItem& copy = engine::Clone(*this, &list);
        copy._icon->sprite = engine::Asset<engine::Sprite>(item.Sprite);
        copy._amount->text = item.Text;
    }
    // Ten items 100 wide without spacing, in a row of 800, give a scale of 0.8.
    ShrinkToRoom(list, items.size(), Owner().Rect()->Size().x);
}

}  // namespace Zelk
