/*
 * Remembers the time of the server's last report and counts the days since the player's install
 * from it. The backend's event supplies each report, and the hook for coming back to the game asks
 * for a new one.
 */
#include "backend/connectivity/TimeManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Days.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/time/TimeText.h"
#include "player/IPlayerKeeper.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

SERVICE(TimeManager).After("IAccountManager");

static void ReadTimeAgain(IContext& context) {
    if (const auto time = context.Find<TimeManager>()) time->ReadServerTimeAgain();
}
GAME_HOOK(CameBack, First, ReadTimeAgain);

void TimeManager::InitializeByContext(IContext& context) {
    _backend = context.Resolve<BrainCloudManager>();
    _account = context.Resolve<IPlayerKeeper>();
    _backend->OnServerTime.Add(this, [this](base::Moment now) { _lastReport = now; });
}

base::Moment TimeManager::InstallDate() const {
    return FromUnixTimeSeconds(_account->LocalPlayer()->PlayerDO().InstallDate);
}

int TimeManager::DaysSinceInstall() const {
    // Counts changes of the UTC date, not spans of 24 hours: installed at 23:59 and reported at
    // 00:01 gives 1. An install date after the report gives 0.
    return std::max(0, int((base::UtcDay(_lastReport) - base::UtcDay(InstallDate())).count()));
}

void TimeManager::ReadServerTimeAgain() {
    if (_backend->IsAuthenticated()) _backend->SyncTimeManager().Then([](const auto& synced) { synced.Error(); });
}

}  // namespace Zelk
