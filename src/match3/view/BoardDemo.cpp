#include "match3/view/BoardDemo.h"

#include "match3/rules/BoardText.h"
#include "match3/view/GridController.h"

namespace Zelk {

DESCRIBE(BoardDemo, BASE(engine::Component), FIELD(board), FIELD(seed), FIELD(reveals));

void BoardDemo::OnStart() {
    std::string text;
    for (const std::string& row : board) text += row + "\n";
    LevelState level;
    level.grid = ReadBoard(text);
    level.random.Reset(static_cast<uint32_t>(seed));
    level.remainingMoves = 1000;
    GoalState goals;
    goals.AddNewGoal(GoalType::Score, 1000000);
    level.goals.RefreshForLevel(goals);
    SimulationInputParams params;
    params.Settings = std::make_shared<SimulationSettings>();
    for (const TileKinds kind : level.grid.GetTopTileKinds(false)) params.UsedKinds.Add(kind);
    GetComponent<Match3SimulationPlayer>()->RunInitializeBoardProcess(level, params);
    if (reveals) GetComponent<GridController>()->RevealGrid();
}

}  // namespace Zelk
