#pragma once

#include "base/Clock.h"
#include "core/context/IContext.h"

namespace Zelk {

class BrainCloudManager;
class IPlayerKeeper;

// What the game knows of the server's time beyond Clock::ServerNow, which runs on from the last report whatever the
// device's clock does.
class TimeManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    base::Moment LastServerTime() const { return _lastReport; }  // the start of the game until there is a report
    base::Moment InstallDate() const;
    // In days of UTC, up to the last report: they do not advance without the server.
    int DaysSinceInstall() const;

    // The days above go on.
    void ReadServerTimeAgain();

private:
    base::Ref<BrainCloudManager> _backend;
    base::Ref<IPlayerKeeper> _account;
    base::Moment _lastReport = base::Clock::ServerNow();
};

}  // namespace Zelk
