#pragma once

#include "events/core/views/EventPictureRenderer.h"
#include "events/race/RaceEvent.h"

namespace Zelk {

// How a race looks: content/settings/events/UID_race_game_event_settings.json
struct RaceEventVisualConfig : EventVisualConfig {
    DESCRIBED;
    static constexpr const char* Key = "race_game_event_settings";

    engine::Color FinishLineColor;  // in the start window
    bool ShowEventIcon = false;     // there, beside each score

    static engine::Asset<RaceEventVisualConfig> Of(const IContext& context, const std::string& eventUid);
};

engine::SceneObject* ShowRacePicture(EventPictureRenderer& place, const std::string& eventUid, const std::string& name);
// "event_picture" is "karting_event_picture" in the stage worldrace_karting. With an `animation` for its figure.
void ShowStagePicture(EventPictureRenderer& place, const RaceEvent& race, const std::string& name,
                      const std::string& animation = {});

}  // namespace Zelk
