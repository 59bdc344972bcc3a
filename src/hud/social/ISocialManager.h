#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "player/database/TeamData.h"

namespace Zelk {

// How something that was asked of the team has ended.
struct SocialResult {
    bool succeeded = true;
    std::string errorKey = {};  // the id of a text for the player; some failures have none

    static SocialResult Failure(std::string errorKey) { return {false, std::move(errorKey)}; }
    explicit operator bool() const { return succeeded; }
};

// The player's team, for the features that lie beside social/teams. IAccountManager::TeamChanged tells when the player
// joins or leaves one.
class ISocialManager {
public:
    virtual ~ISocialManager() = default;

    virtual bool IsSocialUnlocked() const = 0;

    virtual const RPC::TeamData* CurrentTeam() const = 0;            // null without one; good until the profile changes
    virtual std::vector<RPC::TeamMemberData> TeamMates() const = 0;  // without the player
    virtual bool IsTeamMate(std::string_view uid) const = 0;
    virtual base::Async<> FetchTeamData() = 0;  // also by itself, once a minute
    base::Event<> CurrentTeamFetched;           // after each fetch, and after each change that the player has made

    // Done when the player has closed the window, also if he has been to the store meanwhile.
    virtual base::Async<> ShowSocialModal(bool fromTeamEvent = false) = 0;
    virtual void HideSocialModal() = 0;

    virtual bool CanAskForLives() const = 0;
    virtual double GetRemainingTimeToAskLives() const = 0;  // seconds; negative once the wait is over
    virtual base::Async<SocialResult> AskForLives() = 0;

    // Calls the whole team to the running co-op event, by a message in the chat.
    virtual bool CanNudgeTeamCoop() const = 0;
    virtual double GetRemainingTimeToNudgeTeamEvent() const = 0;
    virtual base::Async<SocialResult> NudgeTeamCoop() = 0;
};

}  // namespace Zelk
