#pragma once

#include "match3/rules/CardinalDirections.h"
#include "match3/rules/TileVocabulary.h"

namespace Zelk {

ENUM_OF(uint8_t, PlayerInputType, None, Swap, Item, Tap, DTap)

// The one thing that starts a turn. Made by the functions below, one for each kind.
struct PlayerInput {
    PlayerInputType Type = PlayerInputType::None;
    BoosterItem Item = BoosterItem::None;
    Coords First;   // the tapped cell, the first cell of a pair, or the cell an item is used on
    Coords Second;  // of a pair
    SimplifiedDirections Direction = SimplifiedDirections::Horizontal;  // of a line breaker to create
    float Percent = 0;                                                  // of the cells that rain strikes

    // The cells that the player has touched on the board.
    FixedList<Coords, 2> AffectedCoordinates() const;
    // A booster placed before play is no move: the level goes on without its end-of-move handling.
    bool ShouldEndSimulation() const;
    std::string ToString() const;

    friend bool operator==(const PlayerInput&, const PlayerInput&) = default;
};

// Settles a new board.
inline PlayerInput PlayerInputNone() { return {}; }
inline PlayerInput PlayerInputSwap(Coords first, Coords second) {
    return {.Type = PlayerInputType::Swap, .First = first, .Second = second};
}
// With the neighbour on the way to the second position, which lies in the same row or column.
PlayerInput CreateBasedOnDirection(Coords first, Coords towards);
inline PlayerInput PlayerInputSingleTap(Coords target) { return {.Type = PlayerInputType::Tap, .First = target}; }
inline PlayerInput PlayerInputDoubleTap(Coords target) { return {.Type = PlayerInputType::DTap, .First = target}; }

inline PlayerInput PlayerInputItemReshuffle() {
    return {.Type = PlayerInputType::Item, .Item = BoosterItem::Reshuffle};
}
inline PlayerInput PlayerInputItemRain(float percent) {
    return {.Type = PlayerInputType::Item, .Item = BoosterItem::Rain, .Percent = percent};
}
// Shovel, Vertical, Horizontal, Balloon, and the boosters to create but for line breakers.
inline PlayerInput PlayerInputItemSingleCell(BoosterItem item, Coords target) {
    return {.Type = PlayerInputType::Item, .Item = item, .First = target};
}
inline PlayerInput PlayerInputItemCreateLineBreaker(Coords target, SimplifiedDirections direction,
                                                    bool isButler = false) {
    const BoosterItem item = isButler ? BoosterItem::CreateLineBreakerButler : BoosterItem::CreateLineBreaker;
    return {.Type = PlayerInputType::Item, .Item = item, .First = target, .Direction = direction};
}
inline PlayerInput PlayerInputItemWind(Coords first, Coords second) {
    return {.Type = PlayerInputType::Item, .Item = BoosterItem::Wind, .First = first, .Second = second};
}

}  // namespace Zelk
