#pragma once

#include "hud/competition/League.h"

#include <optional>
#include <string>

// What the passport asks of features above it. It does without each of them.
namespace Zelk {

// A timed event as its stamp shows it at this moment.
struct PassportEvent {
    struct Competition {
        std::optional<League> BestReachedLeague;  // none where there are no leagues
        int TopPlaceInFireLeague = 0;             // 0 for a player who is in another league, or has no place
        bool IsLaunched = false;
    };

    std::string DisplayName;  // the id of a text; empty for kinds that go by the passport's own name for them
    std::string OpensAfter;   // the name of a level; empty for a player who has won it
    bool ActiveTimeNow = false;
    std::string PoiEntityUid;  // empty for most
    std::optional<Competition> AsCompetition;
};

class IPassportEvents {
public:
    virtual ~IPassportEvents() = default;
    virtual std::optional<PassportEvent> FindGameEventByUid(const std::string& uid) = 0;
    virtual void ShowEvent(const std::string& uid) = 0;  // once no modal is open
};

class ICompletedSets {
public:
    virtual ~ICompletedSets() = default;
    virtual int GetCompletedSetsCount() const = 0;  // of the collection of cards
};

}  // namespace Zelk
