#pragma once

#include "base/Enum.h"
#include "base/Hold.h"

#include <array>

namespace Zelk {

ENUM(LoadPriority, Immediate, High, Medium, Low);

// How many downloads may be on the line: five of each priority, so that the background never holds up what the player
// waits for, and any number of immediate ones.
class PriorityLoader {
public:
    static constexpr size_t MaxConcurrentHandlers = 5;

    // Empty while all places of that priority are taken.
    base::Hold TryTakePlace(LoadPriority priority) {
        base::Holds& places = _places[size_t(priority)];
        const bool isFull = priority != LoadPriority::Immediate && places.Reasons().size() >= MaxConcurrentHandlers;
        return isFull ? base::Hold() : places.Take("a download");
    }

private:
    std::array<base::Holds, 4> _places;
};

}  // namespace Zelk
