/*
 * Plays the two steps of a store review, the request and then the launch, with outcomes that are
 * set through StandIns.
 */
#include "services/store/InAppReview.h"

#include "services/platform/StandIns.h"

namespace Zelk {

base::Async<ReviewErrorCode> InAppReview::RequestReviewFlow() {
    co_await base::NextFrame();
    const Outcome outcome = StandIns::OutcomeOf(StandIn::Review);
    if (outcome == Outcome::Never) co_return ReviewErrorCode::PlayStoreNotFound;
    // Decline passes as NoError here and takes effect only at the launch.
    co_return outcome == Outcome::Fail ? ReviewErrorCode::ErrorRequestingFlow : ReviewErrorCode::NoError;
}

base::Async<ReviewErrorCode> InAppReview::LaunchReviewFlow(IContext& context) {
    if (!StandIns::Succeeds(StandIn::Review)) co_return ReviewErrorCode::ErrorLaunchingFlow;
    auto sheet = context.Resolve<StandIns>()->Ask(Sheet::PageOf("REVIEW"));
    // The answer is dropped: a closed sheet gives NoError, whatever the player chose.
    co_await sheet;
    co_return ReviewErrorCode::NoError;
}

}  // namespace Zelk
