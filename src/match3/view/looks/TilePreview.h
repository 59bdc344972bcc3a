#pragma once

#include "match3/view/GridController.h"

namespace Zelk {

// Each kind of tile and each layer of a cell in all its states, by the name of its TileLayerState or CellState:
// content/settings/TileSamples.json.
struct TileSamples {
    DESCRIBED;
    base::OrderedMap<std::string, std::vector<std::string>> States;

    // A sample is the text of a level with ';' between its lines. A large tile gets the cells that it needs.
    static LevelFile Read(const std::string& sample);
};

// One kind by itself, alive and as large as its rectangle allows: it appears, takes its hits one by one, goes, and
// begins again. It is silent, and takes no touches.
//
//     {"rect": {"size": [260, 260]}, "TilePreview": {}}
//     preview->Show(TilePreview::NameOf(cell, grid), board.Tiles().Resources);
class TilePreview : public engine::Component {
public:
    DESCRIBED;
    std::string kind;  // from the start

    // False, and nothing shows, if there is no sample of that name.
    bool Show(const std::string& name, const TileResourceSelector& resources = {});
    // One state that stays.
    void ShowStill(const std::string& sample);
    // Of what lies uppermost there; nothing for a plain tile in a plain cell.
    static std::string NameOf(const Cell& cell, const Grid& grid);

    GridController& Board();

protected:
    void OnStart() override;

private:
    void Begin(const std::string& sample);
    base::Async<> Perform(std::vector<std::string> states);
    void GoOnTo(const std::string& sample);

    base::Ref<GridController> _board;
    Grid _grid;
};

// All samples side by side, for those who draw them: tools/shot TileSheet picture.png --size 1620x2880
class TileSheet : public engine::Component {
public:
    DESCRIBED;
    float cell = 64;  // points

protected:
    void OnStart() override;
};

}  // namespace Zelk
