#pragma once

#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/metrics/MetricsManagerHelper.h"
#include "services/analytics/SinkFile.h"

namespace Zelk {

// Reports to the second crash service, which takes no breadcrumbs but monitors performance. What comes before its
// start is dropped.
class BugsnagWrapper : public base::Object, public IExceptionNotifier {
public:
    BugsnagWrapper(const std::filesystem::path& writableFolder, std::string apiKey, MetricsManagerHelper& metrics);

    void Initialize() override;
    void Log(const std::string&) override {}
    void Notify(const CustomException& exception) override;
    void InitializeUser(const ErrorReportingUserMainProperties& properties) override;
    void SetCustomProperty(const std::string& key, const std::string& value) override;
    void Restart() override { _initialized = false; }

private:
    void OnSpanEnded(const Span& span);

    SinkFile _errors, _spans;
    std::string _apiKey;
    bool _initialized = false;
    AnalyticsParameters _user, _customProperties;
};

}  // namespace Zelk
