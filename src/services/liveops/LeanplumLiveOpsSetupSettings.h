#pragma once

#include "base/OrderedMap.h"
#include "services/liveops/IInterstitialPopups.h"
#include "services/liveops/ILiveOpsService.h"

#include <filesystem>

namespace Zelk {

class PlayerAttributesManager;

// A remote variable that is a dictionary, as texts with one level of sub-groups.
struct GroupData {
    using Texts = base::OrderedMap<std::string, std::string>;
    Texts values;
    base::OrderedMap<std::string, Texts> subGroups;
};

struct CustomVarGroup {
    std::string groupName;
    std::function<void(const GroupData&)> onChangesObserver;
};

// Items by their ids, with their counts.
using ContentList = std::vector<std::pair<std::string, int>>;

struct IAPPurchaseRequest {
    std::string iapKey;
    ContentList content;
    std::string analyticsReason, analyticsLocation;
};

// What the live-ops client needs of the game. The first group is required; a hook that is left out does nothing, and
// allows every message.
struct LeanplumLiveOpsSetupSettings {
    using OnDone = std::function<void(bool success)>;

    LeanplumSdkSettings sdk;
    std::filesystem::path writableFolder;
    std::function<std::string()> UserIdGetter;

    // Of the publisher's platform. Where there is a social id, it becomes an attribute.
    std::function<base::Text()> RaveId = [] { return base::Text(); };
    std::function<bool()> IsGdprAccepted = [] { return false; };
    std::string vantorId;

    std::vector<CustomVarGroup> CustomVarGroups;
    std::function<void(PlayerAttributesManager&)> OnModifyPlayerAttributes = [](auto&) {};
    std::function<void()> ClientReloadHandler = [] {};
    std::function<void()> OnGeneralSettingsChanged = [] {};

    base::Ref<IInterstitialPopups> popups;
    std::function<bool()> ClientCanDisplayInterstitials = [] { return true; };
    std::function<bool(const std::set<std::string>& tags)> ShouldDisplayInterstitial = [](auto&) { return true; };
    std::function<void(const IAPPurchaseRequest&, OnDone)> IAPPurchaseHandler = [](auto&, auto) {};
    std::function<void(const std::string& location, const ContentList&, OnDone)> GiftingHandler = [](auto&&...) {};
    std::function<void(const std::string& command, const std::string& parameters)> DeeplinkHandler = [](auto&...) {};
};

}  // namespace Zelk
