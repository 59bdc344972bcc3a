#pragma once
#include <unordered_map>

#include "hud/social/UserPublicProfile.h"
#include "protocol/backend/Steals.h"

namespace Zelk {

// Somebody whom Vizo can visit, or whose mascot has been here.
struct StealPerson {
    std::string Uid, Name, Avatar, Country;
    int Trophies = 0;
};

// Whom Vizo can be sent to: those who have robbed the player, strangers, team mates, and one fake user in case there
// is nobody else.
class PreparedStealData {
public:
    explicit PreparedStealData(BCFetchStealData answer);
    void AddFriends(const std::vector<RPC::TeamMemberData>& teamMates, const std::vector<UserPublicProfile>& fakeUsers);

    // Without a uid the likeliest one: a thief, a stranger, a team mate, the fake user.
    std::optional<StealPerson> SelectTarget(const std::string& uid) const;
    std::vector<StealPerson> GetRandomInfos() const;
    std::vector<StealPerson> GetRevengeInfos() const;
    const std::vector<StealPerson>& GetFriendInfos() const { return _friends; }

    bool IsLastAttacked(const std::string& uid) const { return uid == _answer.LastAttackedUid; }
    bool IsLockedFriend(const std::string& uid) const;
    const BCStealDto* StolenFromMe(const std::string& uid) const;  // their latest theft, or null
    std::string GetLastSeenStatusText(const std::string& uid, ILocalizationManager& localization) const;

private:
    std::optional<StealPerson> SelectDefaultTarget() const;
    StealPerson Thief(size_t index) const;
    bool IsStranger(const std::string& uid) const {
        return !IsLastAttacked(uid) && !StolenFromMe(uid) && !_friendsProfiles.contains(uid);
    }

    BCFetchStealData _answer;
    std::unordered_map<std::string, StealPerson> _people;  // of two records of one uid the later
    std::unordered_map<std::string, UserPublicProfile> _friendsProfiles;
    std::vector<StealPerson> _friends;
    std::optional<StealPerson> _fakeUser;
};

}  // namespace Zelk
