/*
 * Shows a promotion's own view inside one modal that the promotions share. OpenPromotionModal
 * takes the show mode from the view's template and hands the promotion to the controller, whose
 * OnShow has the presenter instantiate the view. If the promotion has ended meanwhile or its view
 * can't be set up, the controller closes the window at the end of the frame. On hiding, the
 * controller lets go of the promotion and the presenter destroys the view.
 */
#include "store/promotions/views/GenericPromoModal.h"

#include "core/log/BDebug.h"
#include "store/promotions/PromotionManager.h"
#include "store/promotions/views/PromotionView.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

class GenericPromoViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    // False if there is nothing to show.
    bool Setup(const std::shared_ptr<Promotion>& promotion) {
        // The root is emptied first, so a view left from an earlier showing can't stand beside the
        // new one.
        _modalPrefabRoot->DestroyChildren();
        const auto prefab = promotion ? promotion->GetPrefab(PromotionPlace::Modal) : nullptr;
        _promotionView = prefab ? prefab->Instantiate(_modalPrefabRoot.Get()).GetComponent<PromotionView>() : nullptr;
        if (!_promotionView) {
            BDebug::LogError(LogCat::Promotions, "The modal view of the promotion is empty");
            return false;
        }
        CloseButton->interactable = _promotionView->CanBeClosed();
        // The view closes the modal through this callback. If its own Setup returns false, OnShow
        // treats that like a missing view and closes the window.
        return _promotionView->Setup(promotion, {this, &GenericPromoViewPresenter::Close});
    }
    void Leave() {
        // The exchange makes the tap event go out once for a showing, and a Close that comes later
        // finds no view and does nothing.
        if (const auto view = std::exchange(_promotionView, nullptr)) view->LogTapEvent();
    }

protected:
    void OnHide() override { _modalPrefabRoot->DestroyChildren(); }

private:
    void Close() {
        if (_promotionView) TriggerOnCloseClicked();
    }

    base::Ref<engine::SceneObject> _modalPrefabRoot;
    base::Ref<PromotionView> _promotionView;
};
DESCRIBE(GenericPromoViewPresenter, BASE(ModalsViewPresenter), FIELD(_modalPrefabRoot));

class GenericPromoController : public BaseModalsController<GenericPromoViewPresenter> {
public:
    // `isOver`: it has ended since its window was asked for.
    void SetPromotion(std::shared_ptr<Promotion> promotion, bool isOver) {
        _promotion = std::move(promotion);
        _isOver = isOver;
    }
    int DisplayPriority() const override { return -1000; }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // For a promotion that is over, the test stops at _isOver and its view is not even
        // created.
        if (_isOver || !View().Setup(_promotion)) _closing = CloseOnceOpen();
    }
    void OnHide() override {
        // The window may be hidden by other means before the end of the frame, and then the
        // pending close must not hit a later showing.
        _closing.Stop();
        _promotion = nullptr;
        if (IsReady()) View().Leave();
    }

private:
    // The manager of modals is still opening it.
    base::Async<> CloseOnceOpen() {
        co_await base::EndOfFrame();
        // Hiding leads to OnHide, which stops _closing. Letting go of it first keeps this
        // coroutine from being stopped by its own call.
        _closing = {};
        Hide();
    }

    std::shared_ptr<Promotion> _promotion;
    bool _isOver = false;
    base::Async<> _closing;
};
MODAL(GenericPromo, GenericPromoController);

base::Async<> OpenPromotionModal(IContext& context, std::shared_ptr<Promotion> promotion) {
    ModalOptions options{.mode = ShowMode::Delayed, .tag = ModalsTags::Promotion, .params = About(promotion->Uid())};
    // The template can be asked for its mode only if it is loaded; otherwise the window stays
    // Delayed.
    if (promotion->IsLoaded(PromotionPlace::Modal)) {
        const auto* view = promotion->GetPrefab(PromotionPlace::Modal)->Model().GetComponent<PromotionView>();
        if (view) options.mode = view->Mode();
    }
    const auto promotions = context.Resolve<PromotionManager>();
    // It counts as over only if it was active now and is not when the modal is set up. A promotion
    // that was already inactive when asked for is therefore still shown.
    const bool isRunning = promotions->IsActive(promotion->Uid());
    const auto setUp = [promotion, isRunning, promotions](auto& modal) {
        modal.SetPromotion(promotion, isRunning && promotions && !promotions->IsActive(promotion->Uid()));
    };
    auto window = context.Resolve<IModalsBuilder>()->Open<GenericPromoController>(setUp, options);
    co_await window;
}

}  // namespace Zelk
