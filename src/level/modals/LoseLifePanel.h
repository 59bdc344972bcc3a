#pragma once

#include "engine/ui/Button.h"
#include "hud/widgets/RewardItem.h"
#include "level/modals/OutOfMovesContentData.h"
#include "player/ILivesManager.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/clocks/UITimerComponent.h"

namespace Zelk {

// Asks a player who has begun whether he really leaves, and shows what he would lose. Then his heart breaks.
class LoseLifePanel : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct Cost {
        bool losesLife = false;  // it was taken with the first move, and only a win brings it back
        std::vector<LevelLoss> losses;
        bool isUnplayed = false;  // no move is made yet
    };
    void Ask(const Cost& cost);

    base::Event<> Left;

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override { _lives = context.Resolve<ILivesManager>(); }
    void OnCloseButton() override;

private:
    void ShowHeart();
    base::Async<> Confirm();
    base::Async<> BreakHeart();

    base::Ref<engine::SceneObject> _panel, _whole, _leftHalf, _rightHalf, _shards, _infinite, _losses;
    base::Ref<engine::Label> _message, _livesCount;
    base::Ref<engine::Button> _stay, _okayButton;
    base::Ref<UITimerComponent> _infLivesTimer;
    base::Ref<RewardItem> _lossTemplate;
    float _height = 1000, _heightWithLosses = 1220;

    base::Ref<ILivesManager> _lives;
    bool _losesLife = false, _isLeaving = false;
};

}  // namespace Zelk
