/*
 * Turns each finished request into a span and puts it in a bounded queue. Once the switch for
 * detailed analytics is on, the queue is emptied after every request; until it is set, the newest
 * 200 spans wait there.
 */
#include "core/analytics/metrics/NetworkMetricsManager.h"

#include "core/analytics/Analytics.h"

#include <cmath>

namespace Zelk {

NetworkMetricsManager::NetworkMetricsManager(MetricsManagerHelper& metrics) : _metrics(&metrics) {
    metrics.OnDetailedAnalyticsInitialization.Add(this, &NetworkMetricsManager::UpdateCachedMetrics);
}

void NetworkMetricsManager::ReportHttpRequest(const Request& request) {
    // Only a clear no stops here; while the switch is undecided, the request is queued.
    if (_metrics->DetailedAnalytics() == false) return;
    const AnalyticsParameters details{{"method", request.method},
                                      {"status", request.statusCode},
                                      {"request_size", request.requestSize},
                                      {"response_size", request.responseSize}};
    _cachedNetworkSpans.Enqueue({request.url, request.start, Now(), details});
    if (_metrics->DetailedAnalytics().has_value()) UpdateCachedMetrics();
}

void NetworkMetricsManager::ReportAssetBundleDownloadRequest(std::string url, base::Moment start, int statusCode,
                                                             size_t size) {
    // Counted before the switch is looked at, so the total also grows for players without detailed
    // analytics.
    _assetsDownloadTotalSize += size;
    Analytics::SetUserProperty("assets_download_total_size_in_session", AssetsDownloadTotalSizeInSession());
    ReportHttpRequest({std::move(url), "GET", start, statusCode, 0, size});
}

double NetworkMetricsManager::AssetsDownloadTotalSizeInSession() const {
    // 1260 bytes become 12.6, rounded 13, and so 1.3 kilobytes of 1000 bytes.
    return std::round(double(_assetsDownloadTotalSize) / 100) / 10;
}

void NetworkMetricsManager::UpdateCachedMetrics() {
    if (_metrics->DetailedAnalytics() == true) {
        for (const Span& span : _cachedNetworkSpans) _metrics->SpanEnded.Guarded(span);
    }
    // Cleared in either case: after a no, the waiting spans are dropped unsent.
    _cachedNetworkSpans.Clear();
}

}  // namespace Zelk
