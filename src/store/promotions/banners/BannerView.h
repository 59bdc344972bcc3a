#pragma once

#include "engine/ui/Button.h"
#include "store/promotions/Promotion.h"

namespace Zelk {

class LocalizedText;
class TimerPromotionView;
struct IapPurchaseParams;

ENUM(BannerPlacement, None, OutOfMoves, OutOfLives);

// One showing of a window that has banners.
struct BannerVisit {
    base::Ref<IContext> services;
    BannerPlacement placement = BannerPlacement::None;
    // The window gives way while that runs, and comes back however it ends.
    std::function<void(std::function<base::Async<>()> way)> detour;
    std::string levelUid = {};

    std::string AnalyticsName() const;  // "out_of_moves"
};

struct Banner {
    engine::Asset<engine::Template> Prefab;
    std::shared_ptr<Zelk::Promotion> Promotion = {};  // none for the wheel's and the team's
};

// A card of the carousel, usually on "promotions/Banner". As it is, it runs the banner actions of its promotion.
class BannerView : public engine::Component {
public:
    DESCRIBED;

    // These three are asked of the template.
    int SortOrder() const { return _sortOrder; }
    bool BelongsTo(BannerPlacement placement) const;
    virtual bool ShouldBeShown(IContext& /*context*/) const { return true; }

    void Setup(const Banner& banner, const BannerVisit& visit);

protected:
    virtual void OnSetup() {}
    void OnUpdate() override;  // it goes when its promotion ends
    virtual void ActionButtonHandler();
    void LogBannerClickedAnalytics(const std::string& item) const;
    void DoBannerPurchase(const std::string& storeItemUid, IapPurchaseParams params) const;

    Banner _banner;
    BannerVisit _visit;

private:
    PromotionDeadline _deadline;
    int _sortOrder = 0;
    std::vector<BannerPlacement> _specifiedPlacements;  // empty: all
    std::vector<base::Ref<engine::Button>> _actionButtons;
    base::Ref<TimerPromotionView> _timer;
    base::Ref<LocalizedText> _saleRibbon;
    std::string _saleRibbonText;
};

}  // namespace Zelk
