#pragma once

#include "config/IConfig.h"
#include "core/text/ILocalizationManager.h"
#include "level/Level.h"

#include <optional>

namespace Zelk {

class GameEventMatch3ManagersCollection;
class TileResourceSelector;

// What many parts of the game want to know about levels.
struct LevelHelper {
    // Levels are played in this stage, whatever the player has reached in them.
    static inline std::optional<Stage> PlayOnlyStageOriginal, PlayOnlyStageOverride;
    static std::optional<Stage> PlayOnlyStage() {
        return PlayOnlyStageOverride ? PlayOnlyStageOverride : PlayOnlyStageOriginal;
    }

    // Unknown levels come after all others.
    static float GetLevelSortOrder(const IConfig& config, std::string_view levelUid);
    static bool ReachedFinalStage(const PBGame::LevelState& state) { return state.Stage >= Level::StageCount; }
    // What wants to get down to an exit is the level's own thing, or that of its sight or its city. The rest is up to
    // those who take part.
    static TileResourceSelector LooksOf(const IContext& services, const Level& level,
                                        const GameEventMatch3ManagersCollection& events);
    // One bit for each colour.
    static int TileKindsToInt(std::span<const TileKinds> kinds);
    static std::vector<TileKinds> TileKindsFromInt(int bits);
};

// The texts and pictures of a stage, by their ids.
struct StageExtensions {
    static std::string NameId(Stage stage);
    static std::string SubtitleId(Stage stage);
    static std::string DescriptionId(Stage stage);
    static std::string ToModeTextId(Stage stage);
    static std::string StageToResouceIconId(Stage stage);
    static Stage ToPrevIfAny(Stage stage) { return Stage(std::max(int(stage) - 1, 0)); }
};

}  // namespace Zelk
