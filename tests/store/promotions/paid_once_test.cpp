/*
 * Feeds a survey, a form and an announcement to the shared PaidOnce suite. Each flow opens its
 * promotion by a link, answers it and collects the reward, and counts as collected once
 * PromotionManager reports that uid as interacted with.
 */
#include "store/promotions/PromotionManager.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

static RewardFlow PromotionFlow(std::string name, const std::string& uid, const std::string& answer) {
    // The lambda keeps its own copy of uid, since the flow outlives the temporary string behind
    // the reference.
    return {.name = std::move(name),
            .setUp = "from 10",
            .steps = "link vantormossgate://promo?action=show_promotion&show_inactive=true&promotion_uid=" + uid +
                     "; until Picture/Thing; wait 1; " + answer + "; until Reward/Collect; wait 1; push Reward/Collect",
            .isCollected = [uid](IContext& context) {
                return context.Resolve<PromotionManager>()->IsPromotionInteracted(uid);
            }};
}

INSTANTIATE_TEST_SUITE_P(
    Promotions, PaidOnce,
    testing::Values(PromotionFlow("Survey", "survey_levels", "push Answers/right; push LevelsSurvey/Go"),
                    PromotionFlow("Form", "tshirt_draw",
                                  "tap Field; type pip@example.com; wait 0.5; push TshirtDraw/Go; push Done"),
                    PromotionFlow("Announcement", "newyork_news", "push NewYork/Close")),
    PaidOnce::NameOf);

}  // namespace Zelk
