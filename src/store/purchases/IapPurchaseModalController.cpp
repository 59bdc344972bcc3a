/*
 * Runs the window that covers the screen during a purchase and then shows how it ended. OnShow
 * clears what an earlier use left behind and notes when the dimmer counts as visible;
 * IapPurchaseProcessor polls that through IsDimmerVisible before it lets the payment begin.
 * Afterwards ShowSuccess or ShowFailed picks a prefab, and ShowResult swaps the dimmer for it and
 * ties its button to Hide. Custom prefab names must be set before a result is shown, for they are
 * read only then.
 */
#include "store/purchases/IapPurchaseModalController.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/device/GameFacts.h"
#include "core/log/BDebug.h"
#include "engine/scene/Template.h"
#include "store/widgets/ProductPicture.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(IapPurchaseResultView, BASE(engine::Component), FIELD(_button), FIELD(_picture), FIELD(_name));
DESCRIBE(IapPurchaseViewPresenter, BASE(ModalsViewPresenter), FIELD(_dimmerHolder), FIELD(_resultRoot),
         FIELD(_invalidateSession), FIELD(_invalidateSessionText), FIELD(_successView), FIELD(_failedView),
         FIELD(_pendingView));
MODAL(IapPurchase, IapPurchaseModalController);

void IapPurchaseModalController::SetupCustomViews(std::string successView, std::string failedView) {
    _successViewPrefab = std::move(successView);
    _failedViewPrefab = std::move(failedView);
}

void IapPurchaseModalController::OnShow() {
    constexpr double dimmerTime = 0.4, timeForTesters = 0.5;
    ModalsController::OnShow();
    const bool isDebugBuild = _services->Resolve<GameFacts>()->flags.ZelkDebug;
    // Counted by the real clock from the moment of showing: 0.4 later in a normal build, 0.4 + 0.5
    // = 0.9 later in a debug build.
    _dimmerVisibleAt = base::Clock::RealTime() + dimmerTime + (isDebugBuild ? timeForTesters : 0);
    auto& view = View();
    view._resultRoot->DestroyChildren();
    view._dimmerHolder->SetActive(true);
    view._invalidateSession->Owner().SetActive(isDebugBuild);
    view._invalidateSession->interactable = true;
    view._invalidateSessionText->text = "Invalidate Session";
    view._invalidateSession->Clicked.Add(this, &IapPurchaseModalController::InvalidateSession);
}

bool IapPurchaseModalController::IsDimmerVisible() const {
    return _dimmerVisibleAt && base::Clock::RealTime() >= *_dimmerVisibleAt;
}

void IapPurchaseModalController::InvalidateSession() {
    View()._invalidateSessionText->text = "Invalidating...";
    View()._invalidateSession->interactable = false;
    _services->Resolve<BrainCloudManager>()->Tell(Backend::InvalidateSession);
}

void IapPurchaseModalController::ShowSuccess(const IAPStoreMarketItemConfig& product) {
    AudioProxy::PlaySound("ClaimPopupAppearing");
    const IapPurchaseResultView& result = ShowResult(_successViewPrefab, View()._successView);
    // The prefab is handed over only when there is no icon, so the icon wins if a row has both.
    if (result._picture) result._picture->Show(product.Icon, product.Icon.empty() ? product.IconPrefab : "");
    if (result._name) result._name->SetTextId(product.Name);
}

void IapPurchaseModalController::ShowFailed(bool goodsWillFollow) {
    // The empty name makes ShowResult pass over the custom views: a pending purchase has only the
    // usual one.
    goodsWillFollow ? ShowResult("", View()._pendingView) : ShowResult(_failedViewPrefab, View()._failedView);
}

// A custom view that is of no use must not leave the player without a button.
IapPurchaseResultView& IapPurchaseModalController::ShowResult(const std::string& customView,
                                                              const std::string& usualView) {
    using engine::Asset, engine::Template;
    const bool isCustom = engine::Assets::Has<Template>(customView) &&
                          Asset<Template>(customView)->Model().GetComponent<IapPurchaseResultView>();
    if (!isCustom && !customView.empty()) BDebug::LogError(LogCat::Iap, "{} is no IapPurchaseResultView", customView);
    View()._dimmerHolder->SetActive(false);
    auto& shown = Asset<Template>(isCustom ? customView : usualView)->Instantiate(View()._resultRoot.Get());
    // The usual prefab has not been tested above, so it must carry this component, and either
    // prefab must have its button set.
    auto& result = *shown.GetComponent<IapPurchaseResultView>();
    result._button->Clicked.Add(this, &ModalsController::Hide);
    return result;
}

}  // namespace Zelk
