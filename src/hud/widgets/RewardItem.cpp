#include "hud/widgets/RewardItem.h"

#include "engine/scene/Template.h"
#include "engine/ui/LayoutGroup.h"

namespace Zelk {

DESCRIBE(RewardItem, BASE(engine::Component), FIELD(_icon), FIELD(_amount));

void RewardItem::Fill(engine::SceneObject& list, const std::vector<ItemListPanelViewData>& items) const {
    list.DestroyChildren();
    for (const auto& item : items) {
        RewardItem& copy = engine::Clone(*this, &list);
        copy._icon->sprite = engine::Asset<engine::Sprite>(item.Sprite);
        copy._amount->text = item.Text;
    }
    const auto* row = list.GetComponent<engine::HorizontalLayout>();
    if (!row || row->fitWidth || items.empty()) return;
    const float wanted = float(items.size()) * (Owner().Rect()->Size().x + row->spacing) - row->spacing;
    const float scale = std::min(1.0f, list.Rect()->Size().x / wanted);
    list.SetLocalScale({scale, scale, 1});
}

}  // namespace Zelk
