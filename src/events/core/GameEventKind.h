#pragma once

#include "base/Registry.h"
#include "config/tables/GameEventGameplayType.h"
#include "core/context/IContext.h"

// Makes the rows of GameEventConfig with that GameplayType into events of a class, which is constructed from
// (row, manager), or from (row, manager, former) where it wants the object that it replaces; that may be null:
//
//     GAME_EVENT_KIND(Collection, CollectionGameEvent);                        // beside the event
//     GAME_EVENT_FLOW(Collection, CollectionGameEventFlow);                    // beside its windows
//     GAME_EVENT_HOOK(Collection, DailyCollectGameEventMatch3Manager);         // beside its part in levels
#define GAME_EVENT_KIND(Type, Class) \
    REGISTER(::Zelk::GameEventKind, ::base::ToText(::Zelk::GameEventGameplayType::Type), {::Zelk::MakeGameEvent<Class>})

namespace Zelk {

class GameEventBase;
class GameEventManager;
struct GameEventConfig;

struct GameEventKind {
    std::shared_ptr<GameEventBase> (*make)(std::shared_ptr<const GameEventConfig> row, GameEventManager& manager,
                                           GameEventBase* former);
};

template <class Class>
std::shared_ptr<GameEventBase> MakeGameEvent(std::shared_ptr<const GameEventConfig> row, GameEventManager& manager,
                                             GameEventBase* former) {
    if constexpr (std::is_constructible_v<Class, decltype(row), GameEventManager&, GameEventBase*>) {
        return std::make_shared<Class>(std::move(row), manager, former);
    } else {
        return std::make_shared<Class>(std::move(row), manager);
    }
}

}  // namespace Zelk
