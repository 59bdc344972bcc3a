#include "base/Async.h"
#include "core/analytics/events/SessionEvents.h"
#include "core/context/Services.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// Tells analytics of a change of screens that is still stuck three seconds after an exception: once, and of the last.
class ErrorMonitor : public base::Service, public IContextInitializable {
public:
    ~ErrorMonitor() override {
        if (_listener) base::StopListening(*_listener);
    }

    void InitializeByContext(IContext& context) override {
        _screens = context.Resolve<IScreensManager>();
        _screens->OnScreenChangingStarted.Add(this, [this](ScreenType, ScreensController*) {
            _change++;
            _hasReportPending = false;
        });
        // Any thread may log.
        _listener = base::ListenToLog([self = weak_from_this()](const base::LogLine& line) {
            if (line.kind.empty()) return;
            base::Post([self, condition = std::string(line.text), kind = std::string(line.kind)] {
                if (const auto monitor = self.lock())
                    static_cast<ErrorMonitor&>(*monitor).SaveErrorLog(condition, kind);
            });
        });
    }

private:
    void SaveErrorLog(const std::string& condition, const std::string& kind) {
        if (!_screens || !_screens->IsTransitionInProgress()) return;
        _condition = condition;
        _kind = kind;
        if (!std::exchange(_hasReportPending, true)) ReportIfStuck(_change);
    }

    base::Async<> ReportIfStuck(int change) {
        co_await base::RealSeconds(3);
        if (change != _change || !_screens->IsTransitionInProgress()) co_return;
        Analytics::LogEvent(ErrorMessage(base::ToText(_screens->LeftScreen()), base::ToText(_screens->TargetScreen()),
                                         _condition, _kind));
        Analytics::PushEvents();
    }

    base::Ref<IScreensManager> _screens;
    std::optional<int> _listener;
    std::string _condition, _kind;  // the exception's class stands in for its stack, which is gone by now
    int _change = 0;
    bool _hasReportPending = false;
};
SERVICE(ErrorMonitor).After("IScreensManager");

}  // namespace Zelk
