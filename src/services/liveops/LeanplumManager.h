#pragma once

#include "core/analytics/events/PurchaseEvents.h"
#include "core/context/IContext.h"
#include "services/analytics/SinkQueue.h"
#include "services/liveops/LeanplumLiveOpsSetupSettings.h"

namespace Zelk {

class LeanplumLiveOpsManager;

// The game's one access to live operations. It starts the client, is its analytics sink, hands the variable
// "Config_Overrides" to the tables, and holds the gate that keeps messages back until the game has room for them.
class LeanplumManager : public base::Service,
                        public IAnalyticsService,
                        public IContextInitializable,
                        public IContextReleasable {
public:
    explicit LeanplumManager(std::shared_ptr<ILiveOpsService> service);
    ~LeanplumManager() override;
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override;

    // Nobody waits for it. Until it has succeeded, what the sink hears is kept.
    base::Async<> InitializeAsync();
    bool IsInitialized() const { return _isInitialized; }

    // The variable's present value, good until the variables change. Null, with an error line, for a default that no
    // variable can have or that is of another kind than the first one under this name.
    const base::Json* GetOrDefineVariable(const std::string& name, const base::Json& defaultValue);
    // The same for a variable whose value is the name of a bundle.
    const base::Json* GetOrDefineAssetBundle(const std::string& name, const std::string& defaultBundleName);
    base::Event<> OnVariablesChanged;

    // The last content of the game's own groups of variables, of which it declares none so far.
    const GroupData* TryGetCustomVarGroup(std::string_view name) const { return _groupsCache.Find(name); }
    void UpdateGroup(const std::string& groupName, GroupData data);
    base::Event<const std::string&, const GroupData&> OnGroupChanged;

    bool HasInAppMessages() const;
    // Opens the gate until all messages that were held back are on the screen.
    base::Async<> ShowInAppMessages();

    AnalyticsSink Sink() const override { return AnalyticsSink::LiveOps; }
    void SetUserId(const std::string& userId) override;
    void LogEvent(const BaseEvent& event) override;
    void LogIapCurrency(const IAPPurchaseEvent& purchase) override;
    void SetScreen(const std::string& screenName, float loadingTime) override;
    void SetUserProperty(const std::string& name, const AnalyticsValue& value) override;

private:
    LeanplumLiveOpsSetupSettings MakeSetup();
    void FillQueuedEvents();
    const base::Json* Define(const std::string& name, const std::string& kind, const base::Json& defaultValue);
    base::Async<> UpdateContent();
    void ApplyConfigOverrides();

    std::shared_ptr<ILiveOpsService> _service;
    std::unique_ptr<LeanplumLiveOpsManager> _liveOpsManager;
    base::Ref<IContext> _context;
    base::OrderedMap<std::string, std::string> _variableKinds;
    base::OrderedMap<std::string, GroupData> _groupsCache;
    SinkQueue<BaseEvent> _cachedEvents;
    SinkQueue<IAPPurchaseEvent> _cachedPurchases;
    AnalyticsParameters _cachedUserProperties;
    bool _isInitialized = false, _isUpdatingContent = false, _canDisplayInterstitials = false, _hasFocus = true;
};

}  // namespace Zelk
