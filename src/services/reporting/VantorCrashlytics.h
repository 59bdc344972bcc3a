#pragma once

#include "base/Json.h"
#include "services/platform/VantorManager.h"

namespace Zelk {

// A cloud service that may collect only while the player has accepted the required policies.
class ConsentedCollection : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // False where the cloud services cannot be used. Once it has succeeded, it answers at once.
    base::Async<bool> InitializeAsync();
    void Shutdown();
    bool IsInitialized() const { return _initialized; }
    bool ArePoliciesAccepted() const;
    bool IsCollecting() const { return _isCollecting; }

protected:
    explicit ConsentedCollection(std::string what) : _what(std::move(what)) {}
    virtual void OnInitialized() {}

    base::Ref<IContext> _context;
    base::Ref<NotificationCenter> _center;
    base::Ref<VantorManager> _manager;

private:
    void ApplyCollectionState(const std::string& = {});

    std::string _what;
    bool _initialized = false, _isCollecting = false;
};

class VantorAnalytics : public ConsentedCollection {
public:
    VantorAnalytics() : ConsentedCollection("Analytics") {}
};

// The publisher's crash service. Its three calls throw BadCall until InitializeAsync has succeeded.
class VantorCrashlytics : public ConsentedCollection {
public:
    VantorCrashlytics() : ConsentedCollection("Crashlytics") {}

    void Log(const std::string& message);  // the last ones go with each report
    void LogException(const std::string& kind, const std::string& message, const std::string& stack = {});
    void SetCustomKey(const std::string& key, const std::string& value);

    // {"user", "kind", "message", "stack", "keys", "log"} for each exception, while it may collect.
    base::Event<const base::Json&> Reported;

private:
    void OnInitialized() override;
    void NeedInitialized() const;
    void FollowUser(const std::string& = {});
    void FollowSession(const std::string& = {});

    std::string _userId;
    base::OrderedMap<std::string, std::string> _keys;
    std::deque<std::string> _log;
};

}  // namespace Zelk
