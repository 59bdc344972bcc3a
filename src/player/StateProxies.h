#pragma once

#include "base/OrderedMap.h"
#include "core/log/BDebug.h"
#include "player/schema/GameEventRecords.h"

// Narrow views of the player's record. Make one where it is needed and keep none, for the record may be replaced:
//
//     GenericEventStateProxy(player->PlayerDO().RaceEventStates).CreateEventState(uid);
namespace Zelk {

// The team that the player was in before, for the report of a change.
class TeamDataCacheProxy {
public:
    explicit TeamDataCacheProxy(std::optional<PBGame::TeamDataCacheState>& cache)
        : _cache(cache ? *cache : cache.emplace()) {}

    // A template, since a team's record belongs to the protocol, which lies above the player.
    template <class TeamData>
    void UpdatePrevTeamData(const TeamData& team) {
        _cache.LastTeamUid = team.TeamUid;
        _cache.LastTeamName = team.Name;
        _cache.LastTeamSize = int(team.Members.size());
    }
    const PBGame::TeamDataCacheState* GetPrevTeamData() const {
        return _cache.LastTeamUid.IsEmpty() ? nullptr : &_cache;
    }

private:
    PBGame::TeamDataCacheState& _cache;
};

// The saved states of one kind of event, by the events' uids.
template <class T>
class GenericEventStateProxy {
public:
    using StateMap = base::OrderedMap<std::string, std::shared_ptr<T>>;
    explicit GenericEventStateProxy(base::OrderedMap<std::string, std::shared_ptr<T>>& states) : _states(states) {}

    const StateMap& States() const { return _states; }
    std::shared_ptr<T> GetEventState(std::string_view uid) const {
        const auto* state = _states.Find(uid);
        return state ? *state : nullptr;
    }
    // Null, and logged, if there is one already.
    std::shared_ptr<T> CreateEventState(const std::string& uid) {
        if (!_states.contains(uid)) return _states[uid] = std::make_shared<T>();
        BDebug::LogError(LogCat::General, "Game event state {} already exist", uid);
        return nullptr;
    }
    void ReleaseEventState(std::string_view uid) { _states.erase(uid); }
    // Drops the states of events that have no row in that table.
    template <class Table>
    void ReleaseGarbageGameEventStates(const Table& existingEvents) {
        std::vector<std::string> gone;
        for (const auto& [uid, state] : _states) {
            if (!existingEvents.Get(uid)) gone.push_back(uid);
        }
        for (const std::string& uid : gone) _states.erase(uid);
    }

private:
    StateMap& _states;
};

}  // namespace Zelk
