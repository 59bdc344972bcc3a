/*
 * Builds the rows of a leaderboard from unsorted players: it sorts them, gives places and rewards,
 * finds the zones, puts border rows between them and marks each player as rising, staying or
 * falling. _players keeps the plain sorted list, while _items is the same list with borders, and
 * later with the player's unsubmitted run. Indices such as _own, _firstNeutral and _firstDemoted
 * refer to _players, so they no longer fit _items once a border is in.
 */
#include "events/competition/CompetitionStandings.h"

#include <algorithm>

namespace Zelk {

// A place counted from 1, so its index in the sorted list is one less.
static constexpr int firstFirePlaceThatFalls = 10;

// Places count from 1 but rewards from 0, hence the minus one: place 1 takes reward 0.
static void GivePlace(PlayerEventLeaderboardItem& player, int place, const StandingsRules& rules) {
    player.Place = place;
    player.RewardDictionary = rules.rewards.GetEndReward(rules.league, place - 1);
}

CompetitionStandings::CompetitionStandings(std::vector<PlayerEventLeaderboardItem> players, const StandingsRules& rules)
    : _players(std::move(players)) {
    // Stable, so players with equal scores keep the order in which they came.
    std::ranges::stable_sort(_players, std::greater(), &PlayerEventLeaderboardItem::Score);
    for (int i = 0; i < Count(); i++) GivePlace(_players[size_t(i)], i + 1, rules);
    _items.assign(_players.begin(), _players.end());
    // Must be looked up before any border goes in; until then an index in _items is also one in
    // _players.
    _own = IndexOf(_items, PlayerItemType::OwnSubmitted);

    FindZones(rules);
    _isInPromotionZone = _hasTopZone && WouldBePromoted(rules);
    // After FindZones has allowed a demotion zone, a player without a submitted score counts as
    // being in it.
    _isInDemotionZone = _hasDemotionZone && (_own < 0 || (_firstDemoted >= 0 && _own >= _firstDemoted));

    if (_hasTopZone && rules.league == League::Fire) {
        InsertBorder<FireLeagueTopBorderItem>(_firstNeutral, rules.promoted);
    } else if (_hasTopZone) {
        InsertBorder<PromotionZoneBorderItem>(_firstNeutral, rules.promoted);
    }
    if (_hasDemotionZone) InsertBorder<DemotionZoneBorderItem>(_firstDemoted, rules.demoted);
    MarkZones(rules);
}

void CompetitionStandings::FindZones(const StandingsRules& rules) {
    if (!rules.isEnded) {
        _firstNeutral = rules.promoted;
        // With 50 players, 10 rising and 10 falling, index 10 is the first that stays and index 40
        // the first that falls.
        _firstDemoted = Count() - rules.demoted;
        if (rules.league == League::Fire) {
            // In a fire group of 15 with 10 to fall, 5 is raised to 9, so places 1 to 9 are
            // spared. In a group of 8 the index 9 lies outside the list and becomes -1: nobody
            // falls.
            _firstDemoted = std::max(_firstDemoted, firstFirePlaceThatFalls - 1);
            if (_firstDemoted >= Count()) _firstDemoted = -1;
        }
    } else if (Count() > rules.promoted) {
        _firstNeutral = rules.promoted;
        // After the end only one border is shown, the one that tells the player's own result. If
        // he fell, it goes right above his row: at index 30, _firstDemoted becomes 30.
        _hasDemotionZone = _own >= rules.promoted && rules.wasInDemotionZone;
        _hasTopZone = !_hasDemotionZone;
        if (_hasDemotionZone) _firstDemoted = _own;
    } else {
        // No more players than may rise, so whoever is in the list rises, and a player who is
        // missing from it falls.
        _hasTopZone = _own >= 0;
        _hasDemotionZone = _own < 0;
    }
    if (!rules.hasZones) _hasTopZone = false;
    if (!rules.hasZones || rules.league == League::Silver) _hasDemotionZone = false;
}

bool CompetitionStandings::WouldBePromoted(const StandingsRules& rules) const {
    if (_own >= 0) return _firstNeutral < 0 || _own < _firstNeutral;
    // Without a submitted score, only a local run left at the end can count. It must beat the
    // first player below the border, or the last one if the list is too short for a border:
    // against 80 points, 81 rises and 80 does not.
    if (!rules.isEnded || rules.localScore < 1) return false;
    if (_players.empty()) return true;
    const bool hasBorder = _firstNeutral >= 1 && _firstNeutral < Count();
    return (hasBorder ? _players[size_t(_firstNeutral)] : _players.back()).Score < rules.localScore;
}

template <class Border>
void CompetitionStandings::InsertBorder(int firstBelow, int numberOfPlayers) {
    if (firstBelow < 1 || _players.empty()) return _items.push_back(Border{{0, numberOfPlayers}});
    // An index past the end is cut to the last player, so the border then stands above him. His
    // score goes into the border.
    const PlayerEventLeaderboardItem& below = _players[size_t(std::min(firstBelow, Count() - 1))];
    // Searched by place and not by index, because a border inserted earlier has moved the rows
    // below it down by one.
    const auto row = std::ranges::find_if(_items, [&](const EventLeaderboardItem& item) {
        const auto* player = std::get_if<PlayerEventLeaderboardItem>(&item);
        return player && player->Place == below.Place;
    });
    _items.insert(row, Border{{below.Score, numberOfPlayers}});
}

void CompetitionStandings::AddUnsubmitted(PlayerEventLeaderboardItem own, const StandingsRules& rules, bool atTheEnd) {
    own.Type = PlayerItemType::OwnUnsubmitted;
    const int below = atTheEnd ? -1 : IndexOfFirstBelow(_items, own.Score);
    if (below >= 0) {
        // The run takes the place of the player it would push down, and the others keep theirs, so
        // two rows can show the same place. The row found must be a player, or std::get throws.
        GivePlace(own, std::get<PlayerEventLeaderboardItem>(_items[size_t(below)]).Place, rules);
        _items.emplace(_items.begin() + below, std::move(own));
    } else {
        // Below everyone it comes after the last place: 51 in a list of 50.
        GivePlace(own, _players.empty() ? PlayerEventLeaderboardItem::NoPlace : Count() + 1, rules);
        _items.emplace_back(std::move(own));
    }
    // The new row has no mark of its own yet, so the list is walked again.
    MarkZones(rules);
}

void CompetitionStandings::MarkZones(const StandingsRules& rules) {
    if (!rules.hasZones) return;
    // A list that ends in the player's demotion has no top border, and then nobody in it is marked as rising.
    const bool rises = rules.league != League::Fire && _hasTopZone;
    // One mark is carried down the list and changes at each border, so a row's mark depends only
    // on the borders above it. The fire league starts with Same, as there is no league to rise to.
    auto mark = rises ? PlayerItemChangeAttribute::Up : PlayerItemChangeAttribute::Same;
    for (EventLeaderboardItem& item : _items) {
        if (std::holds_alternative<PromotionZoneBorderItem>(item)) mark = PlayerItemChangeAttribute::Same;
        if (std::holds_alternative<DemotionZoneBorderItem>(item)) mark = PlayerItemChangeAttribute::Down;
        if (auto* player = std::get_if<PlayerEventLeaderboardItem>(&item)) player->ChangeAttribute = mark;
    }
}

}  // namespace Zelk
