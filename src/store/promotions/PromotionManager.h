#pragma once

#include "store/promotions/CountryTiers.h"
#include "store/promotions/Promotion.h"

namespace Zelk {

class ModalsController;
class Player;
namespace PBGame {
struct PBPromotionData;
}

// Starts and ends the promotions, runs their actions, and keeps what the player has seen of them.
class PromotionManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    using Promotions = std::vector<std::shared_ptr<Promotion>>;

    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    base::Event<> PromotionsInitialized;  // all of them are new, by a new table or for another player
    base::Event<> PromotionsRefreshed;

    void SetupUnifiedPromotionConfig();
    // Asks the conditions of all, so it is for arriving at home and for the end of an action, not for every frame.
    void Refresh();
    const Promotions& ActivePromotions() const { return _active; }  // in the order of their starts
    std::shared_ptr<Promotion> FindActive(std::string_view uid) const;
    Promotions GetActivePromotionsWithIap() const;

    // --- Showing. Each ends when the promotion's last action has. ---
    bool ShouldAutoShow(ScreenType screen, PromotionAutoShowPriority priority) const;
    void AutoShow(ScreenType screen, PromotionAutoShowPriority priority);
    base::Async<> InvokeHudActions(std::shared_ptr<Promotion> promotion);
    base::Async<> InvokeBannerActions(std::shared_ptr<Promotion> promotion, std::string placementName);
    // Done when its window has closed and the way on from there is over; at once if there is no such promotion.
    base::Async<> ShowPromotionModal(std::string promotionUid, bool showInactive = false);
    std::string CurrentlyShownPromotion;  // the uid of the last one whose window was asked for

    // For IapPurchaseParams::IsOffered.
    std::function<bool()> WhileItRuns(std::string promotionUid) const;

    // --- What conditions ask, as "promotion:WasActive('starter_pack')" ---
    bool IsActive(const std::string& uid) const { return FindActive(uid) != nullptr; }
    bool WasActive(const std::string& uid) const;
    bool WasActiveInCurrentCycle(const std::string& uid) const;
    bool WasActiveWithNameStartingFrom(const std::string& prefix) const;
    double GetPromotionActivationTime(const std::string& uid) const;  // the largest double if it never was
    int PromotionShowedCountThisSession(const std::string& uid) const;
    bool IsPromotionNotShownThisSession(const std::string& uid) const;
    int PromotionShowedCountTotal(const std::string& uid) const;
    int TotalPromotionsShowedCountThisSession() const;
    int GetNumberOfSessionsSinceLastShown(const std::string& uid) const;  // -1: never
    int TimeSinceLastShown(const std::string& uid) const;                 // seconds
    bool IsCountryTier(const std::string& tier) const;
    // Both are false for a promotion that never began.
    bool HasPurchasedWithinPromotion(const std::string& itemUid, const std::string& uid) const;
    bool HasNotPurchasedWithinPromotion(const std::string& itemUid, const std::string& uid) const;
    bool HasIapPromotions() const { return !GetActivePromotionsWithIap().empty(); }
    bool IsSurveyAnswered(const std::string& surveyUid) const;
    bool IsPromotionInteracted(const std::string& key) const;

    // For the views, which save. False if the record had it already.
    bool MarkSurveyAnswered(const std::string& surveyUid);
    bool MarkAsInteracted(const std::string& key);

private:
    void InitPromotions();
    void EndPromotions();
    void PreloadComingPromotions();
    void StartPromotions(const Promotions& category);
    void ShowBadges();
    base::Async<> LoadViews(std::shared_ptr<Promotion> promotion);
    base::Async<> RefreshSoon();

    std::shared_ptr<Promotion> FirstToAutoShow(const std::function<bool(const Promotion&)>& belongsHere) const;
    std::shared_ptr<Promotion> FirstToAutoShow(ScreenType screen, PromotionAutoShowPriority priority) const;
    void ModalShownHandler(ModalsController& modal);
    void InvokeAutoShowActions(const std::shared_ptr<Promotion>& promotion);
    void StartPurchasePath(const std::vector<std::string>& steps) const;
    base::Async<> ExecuteActions(std::string uid, Promotion::Actions actions);

    Player& CurrentPlayer() const;
    PBGame::PBPromotionData& Data() const;
    std::optional<bool> WasBoughtWithin(const std::string& itemUid, const std::string& uid) const;

    base::Ref<IContext> _context;
    CountryTiers _countryTiers;
    base::OrderedMap<std::string, std::shared_ptr<Promotion>> _promotionsByUid;
    base::OrderedMap<std::string, Promotions> _promotionsByCategories;  // each in the order in which they may start
    Promotions _active;
    std::string _lastLevelCheckedForBundles;
    base::OrderedMap<std::string, int> _promotionsShowedThisSession;
    bool _isRefreshComing = false;
};

}  // namespace Zelk
