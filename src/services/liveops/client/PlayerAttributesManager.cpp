/*
 * Collects the player's attributes and hands the whole map to the service. SetAttribute only marks
 * a change; Sync sends it later, so many changes go out in one call. At the start the map is
 * fetched with GetAttributesForStartup instead, and a change of user rebuilds it from nothing.
 */
#include "services/liveops/client/PlayerAttributesManager.h"

#include "core/device/PlatformUtil.h"

#include <sys/utsname.h>

namespace Zelk {

void PlayerAttributesManager::QueryPlayerData() {
    const LeanplumSdkSettings& sdk = _setup.sdk;
    if (const base::Text raveId = _setup.RaveId()) SetAttribute("rave_id", raveId);
    // Version 3.12.5 gives 3012005, so that numbers compare like versions as long as minor and
    // revision stay below 1000.
    SetAttribute("app_version",
                 sdk.AppVersionMajor * 1'000'000ll + sdk.AppVersionMinor * 1000ll + sdk.AppVersionRevision);
    SetAttribute("vantor_id", _setup.vantorId);
    SetAttribute("device_model", PlatformUtil::Facts().deviceModel);
    if (utsname system{}; uname(&system) == 0) SetAttribute("device_soc", std::string(system.machine));
    SetAttribute("GDPRStatus", _setup.IsGdprAccepted());
    // Comes last, so the game can replace what was set above.
    _setup.OnModifyPlayerAttributes(*this);
}

void PlayerAttributesManager::SetAttribute(const std::string& key, const AnalyticsValue& value) {
    // The |= keeps an earlier mark when this value brings no change.
    _isDirty |= _attributes.Change(key, value.IsNull() ? AnalyticsValue("") : value);
}

const AnalyticsParameters& PlayerAttributesManager::GetAttributesForStartup() {
    _isDirty = false;
    return _attributes;
}

void PlayerAttributesManager::Sync() {
    // The start is tested first, so the mark survives until the service runs.
    if (_service.HasStarted() && std::exchange(_isDirty, false))
        _service.SetUserAttributes(_service.UserId(), _attributes);
}

// The e-mail address, the wallet and the variants were those of the user before.
void PlayerAttributesManager::OnUserIdChanged(const std::string& newUserId) {
    _attributes = {};
    QueryPlayerData();
    // QueryPlayerData has set the mark, but the full map goes out right here; otherwise Sync would
    // send it again.
    _isDirty = false;
    _service.SetUserAttributes(newUserId, _attributes);
}

}  // namespace Zelk
