#pragma once

#include "events/core/views/EventPictureRenderer.h"

namespace Zelk {

// The pictures of a team event of either kind, and the open chests for the reward window.
struct TeamCoopEventVisualConfig : EventVisualConfig {
    DESCRIBED;
    static constexpr const char* SettingsKey = "teamcoop_game_event_settings";

    static engine::Asset<TeamCoopEventVisualConfig> Of(const GameEventResourceManager& resources,
                                                       const std::string& eventUid) {
        return resources.GetGenericAsset<TeamCoopEventVisualConfig>(eventUid, SettingsKey);
    }
};

}  // namespace Zelk
