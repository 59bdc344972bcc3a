#pragma once

#include "base/Describe.h"
#include "base/OrderedMap.h"

#include <string>
#include <vector>

namespace Zelk {

// What a script signs in with, as if a player had typed it: "answer SignIn Accept 1" takes the second.
struct TestAccount {
    DESCRIBED;
    std::string name, password;
};

// Addresses and keys of the device's services: content/settings/Platform.json.
struct PlatformSettings {
    DESCRIBED;
    std::string applicationId;
    std::vector<TestAccount> testAccounts;
    base::OrderedMap<std::string, std::string> pages;  // of the game's web pages, the sheets that stand in for them
    std::string DomainUriPrefix;                       // of short links
    std::string linkBaseUrl;                           // of long ones
    std::string DefaultImageUrl;                       // in a link's preview
    std::string adsAppKey, rewardedVideoUnit;
    base::OrderedMap<std::string, std::string> values;  // that VantorManager tells by their keys

    static PlatformSettings Read();
};

}  // namespace Zelk
