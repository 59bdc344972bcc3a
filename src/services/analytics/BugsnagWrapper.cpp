/*
 * Writes errors to one SinkFile and performance spans to another. _initialized gates both: until
 * Initialize, and again after Restart, errors, spans, user data and custom properties are dropped
 * and not queued. The user and the custom properties are only stored when set, and go out with
 * each later Notify.
 */
#include "services/analytics/BugsnagWrapper.h"

#include "core/log/ShortId.h"

namespace Zelk {

namespace {

AnalyticsParameters RecordOfSpan(const Span& span) {
    AnalyticsParameters record{{"name", span.name},
                               {"start", span.start.time_since_epoch().count()},
                               {"milliseconds", (span.end - span.start).count()}};
    // A detail called "name", "start" or "milliseconds" does not replace the span's own value.
    record.AddMissing(span.details);
    AnalyticsValue::List children;
    // Nested spans become nested records by recursion; a span without children gets no "children"
    // key.
    for (const Span& child : span.children) children.push_back(RecordOfSpan(child));
    if (!children.empty()) record.Set("children", std::move(children));
    return record;
}

}  // namespace

BugsnagWrapper::BugsnagWrapper(const std::filesystem::path& writableFolder, std::string apiKey,
                               MetricsManagerHelper& metrics)
    : _errors(writableFolder, "errors"), _spans(writableFolder, "spans"), _apiKey(std::move(apiKey)) {
    metrics.SpanEnded.Add(this, &BugsnagWrapper::OnSpanEnded);
}

void BugsnagWrapper::Initialize() {
    // A repeated call writes nothing, but after Restart the next one writes "start" again; _user
    // and _customProperties outlive the restart.
    if (!std::exchange(_initialized, true)) _errors.Append("start", {{"apiKey", ShortId(_apiKey)}});
}

void BugsnagWrapper::Notify(const CustomException& exception) {
    if (!_initialized) return;
    _errors.Append("notify", {{"message", exception.Message},
                              {"stack", exception.StackTrace},
                              {"user", _user},
                              {"customProperties", _customProperties}});
}

void BugsnagWrapper::InitializeUser(const ErrorReportingUserMainProperties& properties) {
    if (!_initialized) return;
    _user = {{"id", ShortId(properties.UserId)}, {"level", properties.Level}, {"profileId", properties.ProfileId}};
}

void BugsnagWrapper::SetCustomProperty(const std::string& key, const std::string& value) {
    if (_initialized) _customProperties.Set(key, value);
}

void BugsnagWrapper::OnSpanEnded(const Span& span) {
    // The span is copied, since the record is made on the writer's thread after this call has
    // returned.
    if (_initialized) _spans.Append("span", [span] { return RecordOfSpan(span).ToJson(); });
}

}  // namespace Zelk
