/*
 * Settles once, at initialization, whether the cloud counts as usable; polling and awaiting
 * callers share that one result.
 */
#include "services/platform/FirebaseInitializer.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "services/platform/StandIns.h"

namespace Zelk {

SERVICE(FirebaseInitializer);

base::Async<bool> FirebaseInitializer::Check() {
    // At least one frame passes, even when the outcome is already known.
    co_await base::NextFrame();
    while (StandIns::OutcomeOf(StandIn::Cloud) == Outcome::Never) co_await base::RealSeconds(1);
    // Ask and Accept both count as success here.
    if (StandIns::Succeeds(StandIn::Cloud)) co_return true;
    BDebug::LogError(LogCat::Analytics, "[Firebase] Could not resolve all Firebase dependencies: Unavailable");
    co_return false;
}

}  // namespace Zelk
