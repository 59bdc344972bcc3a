#include "config/tables/City.h"
#include "config/tables/Match3.h"
#include "core/text/LetterCase.h"
#include "engine/assets/Assets.h"
#include "level/LevelConfigExtension.h"
#include "level/LevelLoader.h"
#include "logic/check/GameCheck.h"

namespace Zelk {

// A pal tells the player in which level it can be found, so it must look out of a frame there.
static void CheckPalsInFrames(const IConfig& tables, std::vector<std::string>& mistakes) {
    if (!engine::Assets::IsOpen()) return;
    for (const auto& [levelUid, place] : tables.Get<AnimalsOnMapConfig>()) {
        const auto level = tables.Get<ProgressionLevelConfig>(levelUid);
        if (!level) continue;  // the tables' own check tells of it
        const engine::Asset<LevelFile> board(LevelConfigExtension::GetLevelFullName(*level, 0));
        if (!board.IsFound()) continue;
        const bool hasFrame =
            board->Grid.IsAnyTile([](const Tile& tile) { return tile.IsAnyOf(TileState::AnimalMod); });
        const std::string animal = ToLowerInvariant(base::ToText(board->AnimalSkin));
        if (!hasFrame || animal != ToLowerInvariant(place->AnimalUid))
            mistakes.push_back(fmt::format("AnimalsOnMapConfig {}: the board has {}, and not the {}", levelUid,
                                           hasFrame ? "a " + animal + " in its frames" : "no frame with an animal",
                                           place->AnimalUid));
    }
}
GAME_CHECK(CheckPalsInFrames);

}  // namespace Zelk
