#pragma once

#include "hud/rewards/IRewardPresenter.h"
#include "store/treasure/EndlessTreasureItem.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// One showing of the window.
struct TreasureVisit {
    std::string chainUid;
    bool switching = false;  // a step has just been taken: it leaves, and the others move up
    // What the window has given way to, and how that looks in the reward window.
    std::optional<EndlessTreasure> chosen = {};
    RewardViewOverride chest = {};
};

// The column of steps: the next one open, those after it locked.
class EndlessTreasureViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<const EndlessTreasure&> Claimed;

    // In the switching form the first of the steps is the one that was taken.
    void Setup(const std::vector<EndlessTreasure>& steps, bool switching);

protected:
    void OnContextInitialized(IContext& context) override { _services = &context; }

private:
    void OnStepClaimed(const EndlessTreasure& step) { Claimed(step); }

    base::Ref<engine::SceneObject> _root;
    base::Ref<EndlessTreasureItem> _stepTemplate;
    base::Ref<InfoBubble> _bubble;
    base::Ref<IContext> _services;
};

// EndlessTreasureManager::ShowModal opens it.
class EndlessTreasureController : public BaseModalsController<EndlessTreasureViewPresenter> {
public:
    void Setup(std::shared_ptr<TreasureVisit> visit) { _visit = std::move(visit); }
    using ModalsController::Setup;

    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override { _visit.reset(); }

private:
    void ShowSteps(bool switching);
    void OnClaimed(const EndlessTreasure& step);

    base::Ref<EndlessTreasureManager> _treasures;
    std::shared_ptr<TreasureVisit> _visit;
};

}  // namespace Zelk
