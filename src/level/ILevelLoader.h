#pragma once

#include "base/Async.h"
#include "level/Level.h"

namespace Zelk {

// Makes levels from their tables and files.
class ILevelLoader {
public:
    virtual ~ILevelLoader() = default;
    // The level as the player would play it now. Throws NotFound if there is none.
    virtual LevelRemoteData StartDataOf(const std::string& levelUid) = 0;
    // With the rows as they are now, which may be newer than the data's. Throws NotFound if its file is missing. Doing
    // it twice is cheap.
    virtual base::Async<std::shared_ptr<Level>> LoadLevel(LevelRemoteData data) = 0;
    // For its turns.
    virtual std::shared_ptr<const SimulationSettings> Settings() = 0;
};

}  // namespace Zelk
