#pragma once

#include "base/Event.h"
#include "player/IPlayerKeeper.h"
#include "player/profile/Profile.h"

namespace Zelk {

struct BCAdminGift;
struct BCEntity;
struct BCUserGameEventData;
struct BCUserRaceData;

// What the operators have given this player so far, by currency.
using AdminGiftTotals = base::OrderedMap<std::string, int>;

// Which question of the day the game server has chosen.
struct TriviaFromServer {
    std::string CurrentTrivia;
    bool ResetTrivia = false;
};

// Who is playing: the player's record, the public profile, and what the servers have told about both. A login may come
// before a feature's service is made, so a feature reads the last data when it starts, and listens from then on.
class IAccountManager : public IPlayerKeeper {
public:
    // --- The profile ---
    virtual Zelk::Profile& Profile() const = 0;
    // An empty text keeps what there is.
    virtual void ChangeNameAndAvatar(std::string newAvatar, std::string newDisplayName) = 0;
    virtual void UpdateRemoteUserProfileIfNeeded() = 0;
    virtual void IncrementHelpCount(int amount) = 0;
    virtual void ResetHelpCount() = 0;
    base::Event<> OnAvatarChanged;
    base::Event<const std::vector<BCEntity>&> StealFetchUpdate;  // the steals that come with the reply to a profile

    // --- The team ---
    bool IsInTeam() const { return Profile().CurrentTeam(); }
    // With whatever the server says of the player's team; nothing for none.
    virtual void SetTeamData(std::optional<RPC::TeamData> teamData, bool lastSocialModalOpening) = 0;
    base::Event<> TeamChanged;  // joined, changed, left or removed
    // The name of a team that the player has lost without having been told; empty if there is none.
    virtual const std::string& LostTeam() const = 0;
    virtual void ForgetLostTeam() = 0;

    // --- The login ---
    // False if it failed; it is then sent again when the connection returns.
    virtual base::Async<bool> SendLoginCommand(bool applyChangesImmediately) = 0;
    virtual bool IsLoggedIn() const = 0;  // the player's services are made, with or without a server
    base::Event<> Authenticated;          // after all of the events below

    virtual const std::vector<BCUserRaceData>& LastRaceEventData() const = 0;
    base::Event<const std::vector<BCUserRaceData>&> RemoteRaceEventsDataUpdated;
    virtual const std::vector<BCUserGameEventData>& LastGameEventData() const = 0;
    base::Event<const std::vector<BCUserGameEventData>&> RemoteEventsDataUpdated;
    // Asks for that event again. True if its entry in LastGameEventData is new afterwards.
    virtual base::Async<bool> UpdateLastGameEventDataFor(std::string eventId) = 0;
    virtual const AdminGiftTotals& LastAdminGifts() const = 0;              // also with the reply to each save
    virtual const std::vector<BCAdminGift>& LastAdminGiftList() const = 0;  // what they are made of
    base::Event<const AdminGiftTotals&> AdminGiftsUpdated;
    virtual const std::optional<TriviaFromServer>& LastTrivia() const = 0;  // when the game comes back to the front
    base::Event<const TriviaFromServer&> TriviaUpdated;
    virtual std::string VantorBucketId() const = 0;

    // --- The server's save ---
    virtual bool RemoteProgressSelected() const = 0;  // it waits for the next change of screens
    base::Event<Player&> ProfileUpdated;              // it has replaced the player, and the wallet knows

    // --- Other accounts. Each of these ends in a restart, or in ProfileProcessingStateChanged(false) ---
    virtual void LoginToPlatforms() = 0;
    virtual void LogoutFromPlatforms() = 0;
    virtual void ResetProgression() = 0;
    virtual bool IsAnyPlatformLoggedIn() const = 0;
    virtual std::vector<std::string> GetAuthSources() const = 0;
    base::Event<bool> ProfileProcessingStateChanged;
};

}  // namespace Zelk
