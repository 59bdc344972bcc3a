#pragma once

#include "match3/playback/Match3SimulationPlayer.h"

namespace Zelk {

// A level to play by itself, drawn in a view: its text as docs/levels.md has it, line by line.
class BoardDemo : public engine::Component {
public:
    DESCRIBED;
    std::vector<std::string> board;
    base::OrderedMap<GoalType, int> wanted;  // hives, hats and toads give only what is
    TileAsset drops = TileAsset::Undefined;  // from spawner 1, among plain tiles
    int seed = 1;
    bool reveals = false;
    BoosterItem item = BoosterItem::None;  // is used on each cell that is tapped

protected:
    void OnStart() override;
};

}  // namespace Zelk
