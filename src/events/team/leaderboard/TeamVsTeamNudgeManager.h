#pragma once

#include "base/Event.h"
#include "events/team/TeamEventManager.h"

namespace Zelk {

// Who may be nudged in a battle: no member twice within a day, and three a day in all.
class TeamVsTeamNudgeManager : public base::Service, public IContextInitializable {
public:
    static constexpr int MaxNudgesADay = 3;
    base::Event<> Changed;  // CanBeNudged may answer otherwise now

    void InitializeByContext(IContext& context) override;
    // Neither the player nor those on a rewarded place, and nobody once the battle is over.
    bool ShouldShowNudge(const std::string& eventUid, const TeamCoopLeaderboardEntryData& member) const;
    bool CanBeNudged(const std::string& eventUid, const std::string& playerId) const;
    bool IsDailyQuotaReached() const;
    base::Async<> Nudge(std::string eventUid, std::string playerId);

private:
    std::vector<double>& LastNudges() const;

    base::Ref<IContext> _context;
    base::Ref<TeamEventManager> _events;
    base::Ref<BrainCloudManager> _backend;
    int _nudgesUnderWay = 0;
};

}  // namespace Zelk
