#pragma once

#include "match3/playback/Match3SimulationPlayer.h"

namespace Zelk {

// A level to play by itself, drawn in a view: its board as BoardText.h has it, a line a row.
class BoardDemo : public engine::Component {
public:
    DESCRIBED;
    std::vector<std::string> board;
    int seed = 1;
    bool reveals = false;

protected:
    void OnStart() override;
};

}  // namespace Zelk
