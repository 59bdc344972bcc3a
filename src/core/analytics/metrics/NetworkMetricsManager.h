#pragma once

#include "core/analytics/metrics/MetricsManagerHelper.h"
#include "core/collections/FixedSizeQueue.h"

namespace Zelk {

// Turns requests into spans, for the players with detailed analytics, and adds up the bundles of this session.
class NetworkMetricsManager : public base::Service {
public:
    struct Request {
        std::string url, method;
        base::Moment start;  // from Now()
        int statusCode = 0;
        size_t requestSize = 0, responseSize = 0;
    };

    explicit NetworkMetricsManager(MetricsManagerHelper& metrics);

    base::Moment Now() const { return _metrics->NowBasedOnPause(); }
    // When the answer has come, or it is clear that none will.
    void ReportHttpRequest(const Request& request);
    // For each bundle that is loaded, from wherever.
    void ReportAssetBundleDownloadRequest(std::string url, base::Moment start, int statusCode, size_t size);

    double AssetsDownloadTotalSizeInSession() const;  // in kilobytes, to one decimal

private:
    void UpdateCachedMetrics();

    base::Ref<MetricsManagerHelper> _metrics;
    FixedSizeQueue<Span> _cachedNetworkSpans{200};
    uint64_t _assetsDownloadTotalSize = 0;
};

}  // namespace Zelk
