/*
 * Turns the text of a level file into its three stages. Read goes line by line: the first word
 * picks a reader, and a line that begins with no known word is taken as a row of the board. Rows
 * are only collected; the first line that needs cells, or the end of the stage, makes FinishBoard
 * build the grid from them, so rows must come before teleports, walls, fences, barriers, spawners
 * and TNTs. The readers all write to one _level, which FinishStage copies into _stages and which
 * then goes on as the start of the next stage.
 */
#include "base/Error.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/Checked.h"
#include "match3/rules/TileRules.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/levels/LevelFile.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <map>
#include <sstream>

namespace Zelk {

namespace {

constexpr int StageCount = 3;
// The place of a letter is the number of its kind: r stands at 4. The dot at 0 is no colour to
// choose, so whoever looks a letter up refuses 0 as well as npos.
constexpr std::string_view ColorLetters = ".gybrpow";  // by TileKinds

// What follows from the rest of a tile need not be written. Whoever draws a crate and no number means one layer.
void FillInUsualNumbers(Grid& grid, Cell& cell) {
    using P = TileParamEnum;
    Tile& tile = cell.Tile;
    const auto usually = [&](P param, int value) {
        if (!tile.HasParam(param)) tile.SetParam(param, value);
    };
    // The count has to be settled before it is read back: a soda with three filled colour slots
    // and no count gets SodaBottlesCount 3, and from that AdjacentHp 3. A count that is written
    // wins over the slots.
    const auto countItems = [&](P colors, P count) {
        usually(count, ColorSlots::CountFilled(tile.GetParam(colors)));
        return tile.GetParam(count);
    };
    const Coords reach = tile.Reach();
    // Reach is the way to the opposite corner and may be negative, so 1,-2 makes (1 + 1) * (2 + 1)
    // = 6 cells.
    const int cells = (std::abs(reach.X) + 1) * (std::abs(reach.Y) + 1);
    switch (tile.Speciality) {
    case TileSpeciality::Soda:
        return usually(P::AdjacentHp, countItems(P::SodaColors, P::SodaBottlesCount));
    case TileSpeciality::DynamiteBox:
        return usually(P::AdjacentHp, countItems(P::DynamiteBoxColors, P::DynamiteSticksCount));
    case TileSpeciality::Squid:
        // One with layers is a single squid that changes its colour.
        if (tile.GetParam(P::AdjacentHp) > 0) usually(P::SquidsCount, 1);
        // Comes after the line above, so that a squid with layers keeps its count of 1 however
        // many colours its state lists.
        countItems(P::SquidsState, P::SquidsCount);
        usually(P::SizeX, 1);
        return usually(P::SizeY, 1);
    case TileSpeciality::IceBar:
    case TileSpeciality::MetalBar:
        // One layer less than cells: a bar of 6 cells gets 5, and a bar of a single cell still
        // gets 1.
        return usually(P::AdjacentHp, std::max(cells - 1, 1));
    case TileSpeciality::Shelf:
        // A shelf goes right and down from its own cell, so y runs from a Reach.Y of 0 or less up
        // to 0. Cells beyond the board are passed over. The marks are set even if AdjacentHp is
        // written; without it, 6 cells make 12.
        for (int x = 0; x <= reach.X; ++x)
            for (int y = reach.Y; y <= 0; ++y)
                if (Cell* board = grid.GetCell(cell.Coords() + Coords(x, y))) board->ShelfMugCount = 1;
        return usually(P::AdjacentHp, 2 * cells);
    case TileSpeciality::GoldenScarab:
        usually(P::GoldenScarabCount, 1);
        break;
    case TileSpeciality::SlotMachine:
        usually(P::SlotMachineOutcome, static_cast<int>(SlotMachineRewardType::None));
        break;
    default:
        break;
    }
    // Only kinds that break out of the switch come here; those above that return have settled
    // their layers themselves.
    if (RulesOf(tile.Speciality).Assist.Param == P::AdjacentHp) usually(P::AdjacentHp, 1);
}

// Reads one line after the other; every mistake is told with the line on which it stands.
class LevelReader {
public:
    explicit LevelReader(const std::string& fileName) : _fileName(fileName) {}

    // Good for one text only: the stages are moved out at the end. Empty lines and comments count
    // as lines too, so that the numbers in errors fit the file.
    std::vector<LevelFile> Read(std::string_view text) {
        std::istringstream lines{std::string(text)};
        for (std::string line; std::getline(lines, line);) {
            _line++;
            // Reading the line before to its end has left the stream in a failed state, which
            // str() does not reset; without this no further word would be read.
            _words.clear();
            _words.str(line.substr(0, line.find('#')));
            std::string first;
            if (_words >> first) Guard([&] { ReadLine(first, line.substr(0, line.find('#'))); });
        }
        // No line follows the last stage to end it. A file with fewer stages is then filled up
        // with copies of its last one.
        FinishStage();
        while (_stages.size() < StageCount) _stages.push_back(_stages.back());
        return std::move(_stages);
    }

private:
    // Puts file and line before the message. Only BadData is caught; other exceptions pass through
    // as they are.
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
        if (first == "let") return ReadShorthand();
        // What is not listed here is a row, so a new word that needs the board must be added here
        // and below, or it is read as tiles.
        const bool isRow = first != "teleport" && first != "wall" && first != "fence" && first != "spawner" &&
                           first != "tnt" && first != "barrier";
        if (isRow) {
            if (_hasBoard) throw base::BadData("the board ends above; '" + first + "' is no other word of a level");
            const std::string row = SpellOut(line);
            const int width = ReadBoard(row).Width;  // tells at once, and so on the right line, what is wrong with it
            // The first row of each stage sets the width anew, so stages may differ in width.
            if (_board.empty()) _width = width;
            if (width != _width)
                throw base::BadData(fmt::format("this row has {} cells, and the first one {}", width, _width));
            _board += row + "\n";
            return;
        }
        // The words below look up cells in the grid, so it must exist by now.
        FinishBoard();
        if (first == "teleport") return ReadTeleport();
        if (first == "wall" || first == "fence" || first == "barrier") return ReadWalls(first);
        if (first == "spawner") return ReadSpawner();
        ReadTnt();
    }

    void StartStage() {
        const int number = ReadNumber();
        // The stage being read is not yet in _stages: while the first one has its rows, 0 + 2 = 2
        // is the number to come.
        if (number != static_cast<int>(_stages.size()) + (_board.empty() ? 1 : 2) || number > StageCount) {
            throw base::BadData("stages are 1, 2 and 3, in this order");
        }
        FinishStage();
    }

    // Colours and looks hold for the later stages too.
    void ReadColors() {
        // A new list replaces the one before instead of adding to it.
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
            } else if (const auto animal = base::Parse<AnimalSkin>(word)) {
                _level.AnimalSkin = *animal;
            } else {
                throw base::BadData("nothing looks like '" + word + "'");
            }
        }
    }

    // let C Sticker(AdjacentHp=2): from here on, C stands for that
    void ReadShorthand() {
        std::string letter, meaning;
        if (!(_words >> letter >> meaning) || letter.size() != 1 || letter[0] < 'A' || letter[0] > 'Z')
            throw base::BadData("needs a capital letter and what it stands for");
        // Rows are spelled out as they are read, so a letter given a new meaning changes only the
        // rows below. The meaning is a single word and cannot hold blanks.
        _shorthands[letter[0]] = meaning;
    }

    // A capital within a name, or between brackets, is no shorthand.
    std::string SpellOut(const std::string& row) const {
        std::string spelled;
        bool isInBrackets = false;
        for (size_t i = 0; i < row.size(); ++i) {
            if (row[i] == '(' || row[i] == ')') isInBrackets = row[i] == '(';
            const auto meaning = _shorthands.find(row[i]);
            // A capital with a small letter right after it begins a name and stays as it is. At
            // the last character row[i + 1] is the closing zero of the string, which may be read.
            // What is put in is not searched for shorthands again.
            const bool isInName = isInBrackets || (row[i + 1] >= 'a' && row[i + 1] <= 'z');
            spelled += meaning == _shorthands.end() || isInName ? std::string(1, row[i]) : meaning->second;
        }
        return spelled;
    }

    int ReadNumber() {
        std::string word;
        _words >> word;
        int number = 0;
        // Stops at the first character that is no part of a number: for "12x" the end lies before
        // the x, and the word is refused.
        const auto end = std::from_chars(word.data(), word.data() + word.size(), number).ptr;
        if (word.empty() || end != word.data() + word.size()) throw base::BadData("needs a number, not '" + word + "'");
        return number;
    }

    // "3,4": the fourth column, the fifth row from below.
    bool ReadCell(Cell*& cell) {
        std::string word;
        if (!(_words >> word)) return false;
        Coords coords;
        // Tried with brackets added first, then as written, so both 3,4 and (3,4) will do. False
        // is returned only when the line has no more words; a bad cell throws.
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
        const Cell& start = ReadCell();
        const Cell& end = ReadCell();
        constexpr CellState ends = CellState::TeleportStart | CellState::TeleportEnd;
        // Neither cell may be a start or an end already, whichever of the two it would become now.
        if (start.IsAnyOf(ends) || end.IsAnyOf(ends)) throw base::BadData("a cell has room for one end of a teleport");
        if (&start == &end || !_level.Grid.CreateTeleportFromTo(start.Coords(), end.Coords()))
            throw base::BadData("no teleport can lead there");
    }

    void ReadWalls(const std::string& sort) {
        const bool isFence = sort == "fence";
        Cell& cell = ReadCell();
        // Only a fence has a number between its cell and its sides: fence 3,4 2 N E.
        const int hits = isFence ? ReadNumber() : 0;
        if (isFence && (hits < 1 || hits > 3)) throw base::BadData("a fence takes 1 to 3 hits");
        for (std::string side; _words >> side;) {
            const auto direction = base::Parse<CardinalDirections>(side);
            // Just one letter per side, even if a longer word would parse as a direction.
            if (!direction || side.size() != 1) throw base::BadData("a side is N, E, S or W, not '" + side + "'");
            if (sort == "barrier") {
                // Unlike walls and fences, a barrier is not checked for having something to part.
                _level.Grid.AddInvisibleWallBetween(cell.Coords(), *direction);
            } else if (!(isFence ? _level.Grid.SetDestructibleWallBetween(cell.Coords(), *direction, hits)
                                 : _level.Grid.AddWallBetween(cell.Coords(), *direction))) {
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
        // One digit each, which the check above has made sure of, so the character minus '0' is
        // the size.
        cell.SizeX = static_cast<int8_t>(size[0] - '0');
        cell.SizeY = static_cast<int8_t>(size[2] - '0');
        cell.TntCount = CheckedCount<int16_t>(ReadNumber());
        _words >> what;
        const size_t kind = what.size() == 1 ? ColorLetters.find(what) : 0;
        if (kind != 0 && kind != ColorLetters.npos) {
            cell.TntKind = static_cast<TileKinds>(kind);
        } else if (what == "?") {
            cell.TntKind = TileKinds::Undefined;
        } else if (const auto target = base::Parse<TntTargetType>(what)) {
            cell.TntTarget = *target;
        } else {
            throw base::BadData("a TNT cannot count '" + what + "'");
        }
        cell.Add(CellState::Tnt);
    }

    // Works once per stage; later calls return at once, so what teleports and walls have changed
    // in the grid is not overwritten.
    void FinishBoard() {
        if (_hasBoard) return;
        if (_board.empty()) throw base::BadData("the board comes first");
        _level.Grid = ReadBoard(_board);
        CompleteLoadedBoard(_level.Grid);
        for (Cell& cell : _level.Grid.Cells())
            if (cell.HasTile()) FillInUsualNumbers(_level.Grid, cell);
        _hasBoard = true;
    }

    void FinishStage() {
        // Read calls this after its last line and outside its own Guard, so a missing board needs
        // this one to be told with file and line.
        Guard([&] { FinishBoard(); });
        // These work on the whole board, so they wait until every line of the stage has been read.
        _level.Grid.SortCells();
        _level.Grid.RefreshMultiSizeMarks();
        _level.Grid.RecalculateTeleportIds();
        _stages.push_back(_level);
        _board.clear();
        _hasBoard = false;
    }

    std::string _fileName, _board;
    std::map<char, std::string> _shorthands;
    int _line = 0;
    int _width = 0;  // of the board's first row
    // What is left of the current line. Each reader goes on where the one before stopped, so the
    // order of calls is the order of words.
    std::istringstream _words;
    LevelFile _level;
    bool _hasBoard = false;
    std::vector<LevelFile> _stages;
};

}  // namespace

std::vector<LevelFile> ReadLevelText(std::string_view text, const std::string& fileName) {
    return LevelReader(fileName).Read(text);
}

}  // namespace Zelk
