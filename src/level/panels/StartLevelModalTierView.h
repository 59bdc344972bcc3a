#pragma once

#include "engine/ui/CanvasPart.h"
#include "hud/widgets/RewardItem.h"

#include <optional>

namespace Zelk {

// What one stage of a level pays: the view level/Tier. The start window shows the current one.
class StartLevelModalTierView : public engine::Component {
public:
    DESCRIBED;
    enum class State { Locked, Current, Passed };

    // The token is the stage's star or medal, which a locked one does not show. A passed one has a check mark in place
    // of its rewards.
    void Setup(std::vector<ItemListPanelViewData> rewards, State state, std::optional<ItemListPanelViewData> token);

private:
    base::Ref<engine::SceneObject> _row, _completionOutlineHolder;
    base::Ref<RewardItem> _rewardTemplate;
    base::Ref<engine::CanvasGroup> _canvasGroup;
    float _lockedCanvasGroupAlpha = 0.4f;
};

}  // namespace Zelk
