#pragma once

#include "server/accounts/Person.h"
#include "server/population/Habits.h"

namespace Zelk::server {

// The made-up players at the moment of a call. One population serves leaderboards, teams, races and thefts, so a name
// has the same picture and trophies everywhere. They began when the first real player came, move on while no game
// runs, and never reach the last level.
//
//     const Population population(call);
//     for (const MadeUpPlayer& rival : population.Contenders(raceId, 4, me.trophies, Pace::Of(call, me.profileId)))
//         score = Habits::WinsInContest(rival, population.DiceFor(raceId).Next(), joined, call.now);
class Population {
public:
    explicit Population(Call& call);

    // Real or made up.
    std::optional<Person> FindAnybody(std::string_view profileId) const;
    // Real and made-up ones together, those with most trophies first; of one country, if one is named.
    std::vector<Person> Best(int count, const std::string& country = {}) const;

    const std::vector<MadeUpPlayer>& Players() const { return _cast.Players(); }
    std::optional<MadeUpPlayer> Find(std::string_view profileId) const { return _cast.Find(profileId); }
    Person PersonOf(const MadeUpPlayer& player) const;
    int TrophiesOf(const MadeUpPlayer& player) const { return TrophiesAt(player, _call.now); }
    int CoinsOf(const MadeUpPlayer& player) const;  // what a thief would find today
    // So many different ones who were about that far when the server was founded. The same key and trophies give the
    // same ones at any time, so it is enough to store those two.
    std::vector<MadeUpPlayer> Rivals(std::string_view key, int count, int trophies) const;
    // Those for a contest with somebody who wins so many levels a day (server/accounts/Pace.h): a few of them play
    // about as much, and the others clearly less. `tools/rivals` tells how such contests end.
    std::vector<MadeUpPlayer> Contenders(const std::string& key, int count, int trophies, double pace) const;

    // As they were founded. Who has joined or been removed since is for the teams to keep.
    const std::vector<MadeUpTeam>& Teams() const { return _cast.Teams(); }
    const MadeUpTeam* FindTeam(std::string_view teamId) const;

    // The same numbers for the same key: for whatever else must be made up without being stored.
    base::Random DiceFor(std::string_view key) const { return _cast.DiceFor(key); }

private:
    int TrophiesAt(const MadeUpPlayer& player, base::Moment time) const;

    Call& _call;
    const Cast& _cast;
    base::Moment _founded;
    std::vector<std::string> _levels, _scenes;  // uids, in the order of the journey
};

}  // namespace Zelk::server
