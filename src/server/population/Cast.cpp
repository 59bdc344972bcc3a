/*
 * Invents the made-up players and teams from a seed, the settings and the game's word lists. The
 * constructor fills the teams first and then adds players without a team until the number in the
 * settings is reached. Countries are drawn from one run of dice, so changing the teams or weights
 * can shift the countries of those after them. The rest of a player comes from Invent, whose dice
 * depend on the profile id, which is how Find can rebuild a local player that is not stored.
 */
#include "server/population/Cast.h"

#include "base/Json.h"
#include "config/tables/Social.h"
#include "core/device/DefaultAvatars.h"
#include "server/tables/GameTables.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace Zelk::server {

DESCRIBE(MadeUpTeam, FIELD(name), FIELD(description), FIELD(icon), FIELD(country), FIELD(requiredLevel), FIELD(size));
DESCRIBE(PopulationSettings, FIELD(players), FIELD(countries), FIELD(givenNames), FIELD(teams));

namespace {

constexpr std::string_view localPrefix = "local-";
constexpr float shareFromCountryOfTeam = 0.7f, shareWithOwnName = 0.6f;
constexpr double slowestPace = 0.6, fastestPace = 9;

// Relies on Range leaving out its upper bound. An empty list gives an empty text without a draw.
template <class List>
std::string OneOf(const List& list, base::Random& dice) {
    return list.empty() ? std::string() : std::string(list[size_t(dice.Range(0, int(list.size())))]);
}

bool IsCountryCode(std::string_view text) {
    return text.size() == 2 && std::ranges::all_of(text, [](char letter) { return letter >= 'A' && letter <= 'Z'; });
}

// Two digits are enough for 0 to 99, as in local-US-07. Find compares with exactly this form.
std::string IdOfLocal(std::string_view country, int number) {
    return fmt::format("{}{}-{:02}", localPrefix, country, number);
}

}  // namespace

Cast::Cast(Call& call) : _seed(call.Settings().populationSeed) {
    base::FromJson(base::ReadJson(call.Options().dataFolder / "settings/Population.json"), _settings);
    const auto words = GameTables::Of(call).GetDefault<DefaultNamesConfig>();
    _firstWords = words->FirstWord;
    _secondWords = words->SecondWord;

    base::Random dice = DiceFor("countries");
    // The id is the place in _players, so it must be taken before the player is added. The
    // returned reference holds only until the next add, which may move the vector.
    const auto add = [&](std::string country) -> MadeUpPlayer& {
        const std::string profileId = fmt::format("made-up-{:04}", _players.size());
        _places[profileId] = _players.size();
        return _players.emplace_back(Invent(profileId, std::move(country)));
    };
    // Members count towards the total: with 500 players and three teams of 50, 350 more are added
    // afterwards. Should the teams alone exceed the total, they are still filled.
    for (int number = 0; MadeUpTeam & team : _settings.teams) {
        team.id = fmt::format("made-up-team-{:02}", number++);
        while (int(team.members.size()) < team.size) {
            MadeUpPlayer& member = add(dice.Chance(shareFromCountryOfTeam) ? team.country : DrawCountry(dice));
            member.teamId = team.id;
            team.members.push_back(member.profileId);
        }
    }
    while (int(_players.size()) < _settings.players) add(DrawCountry(dice));
}

base::Random Cast::DiceFor(std::string_view key) const {
    // This is FNV-1a with the seed mixed into its starting value, so another seed gives other dice
    // for every key. Letters are read as unsigned, or bytes above 127 would hash differently where
    // char is signed.
    uint64_t hash = 0xCBF29CE484222325ull ^ _seed;
    for (const unsigned char letter : key) hash = (hash ^ letter) * 0x100000001B3ull;
    return base::Random(hash);
}

std::string Cast::DrawCountry(base::Random& dice) const {
    int all = 0;
    for (const auto& [country, weight] : _settings.countries) all += weight;
    // A draw by weight. With US 5, DE 3 and FR 2 the sum is 10; a draw of 6 leaves 1 after US and
    // -2 after DE, so DE it is. "US" at the end serves an empty list.
    int drawn = dice.Range(0, all);
    for (const auto& [country, weight] : _settings.countries) {
        if ((drawn -= weight) < 0) return country;
    }
    return "US";
}

// Some have kept the name that the game gave them, and the others call themselves as people do.
std::string Cast::InventName(const std::string& country, base::Random& dice) const {
    // A country without names of its own uses the entry "". If that is missing too, the name is
    // put together from the game's words.
    const auto* names = _settings.givenNames.Find(_settings.givenNames.contains(country) ? country : "");
    if (!names || !dice.Chance(shareWithOwnName)) {
        const std::string first = OneOf(_firstWords, dice);
        return first + OneOf(_secondWords, dice);
    }
    const std::string given = OneOf(*names, dice);
    switch (dice.Range(0, 6)) {
    case 0:
        return given;
    case 1:
    case 2:
        // The string has 18 letters, matching the bound of the draw; change both together.
        return fmt::format("{} {}.", given, "ABCDFGHJKLMNPRSTVW"[dice.Range(0, 18)]);
    case 3:
        return fmt::format("{}{}", given, dice.Range(52, 100));
    case 4:
        return fmt::format("{} {}", OneOf(_firstWords, dice), given);
    default:
        return fmt::format("{} {}", given, OneOf(_secondWords, dice));
    }
}

MadeUpPlayer Cast::Invent(std::string profileId, std::string country) const {
    // The order of the draws is part of the result: name, picture, seed, keenness, experience. A
    // draw added or moved changes what comes after it for everyone.
    base::Random dice = DiceFor(profileId);
    MadeUpPlayer player{.profileId = std::move(profileId),
                        .name = InventName(country, dice),
                        .picture = OneOf(DefaultAvatars, dice),
                        .country = country,
                        .seed = dice.Next()};
    // Squares, since most people play a little and are near the beginning.
    const double keenness = dice.Range(0.0f, 1.0f), experience = dice.Range(0.0f, 1.0f);
    // A keenness of 0.5 gives 0.6 + 8.4 * 0.25 = 2.7 wins a day, and an experience of 0.5 a head
    // start of 0.325.
    player.pace = slowestPace + (fastestPace - slowestPace) * keenness * keenness;
    player.headStart = experience * (0.3 + 0.7 * experience);
    return player;
}

std::vector<MadeUpPlayer> Cast::LocalsOf(const std::string& country) const {
    std::vector<MadeUpPlayer> locals;
    if (!IsCountryCode(country)) return locals;
    for (int number = 0; number < localsOfCountry; number++)
        locals.push_back(Invent(IdOfLocal(country, number), country));
    return locals;
}

std::optional<MadeUpPlayer> Cast::Find(std::string_view profileId) const {
    if (auto place = _places.find(std::string(profileId)); place != _places.end()) return _players[place->second];
    if (!profileId.starts_with(localPrefix)) return std::nullopt;
    const std::string country(profileId.substr(localPrefix.size(), 2));
    // Tries each id that LocalsOf could give instead of reading the number, so local-US-07 is
    // found but local-US-7 is not.
    for (int number = 0; IsCountryCode(country) && number < localsOfCountry; number++) {
        if (profileId == IdOfLocal(country, number)) return Invent(std::string(profileId), country);
    }
    return std::nullopt;
}

}  // namespace Zelk::server
