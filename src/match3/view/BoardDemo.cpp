/*
 * Reads the rows in `board` as level text, adds the goals, drops and seed from the other fields,
 * and plays the result through the simulation player on the same object. The grid controller gets
 * its tile resources before the player sets up the board; the tap handler and the reveal come
 * after that.
 */
#include "match3/view/BoardDemo.h"

#include "match3/rules/levels/LevelFile.h"
#include "match3/view/GridController.h"

namespace Zelk {

DESCRIBE(BoardDemo, BASE(engine::Component), FIELD(board), FIELD(wanted), FIELD(drops), FIELD(seed), FIELD(reveals),
         FIELD(item));

void BoardDemo::OnStart() {
    std::string text;
    for (const std::string& row : board) text += row + "\n";
    // Only the first level in the text is used, so the text has to yield at least one.
    const LevelFile file = ReadLevelText(text, Owner().Path()).front();
    LevelState level;
    level.grid = file.Grid;
    level.random.Reset(static_cast<uint32_t>(seed));
    level.remainingMoves = 1000;
    GoalState goals;
    goals.AddNewGoal(GoalType::Score, 1000000);
    for (const auto& [goal, count] : wanted) goals.AddNewGoal(goal, count);
    level.goals.RefreshForLevel(goals);
    SimulationInputParams params;
    const auto settings = std::make_shared<SimulationSettings>();
    settings->SlotMachineRewards[SlotMachineRewardType::Bomb] = {.Count = 1, .Weight = 1};
    const TileSpawnSettings plain{.Kind = TileKinds::Undefined, .ProbabilityWeight = 8};
    // With `drops` unset the settings keep the spawners they were constructed with.
    if (drops != TileAsset::Undefined)
        settings->Spawners = {{.Uid = 0, .Name = "plain", .TilesSettings = {plain}},
                              {.Uid = 1, .Name = "mixed", .TilesSettings = {plain, {.Asset = drops}}}};
    params.Settings = settings;
    for (const TileKinds kind : file.UsedKinds) params.UsedKinds.Add(kind);
    GetComponent<GridController>()->Tiles().Resources = TileResourceSelector(file);
    auto* player = GetComponent<Match3SimulationPlayer>();
    player->RunInitializeBoardProcess(level, params);
    if (item != BoosterItem::None)
        GetComponent<GridController>()->Tapped.Add(this, [this, player](Coords cell) {
            // The handler holds a plain pointer to the player, so the player must live as long as
            // taps can arrive.
            PlayerInput input = PlayerInputItemSingleCell(item, cell);
            input.Percent = 0.3f;  // of the board, for rain
            player->Play(player->SimulateSync(input));
        });
    if (reveals) GetComponent<GridController>()->RevealGrid();
}

}  // namespace Zelk
