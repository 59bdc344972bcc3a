#pragma once

#include "core/text/ILocalizationManager.h"
#include "engine/ui/Label.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Counts a number of seconds down, by the servers' clock: _timer->SetupTime(3600).
class UITimerComponent : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void SetupTime(int64_t remainingSeconds);
    // Writes a time without counting.
    void SetRawTime(int64_t seconds);
    // Keeps its text for a while. An end that passes meanwhile is not told.
    void DisableTimerRefreshForDuration(float seconds);

    // Begins to tick anew after a while.
    void LateTimerStart(float delay);

    base::Event<> Tick;          // every second
    base::Event<> TimerExpired;  // only while it is shown; then it keeps its last text

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnEnable() override;

private:
    static double Now();
    base::Async<> Count();
    void Refresh();

    base::Ref<engine::Label> _timeText;
    base::Ref<ILocalizationManager> _localization;
    double _end = 0, _refreshFrom = 0;
    bool _isRunning = false;
};

}  // namespace Zelk
