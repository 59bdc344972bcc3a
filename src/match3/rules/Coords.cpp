/*
 * Measures, hashes and prints board positions and reads them back from text. ToString writes
 * "[3,4]"; StringToCoords takes that form by cutting off the brackets, splitting at the comma and
 * handing each piece to ParseInt. None of it asks whether a position lies on the board.
 */
#include "match3/rules/Coords.h"

#include "base/Error.h"

#include <charconv>
#include <cmath>
#include <cstdlib>

namespace Zelk {

float Coords::DistanceFrom(BoardPoint anchor) const { return std::sqrt(SqrDistanceFrom(anchor)); }

float Coords::SqrDistanceFrom(BoardPoint anchor) const {
    const float dx = static_cast<float>(X) - anchor.x;
    const float dy = static_cast<float>(Y) - anchor.y;
    return dx * dx + dy * dy;
}

int Coords::GetHashCode() const {
    // Multiplying before each xor makes the order of X and Y count, and unsigned arithmetic lets
    // the products wrap.
    constexpr uint32_t prime = 16777619;
    uint32_t hash = 2166136261;
    hash = hash * prime ^ static_cast<uint32_t>(X);
    hash = hash * prime ^ static_cast<uint32_t>(Y);
    return static_cast<int>(hash);
}

std::string Coords::ToString() const { return "[" + std::to_string(X) + "," + std::to_string(Y) + "]"; }

static bool ParseInt(std::string_view text, int& value) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(blanks);
    if (first == std::string_view::npos) return false;
    text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
    // from_chars takes a minus but no plus, so one plus is cut off first. In "+-5" it stays and
    // the parse fails, where cutting it would let -5 through.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

bool Coords::StringToCoords(std::string_view text, Coords& coords) {
    // A failed parse leaves [0,0] even when the first number was good, so the return value alone
    // tells it from a real [0,0].
    coords = Zero;
    const size_t first = text.find_first_not_of("[]");
    if (first == std::string_view::npos) return false;
    text = text.substr(first, text.find_last_not_of("[]") - first + 1);
    const size_t comma = text.find(',');
    if (comma == std::string_view::npos) return false;
    Coords parsed;
    // A second comma stays in the second piece and makes it no number.
    if (!ParseInt(text.substr(0, comma), parsed.X) || !ParseInt(text.substr(comma + 1), parsed.Y)) return false;
    coords = parsed;
    return true;
}

namespace CoordsHelper {

bool IsAdjacent(Coords first, Coords second) { return first.IsUnitDistanceFrom(second); }

int DistanceBetweenCoordsOnTheSameLine(Coords first, Coords second) {
    if (first.X == second.X) return std::abs(first.Y - second.Y);
    if (first.Y == second.Y) return std::abs(first.X - second.X);
    throw base::BadCall("[CoordsHelper]: Coordinates not on the same line: " + first.ToString() + " and " +
                        second.ToString());
}

CoordsList GetCoordsAround(Coords coords, int distance, bool includeCenter) {
    CoordsList around;
    // A distance of 5 gives 11 x 11 = 121 positions with the centre, which just fills the list.
    for (int x = coords.X - distance; x <= coords.X + distance; ++x)
        for (int y = coords.Y - distance; y <= coords.Y + distance; ++y)
            if (includeCenter || Coords(x, y) != coords) around.Add(Coords(x, y));
    return around;
}

}  // namespace CoordsHelper

}  // namespace Zelk
