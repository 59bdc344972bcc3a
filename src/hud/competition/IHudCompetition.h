#pragma once

#include "engine/assets/Kinds.h"
#include "hud/badges/Notifiers.h"
#include "hud/competition/League.h"
#include "ui/views/ScreenType.h"

#include <functional>
#include <optional>

namespace Zelk {

// A league competition, as its icon shows it at this moment.
struct HudCompetition {
    std::string uid;
    League league = League::Silver;
    engine::Asset<engine::Sprite> leagueIcon;  // none: the league's usual shield
    std::function<double()> secondsLeft;
    base::Ref<INotifierStatus> notifier;
    bool isRunInDanger = false;  // it is not submitted, and the time is nearly up
    bool hasEnded = false, isReadyToQualify = false, isQualifiedToJoin = false, introductionAlreadyShown = false;
    std::optional<int> place;  // none until a score has been submitted
    int lastRankShown = 0;     // in this league
    int previousMultiplier = 1, multiplier = 1;
    bool isLastScoreAppend = false;
};

// What the competition's icon asks of the timed events. Without this service there is no such icon.
class IHudCompetition {
public:
    virtual ~IHudCompetition() = default;

    base::Event<> CompetitionChanged;  // one was launched or has expired, or the server has sent news of it

    // The foremost one that wants an icon on that screen.
    virtual std::optional<HudCompetition> GetCompetition(ScreenType screen) = 0;
    virtual void ShowCompetition(const std::string& eventUid) = 0;  // its window, in its turn
};

}  // namespace Zelk
