#pragma once

#include "match3/rules/Grid.h"

#include <optional>

namespace Zelk {

// Boosters that the game places by itself. The tiles come with actions of their own.

struct ActionPlaceBooster {
    SmallCoords CellPos;
    int Index;  // in the list of boosters that wait
    BoosterItem Item;
    bool IsButlerBoost;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(CellPos); }
};

struct ActionButlerGiftIntro {
    CellSet ButlerBoostCoords;

    void AddAffectedCoords(CellSet& coords) const { coords = coords | ButlerBoostCoords; }
};

struct ActionSuperBoostTitle {};

// At the end of a won level; without a cell there was no room for its colour bomb.
struct ActionUseSuperBoost {
    std::optional<SmallCoords> Coords;
};

}  // namespace Zelk
