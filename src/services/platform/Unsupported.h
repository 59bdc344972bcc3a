#pragma once

#include "base/Log.h"

#include <string>

// What the publisher's interface names, but only another kind of phone can do. Each of these warns, and answers no.
namespace Zelk::Unsupported {

inline bool Warn(const char* service) {
    base::LogWarning("[AndroidVantor{}] Not Implemented", service);
    return false;
}

// Of the core.
inline void setParentViewController() { Warn("Manager"); }
inline bool isFirstTime() { return Warn("Manager"); }
inline void addPauseResumeDelegate() { Warn("Manager"); }
inline void removePauseResumeDelegate() { Warn("Manager"); }
inline bool isPaused() { return Warn("Manager"); }
inline bool getDebugDictionary(std::string& /*json*/) { return Warn("Manager"); }
inline void setDebugDictionary(const std::string& /*json*/) { Warn("Manager"); }
inline void requestTrackingAuthorization() { Warn("Manager"); }
inline bool attSelectionRequired() { return Warn("Manager"); }

// Of the store.
inline bool startService() { return Warn("Purchase"); }
inline bool hasDeferredPayments() { return Warn("Purchase"); }
inline void processDeferredPayments() { Warn("Purchase"); }
inline bool deliverablePurchases(std::string& /*json*/) { return Warn("Purchase"); }

// Of the reporting.
inline void dismissVisiblePlacement() { Warn("GameReporting"); }
inline void getCustomData() { Warn("GameReporting"); }
inline void reportUserAcquisitionEvent(const std::string& /*name*/, const std::string& /*json*/) {
    Warn("GameReporting");
}

// Of the identity.
inline void setFacebookReadPermissions(const std::string&) { Warn("Rave"); }
inline void enableFBClassicLoginMode(bool) { Warn("Rave"); }
inline bool facebookClassicLoginModeEnabled() { return Warn("Rave"); }
inline void getAppAssociatedFacebookFriends() { Warn("Rave"); }
inline std::string getCurrentFacebookPermissions() {
    Warn("Rave");
    return "";
}

// Of other apps.
inline bool launchApp(const std::string& /*bundleId*/, const std::string& /*parameters*/ = {}) {
    return Warn("AppManager");
}
inline bool isAppInstalled(const std::string& /*bundleId*/) { return Warn("AppManager"); }
inline void launchStoreWithApp(const std::string& /*appId*/) { Warn("AppManager"); }
inline bool openReferralURL(const std::string&) { return Warn("AppManager"); }
inline void cancelCurrentReferral() { Warn("AppManager"); }

// Of push messages, which NotificationService gets by its own way.
inline void registerForPushNotifications() { Warn("PushNotificationManager"); }
inline void setIconBadgeNumber(int) { Warn("PushNotificationManager"); }

}  // namespace Zelk::Unsupported
