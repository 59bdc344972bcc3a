/*
 * Gives typed access to what events store in a player's record. The states of events are handled
 * by the base class; leagues and lasting integers share one table from string to int, told apart
 * by their keys. Reading a missing entry yields a default and adds nothing to the table. The proxy
 * holds a reference into the record, so it must not outlive it.
 */
#pragma once

#include "hud/competition/League.h"
#include "player/StateProxies.h"
#include "player/schema/PBPlayer.h"

namespace Zelk {

// What the events keep in the player's record: a state for each one that runs, and numbers that outlive them. Make one
// where it is needed and keep none. Nothing here saves.
class GameEventStateProxy : public GenericEventStateProxy<PBGame::PBGameEventState> {
public:
    explicit GameEventStateProxy(PBGame::PBPlayer& record)
        : GenericEventStateProxy(record.GameEventStates), _values(record.GameEventPersistentState->ValuesTable) {}

    League GetCurrentLeague(const std::string& eventUid) const { return LeagueAt(CurrentKey(eventUid)); }
    void SetCurrentLeague(const std::string& eventUid, League league) { _values[CurrentKey(eventUid)] = int(league); }
    // An event without an entry reads as Silver, so its first promotion stores the league after
    // Silver. Fire is the ceiling, and the best league is not touched here.
    void PromoteCurrentLeague(const std::string& eventUid) {
        const League league = GetCurrentLeague(eventUid);
        if (league < League::Fire) SetCurrentLeague(eventUid, League(int(league) + 1));
    }
    // Silver is the floor; at Silver nothing is written.
    void DemoteCurrentLeauge(const std::string& eventUid) {
        const League league = GetCurrentLeague(eventUid);
        if (league > League::Silver) SetCurrentLeague(eventUid, League(int(league) - 1));
    }
    void GoToStartLeague(const std::string& eventUid) {
        // Only an existing entry is reset. A missing one already reads as Silver, and stays
        // missing.
        if (_values.contains(CurrentKey(eventUid))) SetCurrentLeague(eventUid, League::Silver);
    }

    League GetBestLeague(const std::string& eventUid) const { return LeagueAt(BestKey(eventUid)); }
    // It never falls.
    void SetBestLeague(const std::string& eventUid, League league) {
        const int* best = _values.Find(BestKey(eventUid));
        // The first call stores any league, Silver included; later ones only a higher number.
        if (!best || *best < int(league)) _values[BestKey(eventUid)] = int(league);
    }

    // -1 if there is none.
    int GetPersistentInteger(const std::string& key) const {
        const int* value = _values.Find(key);
        return value ? *value : -1;
    }
    // Keys share the table with the leagues, so one must not equal "Current_League_" or
    // "Best_League_" followed by an event's uid.
    void SetPersistentInteger(const std::string& key, int value) { _values[key] = value; }

private:
    static std::string CurrentKey(const std::string& eventUid) { return "Current_League_" + eventUid; }
    static std::string BestKey(const std::string& eventUid) { return "Best_League_" + eventUid; }
    League LeagueAt(const std::string& key) const {
        const int* value = _values.Find(key);
        return value ? League(*value) : League::Silver;
    }

    base::OrderedMap<std::string, int>& _values;
};

}  // namespace Zelk
