#pragma once

#include "base/Enum.h"

#include <string>
#include <vector>

namespace Zelk {

// The languages that a device may speak. The numbers are stored in the preferences.
ENUM(SystemLanguage, Chinese = 6, English = 10, French = 14, German = 15, Italian = 21, Japanese = 22, Korean = 23,
     Polish = 27, Portuguese = 28, Russian = 30, Spanish = 34, Ukrainian = 38, ChineseSimplified = 40,
     ChineseTraditional = 41, Unknown = 43);

ENUM(AppEnvironment, AppStore = 0, TestFlight = 1, Other = 99);

// The device and the installed app. On a desktop these come from the system's own settings.
struct PlatformFacts {
    std::string platform = "Android";  // as which the servers know this build
    bool isPhone = false;
    std::string deviceId;  // empty where the system tells none
    std::string deviceModel;
    std::string operatingSystem;  // "Android OS 13 / API-33"
    std::string appIdentifier;
    std::string appVersion;
    int buildCode = 0;
    std::string countryCode;
    SystemLanguage language = SystemLanguage::Unknown;
    AppEnvironment environment = AppEnvironment::AppStore;
    bool isPushNotificationEnabled = false;
    std::string launchedUrl;
    std::vector<std::string> installedPackages;  // those of other apps that the game asks for

    std::string FullAppVersion() const { return appVersion + "(" + std::to_string(buildCode) + ")"; }
    std::string PlatformVersion() const;  // "13"; all that the system says where it is another one
    bool IsPackageInstalled(std::string_view packageName) const;
};

class PlatformUtil {
public:
    static const PlatformFacts& Facts() { return Current(); }
    // For a phone's own layer, for the program's arguments, and for tests.
    static void SetFacts(PlatformFacts facts) { Current() = std::move(facts); }

private:
    static PlatformFacts& Current();
};

}  // namespace Zelk
