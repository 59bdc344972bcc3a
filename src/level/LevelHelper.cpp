/*
 * Answers questions about levels from the config, the level and the stage it is given, and keeps
 * nothing between calls. The look of a level is built up from its file, then the config, then the
 * events. The texts of a stage all come from one table, so they cannot drift apart.
 */
#include "level/LevelHelper.h"

#include "config/tables/Levels.h"
#include "config/tables/Map.h"
#include "level/ICityAssetsProvider.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "match3/view/looks/TileResourceSelector.h"

#include <limits>

namespace Zelk {

float LevelHelper::GetLevelSortOrder(const IConfig& config, std::string_view levelUid) {
    const auto row = config.Get<ProgressionLevelConfig>(levelUid);
    return row ? row->SortOrder : std::numeric_limits<float>::max();
}

TileResourceSelector LevelHelper::LooksOf(const IContext& services, const Level& level,
                                          const GameEventMatch3ManagersCollection& events) {
    TileResourceSelector looks(level.File);
    const auto config = services.Resolve<IConfig>();
    const auto lead = config->Get<LeadLevelConfig>(level.LevelUid());
    const auto sight =
        level.IsWonderLevel() ? config->Get<HelpingHandsConfig>(level.ViewConfig->PoiEntityUid) : nullptr;
    // The first name found wins: lead level, then sight, then city. An empty name counts as none
    // and passes the choice on; if all fail, the look made from the level's file stays.
    if (lead && !lead->DropItemSprite.empty()) {
        looks.DropItem = lead->DropItemSprite;
    } else if (sight && !sight->DropItemOverrideSpriteName.empty()) {
        looks.DropItem = sight->DropItemOverrideSpriteName;
    } else if (config->Get<LocationConfig>(level.Config->LocationUid)) {
        const auto ofCity = services.Resolve<ICityAssetsProvider>()->GetSprite("CityGenericDropItemSprite");
        if (ofCity) looks.DropItem = ofCity.Name();
    }
    // Comes last, so that an event can replace what was chosen above.
    events.Tell(&IGameEventMatch3Manager::Dress, level, looks);
    return looks;
}

// Kinds 1 and 3 give 1 + 4 = 5; zero and negative kinds add nothing. Pass each kind once, as the
// bits are summed: kind 1 twice makes 2, which stands for kind 2.
int LevelHelper::TileKindsToInt(std::span<const TileKinds> kinds) {
    int bits = 0;
    for (const TileKinds kind : kinds) bits += int(kind) > 0 ? 1 << (int(kind) - 1) : 0;
    return bits;
}

// The way back: 5 gives kinds 1 and 3. They come out in ascending order, whatever order went in.
std::vector<TileKinds> LevelHelper::TileKindsFromInt(int bits) {
    std::vector<TileKinds> kinds;
    for (int bit = 0; bit < 32; bit++) {
        if (unsigned(bits) >> bit & 1) kinds.push_back(TileKinds(bit + 1));
    }
    return kinds;
}

namespace {

struct StageTexts {
    const char *name, *subtitle, *description, *mode;
};

// The names of the two in the middle are crossed on purpose: so are the difficulties that lead to them.
const StageTexts& TextsOf(Stage stage) {
    static constexpr StageTexts texts[] = {
        {"STAGE_NAME_GOOD", "LEVEL_MODAL_GOOD_SUBTITLE", "LEVEL_MODAL_GOOD_MESSAGE", ""},
        {"STAGE_NAME_BEST", "LEVEL_MODAL_BETTER_SUBTITLE", "LEVEL_MODAL_BETTER_MESSAGE", "LEVEL_MODAL_BETTER"},
        {"STAGE_NAME_BETTER", "LEVEL_MODAL_BEST_SUBTITLE", "LEVEL_MODAL_BEST_MESSAGE", "LEVEL_MODAL_BEST"},
        {"STAGE_NAME_COMPLETE", "", "LEVEL_MODAL_COMPLETE_MESSAGE", "LEVEL_MODAL_BEST"}};
    // The clamp lets through 0 to StageCount inclusive, so the table needs one row more than there
    // are stages to play.
    return texts[std::clamp(int(stage), 0, Level::StageCount)];
}

}  // namespace

std::string StageExtensions::NameId(Stage stage) { return TextsOf(stage).name; }
std::string StageExtensions::SubtitleId(Stage stage) { return TextsOf(stage).subtitle; }
std::string StageExtensions::DescriptionId(Stage stage) { return TextsOf(stage).description; }
std::string StageExtensions::ToModeTextId(Stage stage) { return TextsOf(stage).mode; }

std::string StageExtensions::StageToResouceIconId(Stage stage) {
    // Icons count from 1, so stage 0 gives "icon_regular_1x". A completed level shares the icon of
    // the last stage.
    return fmt::format("icon_regular_{}x", std::min(int(stage) + 1, Level::StageCount));
}

}  // namespace Zelk
