#pragma once

#include "events/collect/CollectionGameEvent.h"
#include "events/collect/CompletionGameEvent.h"
#include "events/core/GameEventManager.h"
#include "level/LevelFixture.h"

namespace Zelk {

class EventsFixture : public LevelFixture {
protected:
    GameEventManager& Events() { return *Service<GameEventManager>(); }
    CollectionGameEvent& Collection() { return *Events().FindGameEventByUid<CollectionGameEvent>("dailycollect"); }
    // Whichever of the two has its turn.
    CompletionGameEvent& Completion() {
        auto* koalas = Events().FindGameEventByUid<CompletionGameEvent>("koalas");
        return koalas->ActiveTimeNow() ? *koalas : *Events().FindGameEventByUid<CompletionGameEvent>("oceanleague");
    }
    // Without a frame in between, as if the game had been closed.
    void Pass(std::chrono::hours time) {
        base::Clock::SetServerTime(base::Clock::ServerNow() + time);
        for (int step = 0; step < 2; step++) Events().ProcessEventStates();  // one releases, the next launches
    }
};

}  // namespace Zelk
