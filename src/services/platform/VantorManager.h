#pragma once

#include "services/platform/NotificationCenter.h"
#include "services/platform/PlatformRecord.h"
#include "services/platform/StandIns.h"

namespace Zelk {

// Whether the system lets the game track the player.
ENUM(AttStatus, Error = -3, UnsupportedPlatform = -2, UnsupportedVersion = -1, NotDetermined = 0, Restricted = 1,
     Denied = 2, Authorized = 3);

struct PlatformCore {
    DESCRIBED;
    int64_t userId = 0;
    std::string deviceId, attributionUserId;
    int64_t sessionCount = 0;
    bool hasAnsweredPolicies = false;
    std::vector<std::string> acceptedPolicies;
};

// The core of the publisher's platform: who this installation is, what its player has consented to, and the
// publisher's own pages.
class VantorManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool isInitialized() const { return _core->userId != 0; }
    int64_t userID() const { return _core->userId; }  // lasts; samples of players take it modulo 100
    void setUserID(int64_t userId);
    void setAttributionUserID(const std::string& userId);
    const std::string& vantorUDID() const { return _core->deviceId; }
    const std::string& vantorIDFV() const { return vantorUDID(); }
    int64_t sessionCount() const { return _core->sessionCount; }
    bool isInitialLaunch() const { return sessionCount() == 1; }
    // The platform's settings: "session_id", and the "values" of Platform.json. One of another kind counts as absent.
    std::string getString(std::string_view key, const std::string& withDefault = {}) const;
    bool getBoolean(std::string_view key, bool withDefault) const;
    int64_t getLong(std::string_view key, int64_t withDefault) const;
    double getDouble(std::string_view key, double withDefault) const;
    int64_t availableDiskSpace() const;  // bytes; 0 where the system does not tell

    // A listener that comes after the answer still hears that the policies are completed.
    void addPolicyListener(NotificationHandler willShowPolicies, NotificationHandler onPoliciesCompleted);
    void removePolicyListener(const NotificationHandler& willShowPolicies,
                              const NotificationHandler& onPoliciesCompleted);
    // Asks the player, unless that was done at an earlier start.
    base::Async<> ShowPolicies();
    bool didAcceptPolicyControl(std::string_view policyControl) const;
    AttStatus attStatus() const { return AttStatus::UnsupportedPlatform; }
    void setLimitEventAndDataUsage(bool limitData) { _isDataLimited = limitData; }
    bool IsEventAndDataUsageLimited() const { return _isDataLimited; }

    void showSupport() { _standIns->Ask(Sheet::PageOf("SUPPORT")); }
    void showPrivacy() { _standIns->Ask(Sheet::PageOf("PRIVACY")); }
    void showTerms() { _standIns->Ask(Sheet::PageOf("TERMS")); }
    void showWebBrowser(const std::string& startPage);
    // False if no sheet stands in for the page.
    bool ShowOwnPage(const std::string& url);

    bool checkForInternetConnection() const;
    bool checkForInternetConnectionAndAlert(bool displayAlert);
    void showNoConnectivityAlert() { _standIns->Ask({.kind = StandIn::Alert}); }

private:
    void OnPaused(bool paused);

    base::Ref<IContext> _context;
    base::Ref<NotificationCenter> _center;
    base::Ref<StandIns> _standIns;
    PlatformRecord<PlatformCore> _core;
    std::string _sessionId;
    bool _isDataLimited = true;
};

}  // namespace Zelk
