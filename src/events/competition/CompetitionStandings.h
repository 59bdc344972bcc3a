#pragma once

#include "events/competition/CompetitionRewardsContainer.h"
#include "events/competition/EventLeaderboardItems.h"

namespace Zelk {

// All beside the players' scores that decides how a group's list looks.
struct StandingsRules {
    const CompetitionRewardsContainer& rewards;
    League league = League::Silver;
    int promoted = 10, demoted = -1;  // numbers of players
    bool hasZones = true;             // events with a map of their own have none
    bool isEnded = false;
    bool wasInDemotionZone = false;  // when the player last looked: after the end nobody is demoted by surprise
    int localScore = 0;              // decides after the end for a player whom the list lacks
};

// A group in the order of its scores, with the borders of its zones.
class CompetitionStandings {
public:
    // Of equal scores the one given first stays ahead.
    CompetitionStandings(std::vector<PlayerEventLeaderboardItem> players, const StandingsRules& rules);
    // Before the first row with less, whose place it shares, or else at the end.
    void AddUnsubmitted(PlayerEventLeaderboardItem own, const StandingsRules& rules, bool atTheEnd);

    const std::vector<PlayerEventLeaderboardItem>& Players() const { return _players; }
    const EventLeaderboardItems& Items() const { return _items; }
    const PlayerEventLeaderboardItem* Own() const { return _own < 0 ? nullptr : &_players[size_t(_own)]; }

    bool IsInPromotionZone() const { return _isInPromotionZone; }
    bool IsInDemotionZone() const { return _isInDemotionZone; }
    // Among the players; -1 where there is no such border.
    int GetIndexOfFirstNeutralZonePlayer() const { return _firstNeutral; }
    int GetIndexOfFirstDemotionZonePlayer() const { return _firstDemoted; }

private:
    int Count() const { return int(_players.size()); }
    void FindZones(const StandingsRules& rules);
    bool WouldBePromoted(const StandingsRules& rules) const;
    template <class Border>
    void InsertBorder(int firstBelow, int numberOfPlayers);
    void MarkZones(const StandingsRules& rules);

    std::vector<PlayerEventLeaderboardItem> _players;
    EventLeaderboardItems _items;
    int _own = -1, _firstNeutral = -1, _firstDemoted = -1;
    bool _hasTopZone = true, _hasDemotionZone = true;
    bool _isInPromotionZone = false, _isInDemotionZone = false;
};

}  // namespace Zelk
