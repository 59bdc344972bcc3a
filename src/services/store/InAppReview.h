#pragma once

#include "base/Async.h"
#include "base/Enum.h"
#include "core/context/IContext.h"

namespace Zelk {

ENUM(ReviewErrorCode, NoError, ErrorRequestingFlow, ErrorLaunchingFlow, PlayStoreNotFound);

// Stands in for the store's sheet on which a player rates the game. "answer Review Fail" lets the request fail, Decline
// the launch, and Never says that there is no store.
class InAppReview {
public:
    // Each request that succeeds is good for one launch.
    static base::Async<ReviewErrorCode> RequestReviewFlow();
    static base::Async<ReviewErrorCode> LaunchReviewFlow(IContext& context);
};

}  // namespace Zelk
