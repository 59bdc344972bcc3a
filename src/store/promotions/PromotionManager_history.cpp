/*
 * Answers what conditions ask about promotions: when they began, how often they were shown, and
 * what the player has bought, answered or touched. The answers come from the player's saved data,
 * from counts kept for this session, and from the config table. Start times and showings are
 * recorded elsewhere in the manager, when a promotion starts and when its actions run. The two
 * Mark methods write here, but leave saving to their caller.
 */
#include "core/device/MultiDevice.h"
#include "logic/bindings/BoundMember.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "store/promotions/PromotionManager.h"

#include <cmath>

namespace Zelk {

// Binds each method under two names, such as "promotion:IsActive" and "un_promo:IsActive". The
// name is made from the method's own, so renaming a method breaks the condition texts that use it.
#define PROMOTION_QUERY(name)                                  \
    BOUND_MEMBER("promotion:" #name, &PromotionManager::name); \
    BOUND_MEMBER("un_promo:" #name, &PromotionManager::name)
PROMOTION_QUERY(IsActive);
PROMOTION_QUERY(WasActive);
PROMOTION_QUERY(WasActiveInCurrentCycle);
PROMOTION_QUERY(WasActiveWithNameStartingFrom);
PROMOTION_QUERY(GetPromotionActivationTime);
PROMOTION_QUERY(PromotionShowedCountThisSession);
PROMOTION_QUERY(IsPromotionNotShownThisSession);
PROMOTION_QUERY(PromotionShowedCountTotal);
PROMOTION_QUERY(TotalPromotionsShowedCountThisSession);
PROMOTION_QUERY(GetNumberOfSessionsSinceLastShown);
PROMOTION_QUERY(TimeSinceLastShown);
PROMOTION_QUERY(IsCountryTier);
PROMOTION_QUERY(HasPurchasedWithinPromotion);
PROMOTION_QUERY(HasNotPurchasedWithinPromotion);
PROMOTION_QUERY(HasIapPromotions);
PROMOTION_QUERY(IsSurveyAnswered);
PROMOTION_QUERY(IsPromotionInteracted);
// Unlike the others this is no question: a text that names it starts and ends promotions.
PROMOTION_QUERY(Refresh);
#undef PROMOTION_QUERY

// --- When it began ---

double PromotionManager::GetPromotionActivationTime(const std::string& uid) const {
    const double* time = Data().PromotionsActivationTime.Find(uid);
    // The largest double stands for "never", so a test whether the start lies before some moment
    // fails for a promotion that has not begun.
    return time ? *time : std::numeric_limits<double>::max();
}

bool PromotionManager::WasActive(const std::string& uid) const {
    const double time = GetPromotionActivationTime(uid);
    // A recorded time of zero counts as never begun, just like a missing one.
    return time > 0 && time < std::numeric_limits<double>::max();
}

bool PromotionManager::WasActiveInCurrentCycle(const std::string& uid) const {
    const auto* promotion = _promotionsByUid.Find(uid);
    // A uid that is no longer in the table gives false, even if the player's data still has its
    // start time.
    return promotion && (*promotion)->IsTimestampInCurrentCycle(GetPromotionActivationTime(uid));
}

bool PromotionManager::WasActiveWithNameStartingFrom(const std::string& prefix) const {
    // Goes through the player's data, not the table, so it also finds promotions that the table
    // has since dropped.
    for (const auto& [uid, time] : Data().PromotionsActivationTime) {
        if (uid.starts_with(prefix)) return true;
    }
    return false;
}

// --- How often it was shown ---

int PromotionManager::PromotionShowedCountThisSession(const std::string& uid) const {
    const int* count = _promotionsShowedThisSession.Find(uid);
    return count ? *count : 0;
}

bool PromotionManager::IsPromotionNotShownThisSession(const std::string& uid) const {
    return PromotionShowedCountThisSession(uid) < 1;
}

int PromotionManager::PromotionShowedCountTotal(const std::string& uid) const {
    const int* count = Data().PromotionsDisplayCount.Find(uid);
    return count ? *count : 0;
}

int PromotionManager::TotalPromotionsShowedCountThisSession() const {
    int total = 0;
    // Adds up showings, not promotions: one shown twice and another shown once give 3.
    for (const auto& [uid, count] : _promotionsShowedThisSession) total += count;
    return total;
}

int PromotionManager::GetNumberOfSessionsSinceLastShown(const std::string& uid) const {
    const int* session = Data().PromotionsLastShownSessionNumber.Find(uid);
    // Last shown in session 9 and asked in session 12, this gives 3; within the same session it
    // gives 0.
    return session ? _context->Resolve<IPlayerManager>()->GetSessionNumber() - *session : -1;
}

int PromotionManager::TimeSinceLastShown(const std::string& uid) const {
    constexpr int longest = std::numeric_limits<int>::max();
    const double seconds = std::nearbyint(PromotionSchedule::Now() - CurrentPlayer().GetLastInteractionTimestamp(uid));
    // The range is tested while the value is still a double, because converting one that does not
    // fit into an int is undefined. A difference too large in either direction gives the largest
    // int.
    return std::abs(seconds) <= longest ? int(seconds) : longest;
}

// --- Who the player is, and what he has done ---

bool PromotionManager::IsCountryTier(const std::string& tier) const {
    const std::string country = _context->Resolve<MultiDevice>()->GetCountryCode();
    // Country and tier are both put in lower case, so "US" and "us" find the same tier.
    return InLowerCase(_countryTiers.TierOf(InLowerCase(country))) == InLowerCase(tier);
}

// Nothing if there is no such promotion, or if it never began.
std::optional<bool> PromotionManager::WasBoughtWithin(const std::string& itemUid, const std::string& uid) const {
    const auto row = _context->Resolve<IConfig>()->Get<UnifiedPromotionConfig>(uid);
    const double* start = Data().PromotionsActivationTime.Find(uid);
    if (!row || !start) return std::nullopt;
    // The span runs from the start, rounded down, to the start plus the duration, both ends
    // included. With a start of 1000.7 and a duration of 3600, purchases noted at 1000 and 4600
    // count, and one at 4601 does not.
    return std::ranges::any_of(CurrentPlayer().PlayerDO().IAPHistory, [&](const auto& purchase) {
        // A purchase is noted in whole seconds.
        return purchase.Uid.View() == itemUid && std::floor(*start) <= purchase.Timestamp &&
               purchase.Timestamp <= *start + double(row->Duration);
    });
}

bool PromotionManager::HasPurchasedWithinPromotion(const std::string& itemUid, const std::string& uid) const {
    return WasBoughtWithin(itemUid, uid) == true;
}

bool PromotionManager::HasNotPurchasedWithinPromotion(const std::string& itemUid, const std::string& uid) const {
    // An empty answer equals neither true nor false, so this is not the opposite of
    // HasPurchasedWithinPromotion: both are false when the row or the start is missing.
    return WasBoughtWithin(itemUid, uid) == false;
}

bool PromotionManager::IsSurveyAnswered(const std::string& surveyUid) const {
    return std::ranges::count(CurrentPlayer().PlayerDO().AnsweredSurveys, surveyUid) > 0;
}

bool PromotionManager::IsPromotionInteracted(const std::string& key) const {
    return std::ranges::count(Data().InteractedPromotions, key) > 0;
}

bool PromotionManager::MarkSurveyAnswered(const std::string& surveyUid) {
    if (IsSurveyAnswered(surveyUid)) return false;
    CurrentPlayer().PlayerDO().AnsweredSurveys.push_back(surveyUid);
    return true;
}

bool PromotionManager::MarkAsInteracted(const std::string& key) {
    // Looking first keeps each key in the list once, and the result tells the caller whether there
    // is anything to save.
    if (IsPromotionInteracted(key)) return false;
    Data().InteractedPromotions.push_back(key);
    return true;
}

}  // namespace Zelk
