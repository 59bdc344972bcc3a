#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "hud/widgets/RewardItem.h"
#include "level/hud/AnimatableNumberText.h"
#include "player/Location.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// The level is won: its star, what it has brought, and on.
class LevelSuccessViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct Result {
        std::string LevelName, Difficulty;  // the second is empty for an ordinary level
        Stage PaletteStage = Stage::Good;
        bool HasStar = true;  // it was won for the first time
        int Score = 0;
        std::vector<ItemListPanelViewData> Rewards;
        std::string LocationName, LocationFlag;  // the second names a sprite, which need not exist
    };
    void Setup(const Result& result);

    base::Event<> OnExitButtonClicked;

protected:
    void OnCreate() override;

private:
    void Celebrate(int score);

    base::Ref<engine::Label> _title, _subtitle, _locationName;
    base::Ref<AnimatableNumberText> _score;
    base::Ref<engine::SceneObject> _rewards, _joy;
    base::Ref<engine::Image> _star, _locationFlag;
    base::Ref<RewardItem> _rewardTemplate;
    base::Ref<engine::Button> _next, _skip;  // the second lies over everything until the first is there
    engine::Tween _celebration;
};

}  // namespace Zelk
