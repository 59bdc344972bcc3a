/*
 * Keeps contacts, achievements, gifts and high scores for the users of this device in one stored
 * record, keyed by user id. Edits go through Change, which waits for the social service, checks
 * the user, applies a function to his entry and saves. Mine and GetScoresByKey read what is in
 * memory and make no request. A gift is written into the receiver's entry, where AnswerGift finds
 * it once he is the current user.
 */
#include "services/identity/RaveCommunity.h"

#include "base/Random.h"
#include "core/device/Guid.h"

namespace Zelk {

DESCRIBE(RaveGift, FIELD(giftId), FIELD(giftTypeKey), FIELD(senderRaveId), FIELD(isRequest));
DESCRIBE(RaveMember, FIELD(contacts), FIELD(achievements), FIELD(gifts), FIELD(highScores));
DESCRIBE(RaveMembers, FIELD(byRaveId));

static void AddOnce(std::vector<std::string>& list, const std::string& entry) {
    if (std::ranges::count(list, entry) == 0) list.push_back(entry);
}

RaveCommunity::RaveCommunity(const IContext& context)
    : _context(&context), _rave(context.Resolve<VantorRave>()), _social(context.Resolve<RaveSocial>()) {
    _members.Load(context, "community");
}

RaveMember RaveCommunity::Mine() const {
    // Find adds no entry, so a user without one reads as an empty member. The result is a copy,
    // and changing it stores nothing.
    const RaveMember* mine = _members->byRaveId.Find(_rave->currentRaveId());
    return mine ? *mine : RaveMember();
}

base::Async<> RaveCommunity::Change(std::string raveId, std::function<void(RaveMember&)> change) {
    co_await ReachSocialService();
    // Has to come before the brackets below, which would add an entry for an unknown id. A change
    // that throws skips the saving.
    if (!_social->GetUserById(raveId)) throw base::NotFound("there is no such user");
    change(_members->byRaveId[raveId]);
    _members.Save();
}

base::Async<> RaveCommunity::AddContact(std::string raveId) {
    return Change(_rave->currentRaveId(), [this, raveId](RaveMember& me) {
        if (!_social->GetUserById(raveId)) throw base::NotFound("there is no such user");
        AddOnce(me.contacts, raveId);
    });
}

base::Async<> RaveCommunity::DeleteContact(std::string raveId) {
    return Change(_rave->currentRaveId(), [raveId](RaveMember& me) { std::erase(me.contacts, raveId); });
}

base::Async<> RaveCommunity::AttemptGetFriends(std::string pluginKeyName) {
    return Change(_rave->currentRaveId(), [this, pluginKeyName](RaveMember& me) {
        for (const RaveUser& account : _rave->Accounts()) {
            const bool hasSource = std::ranges::count(account.sources, pluginKeyName) > 0;
            if (hasSource && account.raveId != _rave->currentRaveId()) AddOnce(me.contacts, account.raveId);
        }
    });
}

base::Async<std::vector<RaveUser>> RaveCommunity::FetchRandomUsersForApplication(bool excludeContacts, size_t limit) {
    co_await ReachSocialService();
    std::vector<std::string> excluded = excludeContacts ? Mine().contacts : std::vector<std::string>();
    excluded.push_back(_rave->currentRaveId());
    // A copy, which is thinned out below: with five users left and a limit of two, three are
    // dropped at random and the others keep their order. With no more users than the limit, all
    // stay.
    std::vector<RaveUser> users = _rave->Accounts();
    std::erase_if(users, [&](const RaveUser& user) { return std::ranges::count(excluded, user.raveId) > 0; });
    while (users.size() > limit) users.erase(users.begin() + base::Random::Shared().Range(0, int(users.size())));
    co_return users;
}

base::Async<ShareResult> RaveCommunity::Post(std::string text, std::string imageUrl) {
    return _context->Resolve<DeviceSharing>()->Share({.text = std::move(text), .url = std::move(imageUrl)});
}

base::Async<> RaveCommunity::UnlockAchievement(std::string key) {
    return Change(_rave->currentRaveId(), [key](RaveMember& me) { AddOnce(me.achievements, key); });
}

base::Async<> RaveCommunity::SendGift(std::string giftTypeKey, std::string raveId, bool isRequest) {
    const RaveGift gift{NewGuid(), giftTypeKey, _rave->currentRaveId(), isRequest};
    return Change(raveId, [gift](RaveMember& receiver) { receiver.gifts.push_back(gift); });
}

base::Async<> RaveCommunity::AnswerGift(std::string giftId, bool accept) {
    // A copy, so that the gift found in it outlives the waiting below, whatever happens to the
    // stored list meanwhile.
    const std::vector<RaveGift> gifts = Mine().gifts;
    const auto gift = std::ranges::find(gifts, giftId, &RaveGift::giftId);
    if (gift == gifts.end()) throw base::NotFound("there is no such gift");
    // The gift goes out before the request is removed: if sending throws, the request is still
    // there to be answered again.
    if (accept && gift->isRequest) co_await SendGift(gift->giftTypeKey, gift->senderRaveId);
    const auto removing = Change(_rave->currentRaveId(), [giftId](RaveMember& me) {
        std::erase_if(me.gifts, [&](const RaveGift& waiting) { return waiting.giftId == giftId; });
    });
    co_await removing;
}

base::Async<> RaveCommunity::SubmitScoreByKey(std::string leaderboardKey, float score) {
    return Change(_rave->currentRaveId(), [leaderboardKey, score](RaveMember& me) {
        // The first score counts whatever it is, later ones only if they are higher: after 120, a
        // 100 changes nothing and a 150 takes its place.
        const float* best = me.highScores.Find(leaderboardKey);
        if (!best || score > *best) me.highScores[leaderboardKey] = score;
    });
}

std::vector<RaveScore> RaveCommunity::GetScoresByKey(const std::string& leaderboardKey, bool friendsOnly) const {
    std::vector<std::string> friends = Mine().contacts;
    friends.push_back(_rave->currentRaveId());
    std::vector<RaveScore> scores;
    for (const auto& [raveId, member] : _members->byRaveId) {
        const float* score = member.highScores.Find(leaderboardKey);
        if (score && (!friendsOnly || std::ranges::count(friends, raveId) > 0)) scores.push_back({*score, 0, raveId});
    }
    // Equal scores keep the order of the record and still get places of their own: 50, 50 and 30
    // become 1, 2 and 3. With friendsOnly, places count among the contacts and the user himself.
    std::ranges::stable_sort(scores, std::greater(), &RaveScore::score);
    for (int index = 0; index < std::ssize(scores); index++) scores[index].position = index + 1;
    return scores;
}

}  // namespace Zelk
