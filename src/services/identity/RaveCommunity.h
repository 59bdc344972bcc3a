#pragma once

#include "services/identity/RaveSocial.h"
#include "services/sharing/DeviceSharing.h"

namespace Zelk {

struct RaveGift {
    DESCRIBED;
    std::string giftId, giftTypeKey, senderRaveId;
    bool isRequest = false;  // the sender asks for one
};

struct RaveMember {
    DESCRIBED;
    std::vector<std::string> contacts;      // their ids
    std::vector<std::string> achievements;  // the keys of the unlocked ones
    std::vector<RaveGift> gifts;            // that wait for an answer
    base::OrderedMap<std::string, float> highScores;
};

struct RaveMembers {
    DESCRIBED;
    base::OrderedMap<std::string, RaveMember> byRaveId;
};

struct RaveScore {
    float score = 0;
    int position = 0;  // from 1
    std::string userRaveId;
};

// The social service's own contacts, achievements, gifts and leaderboards, among the users of this device. The game's
// teams and leaderboards are the backend's and have nothing to do with these. Requests throw Unavailable offline.
class RaveCommunity : public base::Object {
public:
    explicit RaveCommunity(const IContext& context);

    RaveMember Mine() const;

    base::Async<> AddContact(std::string raveId);  // NotFound for an unknown user
    base::Async<> DeleteContact(std::string raveId);
    // Makes contacts of all other accounts that sign in with this source.
    base::Async<> AttemptGetFriends(std::string pluginKeyName);
    // Of the other accounts.
    base::Async<std::vector<RaveUser>> FetchRandomUsersForApplication(bool excludeContacts, size_t limit);
    // There is no wall to post to, so it goes to the share sheet.
    base::Async<ShareResult> Post(std::string text, std::string imageUrl = {});
    base::Async<> UnlockAchievement(std::string key);

    base::Async<> SendGift(std::string giftTypeKey, std::string raveId, bool isRequest = false);
    // Either answer takes it off the list. Accepting a request sends the gift that it asks for.
    base::Async<> AnswerGift(std::string giftId, bool accept);

    base::Async<> SubmitScoreByKey(std::string leaderboardKey, float score);
    std::vector<RaveScore> GetScoresByKey(const std::string& leaderboardKey, bool friendsOnly) const;

private:
    base::Async<> Change(std::string raveId, std::function<void(RaveMember&)> change);

    base::Ref<const IContext> _context;
    base::Ref<VantorRave> _rave;
    base::Ref<RaveSocial> _social;
    PlatformRecord<RaveMembers> _members;
};

}  // namespace Zelk
