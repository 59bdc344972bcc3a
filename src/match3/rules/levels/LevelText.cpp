#include "base/Error.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/levels/LevelFile.h"

#include <algorithm>
#include <charconv>
#include <sstream>

namespace Zelk {

namespace {

constexpr int StageCount = 3;
constexpr std::string_view ColorLetters = ".gybrpow";  // by TileKinds

// Reads one line after the other; every mistake is told with the line on which it stands.
class LevelReader {
public:
    explicit LevelReader(const std::string& fileName) : _fileName(fileName) {}

    std::vector<LevelFile> Read(std::string_view text) {
        std::istringstream lines{std::string(text)};
        for (std::string line; std::getline(lines, line);) {
            _line++;
            _words.clear();
            _words.str(line.substr(0, line.find('#')));
            std::string first;
            if (_words >> first) Guard([&] { ReadLine(first, line.substr(0, line.find('#'))); });
        }
        FinishStage();
        while (_stages.size() < StageCount) _stages.push_back(_stages.back());
        return std::move(_stages);
    }

private:
    template <class F>
    void Guard(F read) {
        try {
            read();
        } catch (const base::BadData& error) {
            throw base::BadData(_fileName + ":" + std::to_string(_line) + ": " + error.what());
        }
    }

    void ReadLine(const std::string& first, const std::string& line) {
        if (first == "stage") return StartStage();
        if (first == "colors") return ReadColors();
        if (first == "look") return ReadLook();
        const bool isRow =
            first != "teleport" && first != "wall" && first != "fence" && first != "spawner" && first != "tnt";
        if (isRow) {
            if (_hasBoard) throw base::BadData("the board ends above; '" + first + "' is no other word of a level");
            ReadBoard(line);  // tells at once, and so on the right line, what is wrong with this row
            _board += line + "\n";
            return;
        }
        FinishBoard();
        if (first == "teleport") return ReadTeleport();
        if (first == "wall") return ReadWalls(false);
        if (first == "fence") return ReadWalls(true);
        if (first == "spawner") return ReadSpawner();
        ReadTnt();
    }

    void StartStage() {
        const int number = ReadNumber();
        if (number != static_cast<int>(_stages.size()) + (_board.empty() ? 1 : 2) || number > StageCount) {
            throw base::BadData("stages are 1, 2 and 3, in this order");
        }
        FinishStage();
    }

    // Colours and looks hold for the later stages too.
    void ReadColors() {
        _level.UsedKinds.Clear();
        for (std::string letter; _words >> letter;) {
            const size_t kind = letter.size() == 1 ? ColorLetters.find(letter) : 0;
            if (kind == 0 || kind == ColorLetters.npos) throw base::BadData("there is no colour '" + letter + "'");
            _level.UsedKinds.AddOnce(static_cast<TileKinds>(kind));
        }
        std::sort(_level.UsedKinds.begin(), _level.UsedKinds.end());
    }

    void ReadLook() {
        for (std::string word; _words >> word;) {
            if (const auto litter = base::Parse<LitterSkin>(word)) {
                _level.LitterSkin = *litter;
            } else if (const auto sticker = base::Parse<StickerSkin>(word)) {
                _level.StickerSkin = *sticker;
            } else {
                throw base::BadData("nothing looks like '" + word + "'");
            }
        }
    }

    int ReadNumber() {
        std::string word;
        _words >> word;
        int number = 0;
        const auto end = std::from_chars(word.data(), word.data() + word.size(), number).ptr;
        if (word.empty() || end != word.data() + word.size()) throw base::BadData("needs a number, not '" + word + "'");
        return number;
    }

    // "3,4": the fourth column, the fifth row from below.
    bool ReadCell(Cell*& cell) {
        std::string word;
        if (!(_words >> word)) return false;
        Coords coords;
        if (!Coords::StringToCoords("(" + word + ")", coords) && !Coords::StringToCoords(word, coords)) {
            throw base::BadData("needs a cell like 3,4, not '" + word + "'");
        }
        cell = _level.Grid.GetCell(coords);
        if (!cell) throw base::BadData("there is no cell " + word);
        return true;
    }
    Cell& ReadCell() {
        Cell* cell = nullptr;
        if (!ReadCell(cell)) throw base::BadData("needs one more cell");
        return *cell;
    }

    void ReadTeleport() {
        const Coords start = ReadCell().Coords(), end = ReadCell().Coords();
        if (!_level.Grid.CreateTeleportFromTo(start, end)) throw base::BadData("no teleport can lead there");
    }

    void ReadWalls(bool isFence) {
        Cell& cell = ReadCell();
        const int hits = isFence ? ReadNumber() : 0;
        if (isFence && (hits < 1 || hits > 3)) throw base::BadData("a fence takes 1 to 3 hits");
        for (std::string side; _words >> side;) {
            const auto direction = base::Parse<CardinalDirections>(side);
            if (!direction || side.size() != 1) throw base::BadData("a side is N, E, S or W, not '" + side + "'");
            if (isFence) {
                cell.DestructibleWalls.SetCount(*direction, hits);
                cell.Add(CellState::DestructibleWall);
            } else if (!_level.Grid.AddWallBetween(cell.Coords(), *direction)) {
                throw base::BadData("there is nothing to part on side " + side);
            }
        }
    }

    void ReadSpawner() {
        const int uid = ReadNumber();
        for (Cell* cell = nullptr; ReadCell(cell);) {
            cell->SpawnerUid = uid;
            cell->Add(CellState::Spawner);
        }
    }

    // tnt 3,4 2x2 12 r: covers 2 × 2 cells from there, counts 12 red tiles
    void ReadTnt() {
        Cell& cell = ReadCell();
        std::string size, what;
        _words >> size;
        if (size.size() != 3 || size[1] != 'x' || !std::isdigit(size[0]) || !std::isdigit(size[2])) {
            throw base::BadData("needs a size like 2x2, not '" + size + "'");
        }
        cell.SizeX = static_cast<int8_t>(size[0] - '0');
        cell.SizeY = static_cast<int8_t>(size[2] - '0');
        cell.TntCount = static_cast<int16_t>(ReadNumber());
        _words >> what;
        const size_t kind = what.size() == 1 ? ColorLetters.find(what) : 0;
        if (kind != 0 && kind != ColorLetters.npos) {
            cell.TntKind = static_cast<TileKinds>(kind);
        } else if (const auto target = base::Parse<TntTargetType>(what)) {
            cell.TntTarget = *target;
        } else {
            throw base::BadData("a TNT cannot count '" + what + "'");
        }
        cell.Add(CellState::Tnt);
    }

    void FinishBoard() {
        if (_hasBoard) return;
        if (_board.empty()) throw base::BadData("the board comes first");
        _level.Grid = ReadBoard(_board);
        // Whoever draws a crate and no number means one layer.
        for (Cell& cell : _level.Grid.Cells())
            if (RulesOf(cell.Tile.Speciality).Assist.Param == TileParamEnum::AdjacentHp &&
                !cell.Tile.HasParam(TileParamEnum::AdjacentHp))
                cell.Tile.SetParam(TileParamEnum::AdjacentHp, 1);
        _hasBoard = true;
    }

    void FinishStage() {
        Guard([&] { FinishBoard(); });
        _level.Grid.SortCells();
        _level.Grid.RefrehsAllCellsMultisizeCaches();
        _level.Grid.RecalculateTeleportIds();
        _stages.push_back(_level);
        _board.clear();
        _hasBoard = false;
    }

    std::string _fileName, _board;
    int _line = 0;
    std::istringstream _words;
    LevelFile _level;
    bool _hasBoard = false;
    std::vector<LevelFile> _stages;
};

}  // namespace

std::vector<LevelFile> ReadLevelText(std::string_view text, const std::string& fileName) {
    return LevelReader(fileName).Read(text);
}

std::vector<std::string> FindFaults(const LevelFile& level, const base::OrderedMap<GoalType, int>& goals,
                                    std::span<const SpawnerSettings> spawners) {
    std::vector<std::string> faults;
    const Grid& grid = level.Grid;
    const auto uses = [&](TileKinds kind) { return level.UsedKinds.Contains(kind); };
    if (level.UsedKinds.Count() < 3) faults.push_back("with fewer than three colours a board never comes to rest");

    bool hasSpawner = false, hasExit = false;
    const auto isSpawning = [&](GoalType goal) {
        for (const Cell& cell : grid.Cells()) {
            if (!cell.Is(CellState::Spawner)) continue;
            const auto* spawner = SpawnerSettings::FindSpawnerByUid(spawners, cell.SpawnerUid);
            if (spawner && spawner->IsSpawningAnyTileRelatedToGoal(goal)) return true;
        }
        return false;
    };
    for (const Cell& cell : grid.Cells()) {
        hasSpawner |= cell.Is(CellState::Spawner);
        hasExit |= cell.Is(CellState::Despawner);
        const Tile& tile = cell.Tile;
        if (tile.Asset == TileAsset::Simple && tile.Kind > TileKinds::None && !uses(tile.Kind)) {
            faults.push_back("the " + base::ToText(tile.Kind) + " tile at " + cell.Coords().ToString() +
                             " has a colour that the level does not use");
        }
    }
    if (!hasSpawner) faults.push_back("nothing falls from above: no cell has a spawner");
    if (grid.HasDropItems() && !hasExit) faults.push_back("things to bring down have no way out");

    for (const auto& [goal, target] : goals) {
        if (IsTileKind(goal) && !uses(ToTileKind(goal))) {
            faults.push_back("the goal " + base::ToText(goal) + " is a colour that the level does not use");
        }
        if (!IsGridBased(goal) || IsTileKind(goal) || goal == GoalType::Score) continue;
        const int items = GoalState::CountGoalItems(grid, goal, target);
        const bool grows = goal == GoalType::Sand || goal == GoalType::Petal;
        if (items < std::max(target, 1) && !isSpawning(goal) && !grows) {
            faults.push_back("the goal " + base::ToText(goal) + " wants " + std::to_string(target) +
                             ", and the board has " + std::to_string(items));
        }
    }
    return faults;
}

}  // namespace Zelk
