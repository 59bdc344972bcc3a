#pragma once

#include "base/Async.h"
#include "base/OrderedMap.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/context/IContext.h"
#include "services/analytics/SinkFile.h"
#include "services/analytics/SinkQueue.h"

namespace Zelk {

class VantorCrashlytics;

// Reports to the publisher's crash service, which keeps the breadcrumbs. All waits until that has started.
class FirebaseCrashlyticsWrapper : public base::Object, public IExceptionNotifier {
public:
    explicit FirebaseCrashlyticsWrapper(IContext& game);

    void Initialize() override { Start(); }
    void Log(const std::string& message) override;
    void Notify(const CustomException& exception) override;
    void InitializeUser(const ErrorReportingUserMainProperties& properties) override;
    void SetCustomProperty(const std::string& key, const std::string& value) override;
    void Restart() override { _initialized = false; }

private:
    base::Async<> Start();

    base::Ref<VantorCrashlytics> _service;
    SinkFile _file;  // of the reports that the service has made
    bool _initialized = false;
    SinkQueue<std::string> _queuedLogs;
    SinkQueue<CustomException> _queuedExceptions;
    base::OrderedMap<std::string, std::string> _queuedCustomKeys;
};

}  // namespace Zelk
