#pragma once

#include "base/OrderedMap.h"
#include "services/analytics/SinkFile.h"
#include "services/liveops/ILiveOpsService.h"

namespace Zelk {

// Stands in for the live-operations service. Its operators' dashboard is a JSON file: liveops/dashboard.json in the
// writable folder if there is one, else the shipped one; it is read anew for each request. What it is told goes to
// analytics/liveops.jsonl. It keeps each user's last content beside the dashboard, for starts without a network.
class LocalLiveOpsService : public base::Object, public ILiveOpsService {
public:
    LocalLiveOpsService(std::filesystem::path shippedDashboard, const std::filesystem::path& writableFolder);

    void Configure(const LeanplumSdkSettings& settings, const std::string& deviceId) override;
    base::Async<bool> Start(std::string userId, AnalyticsParameters attributes) override;
    bool HasStarted() const override { return _hasStarted; }
    std::string UserId() const override { return _userId; }
    void SetUserAttributes(const std::string& userId, const AnalyticsParameters& attributes) override;
    base::Async<> Unblock(AnalyticsParameters body) override;

    void Define(const std::string& variable, const base::Json& defaultValue) override;
    const base::Json* ValueOf(const std::string& variable) const override;
    const base::Json& Variants() const override;
    base::Async<> ForceContentUpdate() override;

    void Track(const BaseEvent& event, std::optional<double> value) override;
    void TrackPurchase(const BaseEvent& event, double value, const std::string& currency) override;

    void DefineAction(const std::string& name, ActionDefinition definition) override;
    void SetActionsPaused(bool paused) override { _isPaused = paused; }
    void TriggerDelayedMessages() override;

private:
    using Document = std::shared_ptr<const base::Json>;

    void BecomeUser(const std::string& userId);
    std::filesystem::path KeptFile() const;
    void TakeContent(Document content);
    void RecordAttributes(const AnalyticsParameters& attributes);

    // LocalLiveOpsService_messages.cpp
    void TriggerMessages(const std::string& eventName, std::optional<double> value);
    void OfferMessages();
    void Offer(const Document& message);
    ActionContext ContextOf(const std::string& messageId, const base::Json& action);
    void RunChained(const std::string& messageId, const base::Json& action);
    void DismissMessages();

    std::filesystem::path _shippedDashboard, _folder;
    std::string _userId;
    bool _hasStarted = false, _isPaused = false;
    Document _content;  // null until the user has had any
    base::OrderedMap<std::string, Document> _defaults;
    AnalyticsParameters _attributes;
    base::OrderedMap<std::string, ActionDefinition> _actions;
    std::vector<Document> _triggered, _delayed;
    SinkFile _record;
    BackgroundWriter _writer;
};

}  // namespace Zelk
