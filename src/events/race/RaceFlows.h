#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "ui/modals/IModalsManager.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

class RaceEvent;

// Start offers to join; Play leads a player who has joined to the next level.
enum class RaceInfoOpeningReason { Start, Play };

struct RaceOpening {
    ShowMode mode = ShowMode::Delayed;
    RaceInfoOpeningReason reason = RaceInfoOpeningReason::Start;
    bool showHelp = false;
    std::optional<int> ownPreviousRaceRank = {};  // of the race that the player has just lost
};

// Which window a race opens, and what follows when that closes. Everything goes by the race's uid.
class RaceFlows : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // The standings, or else the invitation. False if neither can be shown.
    bool TryToShowRace(const std::string& uid, const RaceOpening& opening = {});
    void ShowRaceEventModal(const std::string& uid, ShowMode mode);
    // From the standings, and back to them unless the player goes on to a level.
    base::Async<> ExplainRace(std::string uid);

    // Without an answer to these two the player may try again. Who is refused reads why.
    base::Async<bool> Join(std::string uid);
    base::Async<bool> LeaveToStartAgain(std::string uid);
    base::Async<bool> Leave(std::string uid);  // in silence; false, too, if the races have been rebuilt meanwhile
    // Shows what joining a rush has paid, unless somebody has done so. False on a screen that has no room for it.
    base::Async<bool> ShowJoinReward(std::string uid);

    base::Async<> ClaimRewardFor(std::string uid);  // and offers the next race
    void EnterLevelFlow() const;                    // and no window that the player has left comes back

private:
    base::Async<> ShowJoinedRace(std::string uid, ShowMode mode);
    base::Async<bool> AskToJoin(std::string uid);
    void TellRefusal(const RaceEvent& race) const;
    base::Async<ModalEnd> ShowInfoModal(const RaceEvent& race, const RaceOpening& opening);

    base::Ref<IContext> _context;
};

}  // namespace Zelk
