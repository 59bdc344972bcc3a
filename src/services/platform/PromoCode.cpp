/*
 * Answers a promo code after a short wait, by preset and connectivity; the code's text is not
 * looked at beyond the null check.
 */
#include "services/platform/PromoCode.h"

#include "services/platform/StandIns.h"

namespace Zelk {

base::Async<PromoCodeResult> ValidatePromoCode(base::Text promoCode) {
    // Null is refused at once, without the wait or a look at the presets.
    if (!promoCode) {
        base::LogError("The promo code was null, an error payload will be returned immediately");
        co_return PromoCodeResult{
            false, R"({"errorCode": "invalidPromo", "errorMessage": "The promo code to validate was null"})"};
    }
    co_await base::RealSeconds(0.25);
    // Offline and a preset such as Fail both end in "notSent".
    if (StandIns::SucceedsOnline(StandIn::PromoCode)) co_return PromoCodeResult{true, R"({"fakeKey": "fakeValue"})"};
    co_return PromoCodeResult{false, R"({"errorCode": "notSent", "errorMessage": "The promo code was not sent"})"};
}

}  // namespace Zelk
