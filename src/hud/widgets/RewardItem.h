#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

struct ItemListPanelViewData {
    std::string Sprite;
    std::string Text;
};

// A picture with a number or a word: something that is won, offered, or at stake.
class RewardItem : public engine::Component {
public:
    DESCRIBED;

    // Copies of this one, in place of what stands in that row. It shrinks for more than it has room for.
    void Fill(engine::SceneObject& list, const std::vector<ItemListPanelViewData>& items) const;

private:
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _amount;
};

}  // namespace Zelk
