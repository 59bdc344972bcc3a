/*
 * Turns typed text into a grid and a grid back into text. For reading, the text is cut into lines
 * and words; each word becomes a Token, from which ReadTile takes the tile at the front and
 * ReadLayers must then use up the rest. Writing builds the words cell by cell and pads them into
 * columns. Both ways share the same tables of signs, so a change to a table changes what is read
 * and what is written alike.
 */
#include "match3/rules/BoardText.h"

#include "base/Error.h"
#include "match3/rules/Checked.h"
#include "match3/rules/TileFactory.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileHit.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <iterator>
#include <sstream>

namespace Zelk {

namespace {

// The place of a letter is the number of its kind: g is 1, r is 4, w is 7. The dot only fills
// place 0 and is no colour.
constexpr std::string_view Colors = ".gybrpow";  // by TileKinds
constexpr std::string_view Specials = "=|*@+";
// Runs in step with the signs above: @ stands at place 3, and so does ColorBomb. A new sign needs
// its asset at the same place.
constexpr TileAsset SpecialAssets[] = {TileAsset::RowBreaker, TileAsset::ColumnBreaker, TileAsset::Bomb,
                                       TileAsset::ColorBomb, TileAsset::Propeller};
constexpr std::string_view Layers = "^_'\"";
// In step with Layers as well: ^ is Spawner, _ is Despawner, ' is BackOne and " is BackDouble.
constexpr CellState LayerStates[] = {CellState::Spawner, CellState::Despawner, CellState::BackOne,
                                     CellState::BackDouble};

// Layers of a tile that have no number.
ENUM_OF(uint64_t, TileMark, Animal = base::Bits(TileState::AnimalMod), Sand = base::Bits(TileState::SandMod),
        Event = base::Bits(TileState::GameEventLabel), Hat = base::Bits(TileState::StealingHatLabel))

// One cell of the text, read from the left.
class Token {
public:
    // Keeps the whole word for the error message while the rest shrinks. Both are views, so the
    // string must outlive the token.
    explicit Token(std::string_view text) : _text(text), _rest(text) {}

    bool IsAtEnd() const { return _rest.empty(); }
    // The search starts at 1 to pass over the dot, and a question mark is no colour here either.
    bool IsAtColor() const { return !IsAtEnd() && Colors.find(_rest.front(), 1) != Colors.npos; }
    // At the end this gives a zero character, which is in none of the sign tables, so a word that
    // breaks off too early ends in the callers' error.
    char Take() {
        const char next = IsAtEnd() ? '\0' : _rest.front();
        _rest.remove_prefix(IsAtEnd() ? 0 : 1);
        return next;
    }
    bool TakeIf(char expected) {
        if (IsAtEnd() || _rest.front() != expected) return false;
        _rest.remove_prefix(1);
        return true;
    }
    template <class Enum>
    Enum TakeName() {
        // Only letters belong to a name: of "Ivy2" this takes "Ivy" and leaves the 2 for
        // TakeNumber.
        const auto end = std::find_if_not(_rest.begin(), _rest.end(), [](unsigned char c) { return std::isalpha(c); });
        const std::string_view name = _rest.substr(0, end - _rest.begin());
        _rest.remove_prefix(name.size());
        if (const auto value = base::Parse<Enum>(name)) return *value;
        throw Wrong();
    }
    int TakeNumber(int otherwise) {
        // Where no digits stand, from_chars leaves the value as it was and nothing is taken, so
        // the caller's default comes back.
        const auto [end, error] = std::from_chars(_rest.data(), _rest.data() + _rest.size(), otherwise);
        _rest.remove_prefix(end - _rest.data());
        return otherwise;
    }
    base::BadData Wrong() const { return base::BadData("What is \"" + std::string(_text) + "\" on a board?"); }

private:
    std::string_view _text, _rest;
};

TileKinds ReadColor(Token& token) {
    const char letter = token.Take();
    if (letter == '?') return TileKinds::Undefined;
    const size_t color = Colors.find(letter);
    if (color == 0 || color == std::string_view::npos) throw token.Wrong();
    return static_cast<TileKinds>(color);
}

// One colour is its number; more fill one slot each.
int ReadColors(Token& token) {
    int state = 0;
    // Stops at the first character that is no colour, such as a comma or the closing bracket. With
    // "rrgb" the slots 0 to 3 are filled; more letters than there are slots throw.
    for (int slot = 0; token.IsAtColor(); ++slot) {
        if (slot == ColorSlots::Squids) throw token.Wrong();
        state = ColorSlots::Set(state, slot, ColorSlots::Encode(ReadColor(token)));
    }
    return state;
}

Tile ReadTile(Token& token, int id) {
    TileAsset asset = TileAsset::Simple;
    TileKinds kind = TileKinds::None;
    // Looks at the first character on a copy, because a name or a colour must still be read from
    // its first letter.
    Token ahead = token;
    const char first = ahead.Take();
    if (first == '.') {
        token.Take();
        return {};
    }
    // A sign from the table wins, then a capital letter starts an asset name, and whatever is left
    // has to be a colour of a plain tile.
    if (const size_t special = Specials.find(first); special != std::string_view::npos)
        asset = SpecialAssets[special], token.Take();
    else if (std::isupper(static_cast<unsigned char>(first)))
        asset = token.TakeName<TileAsset>();
    else
        kind = ReadColor(token);
    if (token.TakeIf(':')) kind = ReadColor(token);

    Tile::Params params;
    TileState layers = TileState::None;
    if (token.TakeIf('(')) do {
            const auto param = token.TakeName<TileParamEnum>();
            if (!token.TakeIf('=')) throw token.Wrong();
            // Checked before adding, so that a list that is too long ends as bad input and not as
            // an overflow of the fixed list.
            if (params.IsFull()) throw token.Wrong();
            params.Add({param, token.IsAtColor() ? ReadColors(token) : token.TakeNumber(0)});
            // The text names no such layers itself: each number brings its own. TickingCount gets
            // its layer here, the others ask the mapper.
            layers |= param == TileParamEnum::TickingCount ? TileState::TickingMod : TileMapper::ParamToModState(param);
        } while (token.TakeIf(','));
    Tile tile = TileFactory::CreateUnspecifiedTile(id, {Creator::Loaded}, asset, layers, kind, params);
    // There are params only if a bracket was opened, since an opened one either adds a param or
    // throws. So the closing one is asked for just then.
    if (!params.IsEmpty() && !token.TakeIf(')')) throw token.Wrong();
    while (token.TakeIf('&')) tile.Add(static_cast<TileState>(token.TakeName<TileMark>()));
    return tile;
}

// Takes either a slash with a state's name and a count, or a single sign, until the word is used
// up: "^/Ivy2" adds a spawner and then ivy with count 2.
void ReadLayers(Token& token, Cell& cell) {
    while (!token.IsAtEnd()) {
        if (token.TakeIf('/')) {
            const auto state = token.TakeName<CellState>();
            const int count = token.TakeNumber(1);
            cell.Add(state);
            if (state == CellState::Ivy) cell.IvyCount = CheckedCount<int8_t>(count);
            if (state == CellState::Petal) cell.BackgroundCount = CheckedCount<int8_t>(count);
            if (state == CellState::Tnt) cell.TntCount = CheckedCount<int16_t>(count);
            continue;
        }
        const size_t layer = Layers.find(token.Take());
        if (layer == std::string_view::npos) throw token.Wrong();
        cell.Add(LayerStates[layer]);
        // The count follows from the state and is not typed: 2 with BackDouble, else 1.
        if (cell.IsBackState()) cell.BackgroundCount = cell.Is(CellState::BackDouble) ? 2 : 1;
    }
}

std::string WriteTile(const Tile& tile) {
    if (!tile.Exists()) return ".";
    std::string text;
    const auto special = std::find(std::begin(SpecialAssets), std::end(SpecialAssets), tile.Asset);
    const bool isPlain = tile.Asset == TileAsset::Simple;
    if (special != std::end(SpecialAssets))
        text = Specials[special - SpecialAssets];
    else if (!isPlain)
        text = base::ToText(tile.Asset);
    // A plain tile has nothing but its colour to show, so it gets a sign in any case. Another
    // asset gets a colon and a colour only if it has one, as in "ColorCrate:r".
    if (tile.Kind != TileKinds::None || isPlain) {
        if (!isPlain) text += ':';
        text += tile.Kind == TileKinds::Undefined ? '?' : Colors[std::max(static_cast<int>(tile.Kind), 0)];
    }
    // What its death brings is always the same.
    std::string numbers;
    for (const auto& [param, value] : tile.GetParams())
        if (param != TileParamEnum::TileToSpawnFromReaction && param != TileParamEnum::TileCreateCountForReaction)
            numbers += (numbers.empty() ? "" : ",") + base::ToText(param) + "=" + std::to_string(value);
    if (!numbers.empty()) text += "(" + numbers + ")";
    for (const TileMark mark : base::ValuesOf<TileMark>())
        if (tile.IsAnyOf(static_cast<TileState>(mark)) && tile.Asset != TileAsset::Sand)
            text += "&" + base::ToText(mark);
    return text;
}

std::string WriteCell(const Cell& cell) {
    std::string text = WriteTile(cell.Tile);
    // Holds the states not yet written. Those with a sign of their own are struck out first, so
    // the loop over the bits names only the others.
    CellState left = cell.State;
    for (size_t layer = 0; layer < Layers.size(); ++layer)
        if (cell.Is(LayerStates[layer])) text += Layers[layer], left &= ~LayerStates[layer];
    // After the highest of the 32 bits the shift gives 0, which ends the loop.
    for (uint32_t bit = 1; bit != 0; bit <<= 1) {
        const auto state = static_cast<CellState>(bit);
        if (!HasAny(left, state)) continue;
        text += "/" + base::ToText(state);
        const int count = state == CellState::Ivy     ? cell.IvyCount
                          : state == CellState::Petal ? cell.BackgroundCount
                          : state == CellState::Tnt   ? cell.TntCount
                                                      : 1;
        // A count of 1 stays out, as ReadLayers takes 1 where no number stands: "/Ivy" and
        // "/Ivy2".
        if (count != 1) text += std::to_string(count);
    }
    return text;
}

}  // namespace

Grid ReadBoard(std::string_view text) {
    std::vector<std::vector<std::string>> rows;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        std::vector<std::string> row{std::istream_iterator<std::string>(words), {}};
        // Blank lines are dropped and do not move the rows around them.
        if (!row.empty()) rows.push_back(std::move(row));
    }
    size_t width = 0;
    // The longest row sets the width; shorter ones simply have no cells at their right end.
    for (const auto& row : rows) width = std::max(width, row.size());
    Grid grid(static_cast<int>(width), static_cast<int>(rows.size()));
    for (size_t y = 0; y < rows.size(); ++y) {
        // The first line is the north and y grows northwards, so the rows are taken from the last:
        // of three, y 0 is rows[2].
        const auto& row = rows[rows.size() - 1 - y];
        for (size_t x = 0; x < row.size(); ++x) {
            // No cell is made here, while a dot makes a cell without a tile.
            if (row[x] == "-") continue;
            Token token(row[x]);
            Cell& cell = grid.CreateCell({static_cast<int>(x), static_cast<int>(y)});
            cell.Tile = ReadTile(token, grid.TilesSpawnedCount);
            // Grows only with a real tile, so empty cells use up no id. Ids run from the bottom
            // row up, and from left to right within it.
            grid.TilesSpawnedCount += cell.HasTile();
            ReadLayers(token, cell);
        }
    }
    // Waits until all cells and their tiles are in place.
    grid.RefreshMultiSizeMarks();
    return grid;
}

std::string WriteBoard(const Grid& grid) {
    // Places for which the grid has no cell keep this dash.
    std::vector<std::string> cells(grid.Width * grid.Height, "-");
    for (const Cell& cell : grid.Cells()) cells[cell.Coords().Y * grid.Width + cell.Coords().X] = WriteCell(cell);
    std::vector<size_t> widths(grid.Width);
    for (size_t i = 0; i < cells.size(); ++i)
        widths[i % grid.Width] = std::max(widths[i % grid.Width], cells[i].size());
    std::string text;
    for (int y = grid.Height - 1; y >= 0; --y) {
        for (int x = 0; x < grid.Width; ++x) {
            std::string cell = cells[y * grid.Width + x];
            // Pads to the widest word of the column and one blank: "r" under "Egg" becomes four
            // characters long. The last column is not padded, so lines do not end in blanks.
            cell.resize(x + 1 < grid.Width ? widths[x] + 1 : cell.size(), ' ');
            text += cell;
        }
        text += '\n';
    }
    return text;
}

}  // namespace Zelk
