#pragma once

#include "base/Async.h"
#include "level/Level.h"

namespace Zelk {

// Makes the level that the player would play now, from its tables, its file and his progress.
class ILevelLoader {
public:
    virtual ~ILevelLoader() = default;
    // Throws NotFound if there is no such level. Doing it twice is cheap.
    virtual base::Async<std::shared_ptr<Level>> LoadLevel(std::string levelUid) = 0;
    // For its turns.
    virtual std::shared_ptr<const SimulationSettings> Settings() = 0;
};

}  // namespace Zelk
