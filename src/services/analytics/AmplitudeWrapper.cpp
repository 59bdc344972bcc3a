/*
 * Writes product analytics as lines of a SinkFile. Initialize and SetUserId add theirs at once,
 * while events, purchases and user properties are kept until BecomeReady, which SetUserId starts,
 * has waited a frame. It then sets _isInitialized and hands over what was kept; from there on
 * nothing is queued here. Events pass through Send, which leaves the conversion to JSON to the
 * file's writer.
 */
#include "services/analytics/AmplitudeWrapper.h"

#include "core/log/ShortId.h"

namespace Zelk {

AmplitudeWrapper::AmplitudeWrapper(const std::filesystem::path& writableFolder, std::string apiKey,
                                   PerformanceMetricsManager& performance)
    : _service(writableFolder, "product"), _apiKey(std::move(apiKey)), _performance(&performance) {}

void AmplitudeWrapper::Initialize() {
    AnalyticsParameters options;
    for (const char* option : {"disableCity", "disableIPAddress", "disableIDFV", "disableIDFA", "disableCountry",
                               "disableCarrier", "disableADID"}) {
        options.Set(option, false);
    }
    _service.Append("init", {{"apiKey", ShortId(_apiKey)}, {"trackSessionEvents", true}, {"trackingOptions", options}});
}

void AmplitudeWrapper::SetUserId(const std::string& userId) {
    _service.Append("setUserId", {{"userId", ShortId(userId)}, {"useAdvertisingIdForDeviceId", true}});
    BecomeReady();
}

base::Async<> AmplitudeWrapper::BecomeReady() {
    co_await base::NextFrame();
    // A second SetUserId, even within the same frame, ends here, so the queues are replayed once.
    // The flag is set before the replay because LogIapCurrency would otherwise put each purchase
    // back in its queue.
    if (std::exchange(_isInitialized, true)) co_return;
    _cachedEvents.Replay([this](const MeasuredEvent& measured) { Send(measured); });
    // One line carries the latest value of each property set while waiting.
    if (!_userProperties.IsEmpty()) _service.Append("setUserProperties", _userProperties);
    _cachedPurchases.Replay([this](const IAPPurchaseEvent& purchase) { LogIapCurrency(purchase); });
}

void AmplitudeWrapper::LogEvent(const BaseEvent& event) {
    // Measured now and not at the replay, so that the usage figures belong to the moment of the
    // event.
    if (!_isInitialized) return _cachedEvents.Add(_performance->Measure(event));
    Send(_performance->Measure(event));
}

void AmplitudeWrapper::Send(MeasuredEvent measured) {
    _service.Append("logEvent", [measured = std::move(measured)] {
        const AnalyticsParameters flat = Analytics::ConvertEventParams(measured.Parameters());
        return AnalyticsParameters{{"name", measured.event.EventName}, {"properties", flat}}.ToJson();
    });
}

void AmplitudeWrapper::LogIapCurrency(const IAPPurchaseEvent& purchase) {
    if (!_isInitialized) return _cachedPurchases.Add(purchase);
    const auto receipt = purchase.UnpackReceipt();
    const AnalyticsParameters properties{{"purchase_source", purchase.PurchaseSource},
                                         {"purchase_path", purchase.PurchasePathString},
                                         {"product_id", purchase.ProductId}};
    _service.Append("logRevenue", {{"productId", purchase.StoreProductId},
                                   {"quantity", purchase.Amount},
                                   {"price", purchase.Price},
                                   {"receipt", ShortId(receipt.PurchaseDataJson.View())},
                                   {"receiptSignature", ShortId(receipt.Signature.View())},
                                   {"properties", properties}});
}

// All properties are set anew at every occasion, and the service hears of those that have changed.
void AmplitudeWrapper::SetUserProperty(const std::string& name, const AnalyticsValue& value) {
    // Change comes first, so that the value is stored even before the user is known; BecomeReady
    // then sends it.
    if (_userProperties.Change(name, value) && _isInitialized) _service.Append("setUserProperties", {{name, value}});
}

}  // namespace Zelk
