/*
 * Shows the next steps of one chain as a column and turns a tap into either an immediate claim or
 * a choice handed back to the caller. The TreasureVisit is shared with
 * EndlessTreasureManager::ShowModal, which opens the window, waits until it has closed and then
 * reads what was chosen. The view holds no progress: the column is built again from the manager's
 * window of steps whenever something changes.
 */
#include "store/treasure/EndlessTreasureController.h"

#include "engine/scene/Template.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "store/purchases/IapManager.h"
#include "store/treasure/EndlessTreasureLooks.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(EndlessTreasureViewPresenter, BASE(ModalsViewPresenter), FIELD(_root), FIELD(_stepTemplate), FIELD(_bubble));
MODAL(EndlessTreasure, EndlessTreasureController);

void EndlessTreasureViewPresenter::Setup(const std::vector<EndlessTreasure>& steps, bool switching) {
    _bubble->HideRewardInfo();
    _root->DestroyChildren();
    for (int place = 0; place < std::ssize(steps); place++) {
        EndlessTreasureItem& item = engine::Clone(*_stepTemplate, _root.Get());
        item.Setup(steps[size_t(place)], place, *_services, *_bubble);
        item.Claimed.Add(this, &EndlessTreasureViewPresenter::OnStepClaimed);
        // Cards are first laid out in their old places and then sent up by one, so the taken step
        // goes from place 0 to -1 and the next arrives at 0.
        if (switching) item.MoveUp();
    }
}

void EndlessTreasureController::Init(IContext& context) {
    ModalsController::Init(context);
    _treasures = context.Resolve<EndlessTreasureManager>();
    // An earlier payment has arrived while its step is still on display.
    _treasures->MovedOn.Add(this, [this] {
        // Once a step is chosen the window is giving way, and ShowModal looks at the progress
        // itself afterwards.
        if (IsVisible() && _visit && !_visit->chosen) ShowSteps(true);
    });
}

void EndlessTreasureController::OnShow() {
    ModalsController::OnShow();
    View().Claimed.Add(this, &EndlessTreasureController::OnClaimed);
    ShowSteps(_visit && _visit->switching);
}

void EndlessTreasureController::ShowSteps(bool switching) {
    // A chain whose last step has just been taken has nothing left to show, so the window closes.
    if (!_visit || !_treasures->CanBeShown(_visit->chainUid)) return Hide();
    // Both calls need the same flag: GetWindow puts the taken step in front, and Setup sends that
    // card away.
    View().Setup(_treasures->GetWindow(_visit->chainUid, switching), switching);
}

// A free step without a chest needs no other window, so this one stays.
void EndlessTreasureController::OnClaimed(const EndlessTreasure& step) {
    if (!_visit) return;
    if (step.Reward && step.VisualType == VisualType::None) {
        const bool isTaken = bool(_treasures->TakeFree(step));
        AudioProxy::PlaySound("CollectReward");
        _services->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::EndlessTreasure);
        return ShowSteps(isTaken);
    }
    if (!step.Reward && !_services->Resolve<IapManager>()->GetPurchasableItemByConfigId(step.StoreItemUid))
        return base::LogError("Couldn't purchase product for endless treasure {}", step.Uid);
    // This must be filled in before Hide, because OnHide drops this side's hold on the visit and
    // ShowModal takes an empty choice as the end.
    _visit->chosen = step;
    _visit->chest = {.Icon = EndlessTreasureVisualConfig::InUse(*_services).ChestOf(step.VisualType).OpenSprite,
                     .IgnoreAnimation = true};
    Hide();
}

}  // namespace Zelk
