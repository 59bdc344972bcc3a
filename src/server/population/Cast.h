#pragma once

#include "base/Random.h"
#include "server/Call.h"

namespace Zelk::server {

// What never changes about a made-up player.
struct MadeUpPlayer {
    std::string profileId, name, picture, country;
    std::string teamId;  // may be empty
    uint64_t seed = 0;
    double pace = 0;       // wins a day
    double headStart = 0;  // from 0 to 1: how much of the game was behind them when the server was founded
};

struct MadeUpTeam {
    DESCRIBED;
    std::string name, description, icon, country;
    int requiredLevel = 0, size = 0;

    std::string id;
    std::vector<std::string> members;  // the owner, then two admins, then the rest
};

// content/settings/Population.json
struct PopulationSettings {
    DESCRIBED;
    int players = 0;
    base::OrderedMap<std::string, int> countries;                        // how common each is
    base::OrderedMap<std::string, std::vector<std::string>> givenNames;  // by country; "" for all others
    std::vector<MadeUpTeam> teams;
};

// Who the made-up players and teams are. It follows from the seed alone; Population tells what they do.
class Cast {
public:
    // Besides those of the world, each country has so many that appear only on its own leaderboard.
    static constexpr int localsOfCountry = 100;

    explicit Cast(Call& call);

    const std::vector<MadeUpPlayer>& Players() const { return _players; }
    const std::vector<MadeUpTeam>& Teams() const { return _settings.teams; }
    // None unless `country` is two capital letters.
    std::vector<MadeUpPlayer> LocalsOf(const std::string& country) const;
    std::optional<MadeUpPlayer> Find(std::string_view profileId) const;

    // The same numbers for the same key.
    base::Random DiceFor(std::string_view key) const;

private:
    MadeUpPlayer Invent(std::string profileId, std::string country) const;
    std::string InventName(const std::string& country, base::Random& dice) const;
    std::string DrawCountry(base::Random& dice) const;

    uint64_t _seed;
    PopulationSettings _settings;
    std::vector<std::string> _firstWords, _secondWords;
    std::vector<MadeUpPlayer> _players;
    std::unordered_map<std::string, size_t> _places;  // in _players, by profile id
};

}  // namespace Zelk::server
