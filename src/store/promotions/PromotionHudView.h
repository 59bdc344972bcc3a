#pragma once

#include "hud/elements/HudIcon.h"
#include "store/promotions/Promotion.h"

namespace Zelk {

// The icon of a running promotion. Its view lies in content/views/hud, and stands on "promotions/Icon".
class PromotionHudView : public HudIcon {
public:
    DESCRIBED;
    std::string OverrideElementType;  // by which the tutorial finds it

    void Setup(std::shared_ptr<Promotion> promotion);
    bool HasPrizeToClaim() override;  // also while the tutorial speaks of it: then it must have a place
    virtual void Refresh();

protected:
    bool ShouldBeShown() override;
    void OnShow() override { Refresh(); }
    void ButtonAction() override;

private:
    bool _hasTimer = false;
    std::string _caption;                            // the id of a text, for one without a timer
    std::string _badge;                              // a node of the tree of badges
    base::Ref<engine::SceneObject> _staticNotifier;  // until its actions have run once
    std::shared_ptr<Promotion> _promotion;
};

}  // namespace Zelk
