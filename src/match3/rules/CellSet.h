#pragma once

#include "match3/rules/Coords.h"

#include <bit>
#include <cstdint>

namespace Zelk {

inline constexpr int MaxDimensionX = 11;
inline constexpr int MaxDimensionY = 11;
inline constexpr int MaxCells = MaxDimensionX * MaxDimensionY;

// A place in the board's table, row by row from the south-west corner. NoCell stands for "none".
using CellIndex = uint8_t;
inline constexpr CellIndex NoCell = 255;

constexpr bool IsOnTable(Coords c) {
    return static_cast<unsigned>(c.X) < MaxDimensionX && static_cast<unsigned>(c.Y) < MaxDimensionY;
}
constexpr CellIndex IndexOf(Coords c) {
    return IsOnTable(c) ? static_cast<CellIndex>(c.Y * MaxDimensionX + c.X) : NoCell;
}
constexpr Coords CoordsOf(CellIndex index) {
    return index == NoCell ? Coords::OutOfGrid : Coords(index % MaxDimensionX, index / MaxDimensionX);
}

// A set of board positions in two words. Positions off the table are never in it; a walk goes row by row.
class CellSet {
public:
    constexpr CellSet() = default;

    void Add(Coords c) {
        if (IsOnTable(c)) _words[IndexOf(c) >> 6] |= Bit(c);
    }
    void Remove(Coords c) {
        if (IsOnTable(c)) _words[IndexOf(c) >> 6] &= ~Bit(c);
    }
    bool Contains(Coords c) const { return IsOnTable(c) && (_words[IndexOf(c) >> 6] & Bit(c)); }
    int Count() const { return std::popcount(_words[0]) + std::popcount(_words[1]); }
    bool IsEmpty() const { return (_words[0] | _words[1]) == 0; }

    // All cells beside one of the set, E, N, W or S; some may be of the set themselves.
    CellSet Neighbors() const {
        using Bits = unsigned __int128;
        const Bits cells = Bits{_words[1]} << 64 | _words[0];
        constexpr Bits west = [] {
            Bits column = 0;
            for (int y = 0; y < MaxDimensionY; ++y) column |= Bits{1} << (y * MaxDimensionX);
            return column;
        }();
        constexpr Bits east = west << (MaxDimensionX - 1);
        const Bits all = (cells & ~east) << 1 | (cells & ~west) >> 1 | cells << MaxDimensionX | cells >> MaxDimensionX;
        const Bits onTable = all & ((Bits{1} << MaxCells) - 1);
        return {static_cast<uint64_t>(onTable), static_cast<uint64_t>(onTable >> 64)};
    }

    class Walk {
    public:
        constexpr Walk(uint64_t low, uint64_t high) : _low(low), _high(high) {}
        Coords operator*() const {
            return CoordsOf(static_cast<CellIndex>(_low ? std::countr_zero(_low) : 64 + std::countr_zero(_high)));
        }
        Walk& operator++() {
            (_low ? _low : _high) &= (_low ? _low : _high) - 1;
            return *this;
        }
        friend bool operator==(const Walk&, const Walk&) = default;

    private:
        uint64_t _low, _high;
    };
    Walk begin() const { return {_words[0], _words[1]}; }
    Walk end() const { return {0, 0}; }

    friend CellSet operator|(CellSet a, CellSet b) { return {a._words[0] | b._words[0], a._words[1] | b._words[1]}; }
    friend CellSet operator&(CellSet a, CellSet b) { return {a._words[0] & b._words[0], a._words[1] & b._words[1]}; }
    // What is in a and not in b.
    friend CellSet operator-(CellSet a, CellSet b) { return {a._words[0] & ~b._words[0], a._words[1] & ~b._words[1]}; }
    friend bool operator==(const CellSet&, const CellSet&) = default;

private:
    constexpr CellSet(uint64_t low, uint64_t high) : _words{low, high} {}
    static constexpr uint64_t Bit(Coords c) { return uint64_t{1} << (IndexOf(c) & 63); }

    uint64_t _words[2] = {};
};

}  // namespace Zelk
