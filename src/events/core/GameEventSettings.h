#pragma once

#include "match3/rules/TileVocabulary.h"
#include "ui/themes/Palette.h"
#include "ui/themes/ThemeDefinition.h"

#include <optional>

namespace Zelk {

struct TileKindSpritePair {
    DESCRIBED;
    TileKinds tileKind = TileKinds::None;
    std::string sprite;
};

// The colours of a competition's window. They count only if the title's can be seen.
struct EventGenericModalPaletteSettings {
    DESCRIBED;
    engine::Color TitleColor{0, 0, 0, 0}, FrameOutlineColor, FrameBackgroundBaseColor;
    engine::Gradient FrameBackgroundGradient;
};

// The levels of a side map, in the order in which they are played.
struct SideMapLevelsConfig {
    DESCRIBED;
    std::string Name;  // as a row's LevelsConfigName has it
    std::vector<std::string> Levels;
};

// How an event dresses the game: content/settings/events/UID_game_event_settings.json
struct GameEventSettings {
    DESCRIBED;
    std::string MainCharacterNameLocalizationUid, PromotionAnimationName, DemotionAnimationName;
    std::vector<TileKindSpritePair> normalTileReskin;  // one of these colours wears its sprite in each level
    Zelk::EventGenericModalPaletteSettings EventGenericModalPaletteSettings;

    // --- For events with a map of their own ---
    engine::Asset<PaletteSettings> Palette;
    std::vector<engine::Asset<engine::Sprite>> CellBgs;  // the floor of its levels: two, as on a chessboard
    std::string TransitionPrefab;                        // a view in "curtains"
    std::vector<SideMapLevelsConfig> LevelsConfigs;
    engine::Asset<ThemeDefinition> Theme;
};

}  // namespace Zelk
