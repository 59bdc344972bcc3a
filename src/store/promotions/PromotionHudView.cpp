/*
 * Keeps the icons of running promotions in step with the promotion manager. Each time the manager
 * has refreshed, a service drops the icons of ended promotions, makes those that are lacking, then
 * brings visibility and content up to date. A view must have gone through Setup before Refresh,
 * which uses its promotion without asking whether it is there. A tap runs the promotion's HUD
 * actions, and their end refreshes the manager, which leads back to the icons.
 */
#include "store/promotions/PromotionHudView.h"

#include "core/context/Services.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/EventHudManager.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/IHudEvents.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "store/promotions/PromotionManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(PromotionHudView, BASE(HudIcon), FIELD(OverrideElementType), FIELD(_hasTimer), FIELD(_caption), FIELD(_badge),
         FIELD(_staticNotifier));

void PromotionHudView::Setup(std::shared_ptr<Promotion> promotion) {
    _promotion = std::move(promotion);
    if (!_badge.empty()) SetBadge(_context->Resolve<GameNotificationManager>()->Node(_badge));
    if (!_caption.empty()) SetCaption(_caption);
    if (!OverrideElementType.empty())
        Owner().GetOrAddComponent<TutorialElementsHighlighter>().SetElementType(OverrideElementType);
}

bool PromotionHudView::HasPrizeToClaim() {
    return !OverrideElementType.empty() && TutorialElementsHighlighter::IsHighlighted(OverrideElementType);
}

void PromotionHudView::Refresh() {
    if (_hasTimer && _promotion->IsExpirable()) {
        // The end is read once per Refresh and the clock at each call. The extra second keeps the
        // count above zero at the end itself: with an end of 1000, it gives 11 at 990, 1 at 1000
        // and 0 at 1001.
        SetCountdown([end = _promotion->GetExpirationTime()] { return end - PromotionSchedule::Now() + 1; });
    }
    const int showings = _context->Resolve<PromotionManager>()->PromotionShowedCountTotal(_promotion->Uid());
    if (_staticNotifier) _staticNotifier->SetActive(showings == 0);
}

bool PromotionHudView::ShouldBeShown() {
    if (!_promotion) return false;
    const auto events = _context->Find<IHudEvents>();
    const auto event = events ? events->GetCurrentSideMapEvent() : std::nullopt;
    if (event && event->gameplayType == GameEventGameplayType::NewPopupCity) return false;
    const ScreenType screen = _context->Resolve<IScreensManager>()->TargetScreen();
    return std::ranges::count(_promotion->ActiveScreens, screen) > 0;
}

void PromotionHudView::ButtonAction() {
    // The actions are not awaited, and they may lead to a refresh that destroys this view, so its
    // own reference is tested before it is touched again.
    const base::Ref self(this);
    _context->Resolve<PromotionManager>()->InvokeHudActions(_promotion);
    if (self) Refresh();
}

// Keeps one icon for each running promotion that has one.
class PromotionHudManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _hud = context.Resolve<GenericHudManager>();
        _promotions = context.Resolve<PromotionManager>();
        // A refresh of the HUD's elements refreshes the promotions first, and their event then
        // updates the icons.
        _hud->Elements().Refreshing.Add(_promotions.Get(), &PromotionManager::Refresh);
        _promotions->PromotionsRefreshed.Add(this, &PromotionHudManager::RefreshIcons);
    }

private:
    struct Icon {
        std::shared_ptr<Promotion> promotion;
        base::Ref<PromotionHudView> view;
    };

    void RefreshIcons() {
        if (!_hud) return;
        std::erase_if(_icons, [this](const Icon& icon) {
            // Objects are compared, not uids: a new table makes a new promotion under the same
            // uid, and the icon of the old one must go.
            const bool hasEnded = _promotions->FindActive(icon.promotion->Uid()) != icon.promotion;
            if (hasEnded && icon.view) {
                icon.view->ForceHide(true);  // its slot is free for the next one at once
                icon.view->Owner().Destroy();
            }
            return hasEnded;
        });

        for (const auto& promotion : _promotions->ActivePromotions()) {
            if (!promotion->ShouldShowHudIcon()) continue;
            // An entry counts even when its view is empty, so a prefab without a PromotionHudView
            // is not made again at each refresh.
            if (std::ranges::count(_icons, promotion, &Icon::promotion) == 0) AddIcon(promotion);
        }
        for (const Icon& icon : _icons) {
            if (!icon.view) continue;
            icon.view->RefreshVisibility();
            // Hidden icons are passed over here, since OnShow refreshes them when they appear.
            if (icon.view->IsShown()) icon.view->Refresh();
        }
    }

    void AddIcon(const std::shared_ptr<Promotion>& promotion) {
        constexpr std::string_view folder = "hud/";
        const std::string& path = promotion->Row().HudPrefab;
        // "hud/promotions/Icon" becomes "promotions/Icon"; a path without that folder is passed on
        // whole.
        auto* element = _hud->Elements().Make(path.starts_with(folder) ? path.substr(folder.size()) : path);
        auto* view = dynamic_cast<PromotionHudView*>(element);
        _icons.push_back({promotion, view});
        if (view) view->Setup(promotion);
    }

    base::Ref<GenericHudManager> _hud;
    base::Ref<PromotionManager> _promotions;
    std::vector<Icon> _icons;
};
SERVICE(PromotionHudManager).After("BannerManager");

}  // namespace Zelk
