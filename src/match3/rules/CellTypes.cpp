/*
 * Maps each side of a cell to its slot in the wall counts and back; the two switches mirror each
 * other, so a slot changed in one must change in the other.
 */
#include "match3/rules/CellTypes.h"

namespace Zelk {

int DestructibleWalls::CardinalToIndex(CardinalDirections direction) {
    switch (direction) {
    case CardinalDirections::E:
        return 1;
    case CardinalDirections::W:
        return 2;
    case CardinalDirections::S:
        return 3;
    default:
        return 0;
    }
}

CardinalDirections DestructibleWalls::IndexToCardinal(int index) {
    switch (index) {
    case 1:
        return CardinalDirections::E;
    case 2:
        return CardinalDirections::W;
    case 3:
        return CardinalDirections::S;
    default:
        return CardinalDirections::N;
    }
}

}  // namespace Zelk
