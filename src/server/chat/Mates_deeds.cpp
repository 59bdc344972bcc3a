/*
 * Carries out the planned deeds of a team's made-up members, each at the time it was due. Do
 * settles who acts, checks that they still belong to the team, brings them online and hands over
 * to the method for the deed. That method posts in the chat, and often puts follow-ups such as
 * answers, reactions or help back into the plan, to be done by a later pass through Do. Times are
 * reckoned from _time, the moment of the deed, which can lie well before the call that carries it
 * out.
 */
#include "config/tables/Social.h"
#include "config/tables/Store.h"
#include "server/chat/Chatter.h"
#include "server/chat/Mates.h"
#include "server/population/Cast.h"
#include "server/tables/GameTables.h"
#include "server/teamevents/TeamEpisode.h"
#include "server/teams/Teams.h"

#include <unordered_set>

namespace Zelk::server {

void Mates::Do(MateDeed deed, std::string actor, const std::string& subject) {
    // A newcomer is not a member yet, so this must leave before an actor is drawn and looked up
    // among the members.
    if (deed == MateDeed::Join) return Join();
    if (deed == MateDeed::CallAgain) return;  // it was a reminder that they must not, and is over
    const bool pays = deed == MateDeed::AskForLives || deed == MateDeed::SharePurchase;
    if (pays && HavePaidForThisDay()) return;
    const bool isCall = deed == MateDeed::AskForLives || deed == MateDeed::Nudge;
    // Only a drawn actor is held to the waiting time between calls; one named in the plan is taken
    // as they are.
    if (actor.empty()) actor = isCall ? AnybodyWhoMayCall(deed) : Anybody();
    // They may have been removed since they made the plan.
    if (!_call.db.First("SELECT 1 FROM team_members WHERE profile_id = ? AND team_id = ?", actor, _teamId)) return;
    Channel chat = Chat();
    // This has to come before ComeOnline, which would plan another departure and announce them as
    // present again.
    if (deed == MateDeed::GoOffline) return chat.TellPresence(actor, false);

    ComeOnline(actor);
    const Chatter::Lines& reactions = Chatter::Of(_call, _teamId).reactions;
    switch (deed) {
    case MateDeed::Talk:
        return Talk(actor);
    case MateDeed::Type:
        return chat.TellPresence(actor, true, true);
    case MateDeed::Say:
        chat.TellPresence(actor, true, false);
        // Range leaves out its upper end, as the indexing under React relies on, so a quarter of
        // the lines get one or two reactions and the rest none.
        return PlanReactions(chat.Post(actor, MessageType::Regular, subject),
                             _dice.Chance(0.25f) ? _dice.Range(1, 3) : 0);
    case MateDeed::Post:
        return Post(actor);
    case MateDeed::AskForLives:
        return AskForLives(actor);
    case MateDeed::SharePurchase:
        return SharePurchase(actor);
    case MateDeed::Nudge:
        return Nudge(actor);
    case MateDeed::Help:
        return Help(actor, subject);
    case MateDeed::React:
        // The message is looked up only now, since it may have gone from the chat after the
        // reaction was planned.
        if (const auto message = chat.Find(subject); message && !reactions.empty()) {
            chat.React(*message, actor, reactions[size_t(_dice.Range(0, int(reactions.size())))]);
        }
        return;
    default:
        return;
    }
}

// A clock that was turned ahead and back brings the same day again, but not its rewards.
bool Mates::HavePaidForThisDay() const {
    // The window reaches a day to both sides of the deed: one due on Tuesday noon is dropped if a
    // present member has a reward stamped between Monday noon and Wednesday noon.
    constexpr int64_t day = 24 * 3600 * 1000;
    return _call.db
        .First(R"(SELECT 1 FROM rewards_ahead JOIN team_members USING (profile_id)
                  WHERE team_id = ? AND happened_at BETWEEN ? AND ?)",
               _teamId, _time - day, _time + day)
        .has_value();
}

// The planned GoOffline doubles as the mark of being online. Deleting it tells whether they were,
// and the new one puts their leaving off by 4 to 15 minutes from this deed. The deletion must come
// first, or it would take the new plan along and they would stay online for good.
void Mates::ComeOnline(const std::string& actor) {
    const bool wasOnline = _call.db.Run("DELETE FROM mate_plans WHERE team_id = ? AND deed = 'GoOffline' AND actor = ?",
                                        _teamId, actor) > 0;
    Plan(MateDeed::GoOffline, _dice.Range(4 * 60, 15 * 60), actor);
    if (!wasOnline) Chat().TellPresence(actor, true);
}

void Mates::Talk(const std::string& actor) {
    const auto& talks = Chatter::Of(_call, _teamId).talks;
    Chatter::Lines openings;
    // One opening for each talk, in the same order, so that the place DrawFresh returns also fits
    // talks. A talk without lines would throw here.
    for (const Chatter::Lines& talk : talks) openings.push_back(talk.at(0));
    if (const auto fresh = DrawFresh(openings)) PlanTalk(talks[*fresh], 0, actor);
}

void Mates::Post(const std::string& actor) {
    const auto& posts = Chatter::Of(_call, _teamId).posts;
    Chatter::Lines addresses;
    for (const Chatter::Post& post : posts) addresses.push_back(post.attachment.AssetUrl.Or(""));
    const auto fresh = DrawFresh(addresses);
    if (!fresh) return;
    // The message goes out first because the reactions need what Post returns; the talk about it
    // starts a second later, opened by the same member.
    PlanReactions(Chat().Post(actor, MessageType::Attachment, "", {}, {posts[*fresh].attachment}), _dice.Range(1, 5));
    PlanTalk(posts[*fresh].talk, 1, actor);
}

// Two help soon; the others leave the real players an hour or more for it.
void Mates::AskForLives(const std::string& actor) {
    const int cooldown = GameTables::Of(_call).GetDefault<SocialConfig>()->AskForLivesCooldown;
    WaitWithNext(MateDeed::AskForLives, actor, cooldown > 0 ? cooldown : UsualAskForLivesCooldown);
    const BCMessageData request = Chat().Post(actor, MessageType::AskForLives, "AskForLivesMessage from " + actor);
    // The asker is left out, so nobody helps themselves. A small team may yield fewer helpers than
    // the request has room for.
    const std::vector<std::string> helpers = Some(MostHelpsOfRequest, actor);
    for (size_t i = 0; i < helpers.size(); i++) {
        Plan(MateDeed::Help, i < 2 ? _dice.Range(10, 5 * 60) : _dice.Range(3600, 5 * 3600), helpers[i], request.msgId);
    }
}

// Without a request's id, every open one.
void Mates::Help(const std::string& actor, const std::string& requestId) {
    // An id that is no longer found does nothing, and the return below keeps it from being taken
    // for a call to help everywhere.
    if (const auto request = Chat().Find(requestId)) Chat().Help(*request, actor);
    if (!requestId.empty()) return;
    for (const BCMessageData& message : Chat().History()) Chat().Help(message, actor);
}

void Mates::SharePurchase(const std::string& actor) {
    std::vector<std::string> products;
    for (const auto& [uid, product] : GameTables::Of(_call).Get<IAPStoreMarketItemConfig>()) {
        if (!product->SocialSharedReward.empty()) products.push_back(uid);
    }
    ChatProperties properties;
    // With no product that has a reward to share, the message still goes out, but without a
    // product id.
    if (!products.empty()) {
        properties[ChatMessageAdditionalProperties::ProductID] =
            TextProperty(products[size_t(_dice.Range(0, int(products.size())))]);
    }
    Chat().Post(actor, MessageType::IAPShared, Chat().NameOf(actor), properties);
    PlanAnswer(Chatter::Of(_call, _teamId).thanksForGifts, _dice.Range(15, 90), actor);
}

// Calls everybody to the event that the team plays together. Without a real player in it, nobody would see the call.
void Mates::Nudge(const std::string& actor) {
    const base::Moment time{std::chrono::milliseconds(_time)};
    for (const auto& [uid, row] : GameTables::Of(_call).Get<TeamCoopGameEventConfig>()) {
        const auto episode = TeamEpisode::Find(_call, uid);
        if (!episode || episode->IsBattle() || !episode->span.Contains(time)) continue;
        // Made-up members have no row in accounts, so the join leaves only the scores of real
        // players.
        const bool isPlayed = _call.db
                                  .First(R"(SELECT 1 FROM team_event_scores JOIN accounts USING (profile_id)
                                            WHERE team_id = ? AND episode_id = ?)",
                                         _teamId, episode->Id())
                                  .has_value();
        if (!isPlayed) continue;
        const int cooldown = GameTables::Of(_call).GetDefault<SocialConfig>()->NudgeCooldown;
        // The wait is noted only once an event has been found, so a nudge that comes to nothing
        // does not cost the member their turn.
        WaitWithNext(MateDeed::Nudge, actor, cooldown > 0 ? cooldown : UsualNudgeCooldown);
        Chat().Post(actor, MessageType::NudgeTeamEvent, "NudgeTeamEventMessage from " + actor,
                    {{ChatMessageAdditionalProperties::TeamEventUid, TextProperty(uid)}});
        return;
    }
}

// Never takes a team's last places from real players.
void Mates::Join() {
    constexpr size_t placesLeftFree = 10;
    const Team team = Teams::Find(_call, _teamId).value();
    // If a team could hold 50, one with 39 members would take another and one with 40 would not,
    // so ten places stay free.
    if (!team.isPublic || !team.IsPlayed() || team.members.size() + placesLeftFree >= Team::mostMembers) return;
    // Drawing may already remove the player from another team, so every reason to refuse has to be
    // checked before it.
    const std::string newcomer = DrawNewcomer();
    if (newcomer.empty()) return;
    Teams::Add(_call, _teamId, newcomer);
    Chat().Announce(MessageType::JoinedTeam, newcomer);
    ComeOnline(newcomer);
    // The team was read before the newcomer was added, so a size of 1 means a single member was
    // waiting, who is always greeted; front() can't be the newcomer.
    if (_dice.Chance(0.7f) || team.members.size() == 1)
        PlanAnswer(Chatter::Of(_call, _teamId).hellos, _dice.Range(2, 9), team.members.front().profileId, newcomer);
}

// Somebody whose founded team has been deserted by its real players, or else one who plays alone, or else one of those
// who would hardly be missed.
std::string Mates::DrawNewcomer() {
    if (const std::string deserted = TakeFromAnotherTeam(true); !deserted.empty()) return deserted;
    std::unordered_set<std::string> taken;
    // The condition applies to the bans alone: members of every team count as taken, but only
    // those banned from this one.
    for (const Row& row : _call.db.Rows("SELECT profile_id FROM team_members UNION ALL "
                                        "SELECT profile_id FROM team_bans WHERE team_id = ?",
                                        _teamId))
        taken.insert(row.Text(0));
    const std::vector<MadeUpPlayer>& players = _call.Kept<Cast>().Players();
    const size_t first = size_t(_dice.Range(0, int(players.size())));
    // With 100 players and a start at 90, the places tried are 90, 27, 64 and so on, wrapping
    // round at the end.
    for (size_t i = 0; i < players.size(); i++) {
        // In strides, since those without a team stand together at the end.
        const MadeUpPlayer& player = players[(first + i * 37) % players.size()];
        if (!taken.contains(player.profileId)) return player.profileId;
    }
    return TakeFromAnotherTeam(false);
}

// From the smallest of the founded ones, so that they come to an end, but from the largest of the population's.
std::string Mates::TakeFromAnotherTeam(bool isFounded) {
    constexpr int smallest = 10;
    // Made-up members add nothing to seen, as they have no account, so it is null for a team
    // without real players; coalesce lets such a team pass like one whose players were all away
    // too long. A founded team can be emptied completely, while one of the population gives
    // somebody up only from 11 members on. Within the team chosen, the latest row goes first.
    const auto mate = _call.db.First(
        R"(SELECT profile_id, team_id, seen FROM team_members JOIN
               (SELECT team_id, count(*) AS size, max(last_active) AS seen
                FROM team_members LEFT JOIN accounts USING (profile_id) GROUP BY team_id) USING (team_id)
           WHERE team_id <> ?1 AND coalesce(seen < ?2, 1) AND (team_id LIKE 'team-%') = ?3 AND (?3 OR size > ?4)
               AND profile_id NOT IN (SELECT profile_id FROM accounts)
               AND profile_id NOT IN (SELECT profile_id FROM team_bans WHERE team_id = ?1)
           ORDER BY CASE WHEN ?3 THEN size ELSE -size END, team_members.rowid DESC LIMIT 1)",
        _teamId, _time - std::chrono::milliseconds(Team::longestAbsence).count(), isFounded, smallest);
    if (!mate) return {};
    // Who comes back one day sees where they have gone.
    if (!mate->IsNull(2)) {
        // What is due there must be done while they are still a member, or Do would drop their own
        // last deeds.
        Mates(_call, mate->Text(1)).CatchUp();
        Channel(_call, mate->Text(1)).Announce(MessageType::LeftTeam, mate->Text(0));
    }
    Teams::Remove(_call, mate->Text(0));
    return mate->Text(0);
}

}  // namespace Zelk::server
