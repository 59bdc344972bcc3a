/*
 * Builds a swap from a direction and answers what a finished input means for the turn: which cells
 * were touched, whether the move ends, and how it reads as text. The answers depend on Type and
 * Item alone, and the coordinates are passed on unchecked.
 */
#include "match3/rules/PlayerInput.h"

namespace Zelk {

PlayerInput CreateBasedOnDirection(Coords first, Coords towards) {
    using namespace CardinalDirectionsHelper;
    // Just the direction is taken from the second position: from (2,3) towards (6,3) the swap is
    // with (3,3).
    return PlayerInputSwap(first,
                           GoSingleCardinalDirection(first, GetCardinalDirectionInSameLineFromCoords(first, towards)));
}

FixedList<Coords, 2> PlayerInput::AffectedCoordinates() const {
    switch (Type) {
    case PlayerInputType::Swap:
        return {First, Second};
    case PlayerInputType::Tap:
    case PlayerInputType::DTap:
        return {First};
    // Items give no cells here, even those that carry a target in First.
    default:
        return {};
    }
}

bool PlayerInput::ShouldEndSimulation() const {
    constexpr BoosterItem created = BoosterItem::CreateLineBreaker | BoosterItem::CreateBomb |
                                    BoosterItem::CreateColorBomb | BoosterItem::CreatePropeller |
                                    BoosterItem::CreateLineBreakerButler | BoosterItem::CreateBombButler |
                                    BoosterItem::CreateColorBombButler | BoosterItem::CreatePropellerButler;
    // Swaps and taps carry no item, so they end the move too.
    return !HasAny(Item, created);
}

std::string PlayerInput::ToString() const {
    switch (Type) {
    case PlayerInputType::Swap:
        return "Swap: " + First.ToString() + " " + Second.ToString();
    case PlayerInputType::Item: {
        const std::string text = "Item: " + base::ToText(Item);
        // These have no target cell, so First would be meaningless in the text.
        if (Item == BoosterItem::Reshuffle || Item == BoosterItem::Rain || Item == BoosterItem::None) return text;
        return text + " " + First.ToString() + (Item == BoosterItem::Wind ? " " + Second.ToString() : "");
    }
    case PlayerInputType::None:
        return "PlayerInputNone";
    case PlayerInputType::Tap:
        return "PlayerInputSingleTap";
    default:
        return "PlayerInputDoubleTap";
    }
}

}  // namespace Zelk
