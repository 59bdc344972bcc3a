#pragma once

#include "config/tables/Store.h"
#include "engine/ui/Label.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class LocalizedText;
class ProductPicture;

// How a purchase has ended, with a button that closes the window. All but the button may be missing.
class IapPurchaseResultView : public engine::Component {
public:
    DESCRIBED;
    base::Ref<engine::Button> _button;
    base::Ref<ProductPicture> _picture;
    base::Ref<LocalizedText> _name;
};

class IapPurchaseViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::SceneObject> _dimmerHolder, _resultRoot;
    base::Ref<engine::Button> _invalidateSession;  // for testers
    base::Ref<engine::Label> _invalidateSessionText;
    std::string _successView, _failedView, _pendingView;
};

// Covers the screen while a purchase runs, and then tells how it has gone. IapPurchaseProcessor drives it.
class IapPurchaseModalController : public BaseModalsController<IapPurchaseViewPresenter> {
public:
    void SetupCustomViews(std::string successView, std::string failedView);  // empty: the usual one
    // The player has seen the dimmer, so the store's sheet may come.
    bool IsDimmerVisible() const;
    void ShowSuccess(const IAPStoreMarketItemConfig& product);
    void ShowFailed(bool goodsWillFollow);

    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override;
    void OnHide() override { _dimmerVisibleAt.reset(); }

private:
    IapPurchaseResultView& ShowResult(const std::string& customView, const std::string& usualView);
    void InvalidateSession();

    std::string _successViewPrefab, _failedViewPrefab;
    std::optional<double> _dimmerVisibleAt;
};

}  // namespace Zelk
