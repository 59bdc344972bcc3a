#pragma once

#include "base/Object.h"
#include "level/modals/OutOfMovesContentData.h"

#include <vector>

namespace Zelk {

// What runs beside the levels and has something at stake in them: a race, a streak, a collection.
class IGameEventMatch3Manager {
public:
    virtual ~IGameEventMatch3Manager() = default;
    virtual void ProcessOnFirstMove() = 0;  // from now on there is something to lose
    virtual void ProcessOnLevelWin() = 0;
    virtual void ProcessOnLevelLose() = 0;
    virtual void ProcessOnExit(bool wasStarted) = 0;  // the attempt does not count
    // What giving up now would cost.
    virtual void AddLosses(OutOfMovesContentData& data) const = 0;
};

// All of them. Whoever runs events registers one in the game's context; without that a level has an empty one.
struct GameEventMatch3ManagersCollection : base::Service {
    std::vector<base::Ref<IGameEventMatch3Manager>> Managers;

    template <class Method, class... Args>
    void Tell(Method method, Args&&... args) const {
        for (const auto& manager : Managers) {
            if (manager) (*manager.*method)(args...);
        }
    }
};

}  // namespace Zelk
