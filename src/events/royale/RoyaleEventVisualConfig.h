#pragma once

#include "events/core/views/EventPictureRenderer.h"
#include "ui/themes/ThemeDefinition.h"

namespace Zelk {

// How a royale looks: content/settings/events/UID_royale_game_event_settings.json
struct RoyaleEventVisualConfig : EventVisualConfig {
    DESCRIBED;
    static constexpr const char* Key = "royale_game_event_settings";

    ThemeDefinition Theme;

    // Empty while the event's pack is not loaded, and logged if its theme has no such view.
    static engine::Asset<engine::Template> ThemedView(const IContext& context, const std::string& eventUid,
                                                      ThemePlacementId placement);
};

}  // namespace Zelk
