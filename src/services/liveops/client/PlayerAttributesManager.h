#pragma once

#include "services/liveops/LeanplumLiveOpsSetupSettings.h"

namespace Zelk {

// What the service knows of the player. The whole map is handed over, whenever something in it has changed.
class PlayerAttributesManager {
public:
    PlayerAttributesManager(ILiveOpsService& service, const LeanplumLiveOpsSetupSettings& setup)
        : _service(service), _setup(setup) {}

    // Sets those of the device and the identity, then lets the game add its own.
    void QueryPlayerData();
    void SetAttribute(const std::string& key, const AnalyticsValue& value);

    const AnalyticsParameters& GetAttributesForStartup();
    void Sync();
    // This is how the service learns of another user.
    void OnUserIdChanged(const std::string& newUserId);

private:
    ILiveOpsService& _service;
    const LeanplumLiveOpsSetupSettings& _setup;
    AnalyticsParameters _attributes;
    bool _isDirty = false;
};

}  // namespace Zelk
