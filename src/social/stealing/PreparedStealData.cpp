/*
 * Turns the backend's answer, the team mates and the fake users into the people whom Vizo can
 * visit. The constructor enters thieves and random targets, and AddFriends then adds team mates
 * and one fake user, so lookups by uid find all of them. The lists for display and the default
 * choice leave out the last victim, except that the list of friends is complete and the fake user
 * is not checked.
 */
#include "social/stealing/PreparedStealData.h"

#include <algorithm>

#include "base/Random.h"
#include "core/log/BDebug.h"
#include "core/text/StringHash.h"

namespace Zelk {

static StealPerson PersonOf(const BCSocialUserInfo& user) {
    return {user.ProfileId, user.PlayerName, user.PictureUrl, user.CountryCode, user.Trophies()};
}

static StealPerson PersonOf(const UserPublicProfile& profile, int trophies) {
    return {profile.Uid(), profile.Name(), profile.Avatar(), profile.Country(), trophies};
}

// Below 100, and always the same for a name.
static int FakeTrophiesOf(const std::string& name) {
    // Widened before std::abs, as the smallest int has no positive counterpart in an int. The loop
    // then drops the last digits: -48213 becomes 48213, 4821, 482 and at last 48.
    int64_t trophies = std::abs(int64_t(StringHash(name)));
    while (trophies >= 100) trophies /= 10;
    return int(trophies);
}

PreparedStealData::PreparedStealData(BCFetchStealData answer) : _answer(std::move(answer)) {
    // Must come before the first call of Thief, which reads both lists at one index. With three
    // thefts and two trophy counts, the third thief gets 0.
    _answer.RevengeCandidateTrophies.resize(_answer.RevengeCandidates.size());
    for (size_t i = 0; i < _answer.RevengeCandidates.size(); i++) _people[Thief(i).Uid] = Thief(i);
    for (const BCSocialUserInfo& user : _answer.RandomTargets) _people[user.ProfileId] = PersonOf(user);
}

StealPerson PreparedStealData::Thief(size_t index) const {
    const BCStealDto& theft = _answer.RevengeCandidates[index];
    return {theft.ThiefUid, theft.ThiefName, theft.ThiefAvatar, theft.ThiefCountry,
            _answer.RevengeCandidateTrophies[index]};
}

void PreparedStealData::AddFriends(const std::vector<RPC::TeamMemberData>& teamMates,
                                   const std::vector<UserPublicProfile>& fakeUsers) {
    for (const RPC::TeamMemberData& mate : teamMates) {
        UserPublicProfile profile(mate);
        profile.SetLastActiveTimeStamp(int(mate.LastActivityTimestamp));
        _friendsProfiles[profile.Uid()] = profile;
        _people[profile.Uid()] = _friends.emplace_back(PersonOf(profile, mate.Trophies));
    }
    // Without fake users _fakeUser stays empty, and SelectDefaultTarget may then find nobody.
    if (fakeUsers.empty()) return;
    const UserPublicProfile& fake = fakeUsers[size_t(base::Random().Range(0, int(fakeUsers.size())))];
    _people[fake.Uid()] = _fakeUser.emplace(PersonOf(fake, FakeTrophiesOf(fake.Name())));
}

std::optional<StealPerson> PreparedStealData::SelectTarget(const std::string& uid) const {
    if (uid.empty()) return SelectDefaultTarget();
    const auto person = _people.find(uid);
    // An unknown uid gives nothing and does not fall back to the default target.
    return person == _people.end() ? std::nullopt : std::optional(person->second);
}

std::optional<StealPerson> PreparedStealData::SelectDefaultTarget() const {
    // Takes the first thief in the backend's order who was not the last victim. If A robbed the
    // player, then B, and A was attacked last, B is chosen.
    for (size_t i = 0; i < _answer.RevengeCandidates.size(); i++) {
        if (!IsLastAttacked(_answer.RevengeCandidates[i].ThiefUid)) return Thief(i);
    }
    for (const BCSocialUserInfo& user : _answer.RandomTargets) {
        if (IsStranger(user.ProfileId)) return PersonOf(user);
    }
    for (const StealPerson& mate : _friends) {
        // Locked friends are left out here, though GetFriendInfos still lists them.
        if (!IsLastAttacked(mate.Uid) && !IsLockedFriend(mate.Uid)) return mate;
    }
    if (!_fakeUser) {
        BDebug::LogError(LogCat::General, "Revenge candidates are {}; random targets are {}",
                         _answer.RevengeCandidates.empty() ? "empty" : "fine",
                         _answer.RandomTargets.empty() ? "empty" : "fine");
    }
    return _fakeUser;
}

std::vector<StealPerson> PreparedStealData::GetRandomInfos() const {
    std::vector<StealPerson> strangers;
    // The fake user stands in only when the backend sent no targets, not when all those sent are
    // filtered out.
    if (_answer.RandomTargets.empty() && _fakeUser) strangers.push_back(*_fakeUser);
    for (const BCSocialUserInfo& user : _answer.RandomTargets) {
        // The constructor entered every random target and nothing is ever removed, so at() finds
        // each.
        if (IsStranger(user.ProfileId)) strangers.push_back(_people.at(user.ProfileId));
    }
    return strangers;
}

std::vector<StealPerson> PreparedStealData::GetRevengeInfos() const {
    std::vector<StealPerson> thieves;
    for (const BCStealDto& theft : _answer.RevengeCandidates) {
        if (!IsLastAttacked(theft.ThiefUid)) thieves.push_back(_people.at(theft.ThiefUid));
    }
    return thieves;
}

bool PreparedStealData::IsLockedFriend(const std::string& uid) const {
    return std::ranges::find(_answer.LockedFriends, uid) != _answer.LockedFriends.end();
}

const BCStealDto* PreparedStealData::StolenFromMe(const std::string& uid) const {
    const auto& thefts = _answer.RevengeCandidates;
    // Searched from the back, as later thefts stand further back. The pointer leads into _answer
    // and is valid only as long as this object.
    const auto theft =
        std::find_if(thefts.rbegin(), thefts.rend(), [&](const auto& one) { return one.ThiefUid == uid; });
    return theft == thefts.rend() ? nullptr : &*theft;
}

std::string PreparedStealData::GetLastSeenStatusText(const std::string& uid, ILocalizationManager& localization) const {
    // Only team mates have a profile here; for anybody else the text is empty.
    const auto profile = _friendsProfiles.find(uid);
    return profile == _friendsProfiles.end() ? "" : profile->second.GetLastSeenStatusText(localization);
}

}  // namespace Zelk
