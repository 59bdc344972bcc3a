/*
 * Plays thefts between signed-in players and checks how much is taken, who is refused and whom a
 * victim may pay back. The tests share the clock `now` and move it by hand, because repeats,
 * limits and made-up thefts depend on the time. Results are read back from the Steal entities and
 * from FetchStealData. Before a player steals again a test calls Win, since without a new win the
 * next theft is refused.
 */
#include "protocol/backend/OrdinaryRefusals.h"
#include "protocol/backend/Steals.h"
#include "protocol/backend/Teams.h"

#include "support/server/Serving.h"

namespace Zelk::server {
namespace {

class StealsTest : public Serving {
protected:
    // Lists the thefts a player has suffered, not committed; each entity carries its theft as JSON
    // text.
    std::vector<BCStealEntityData> TheftsFrom(const BCAuthData& player) {
        std::vector<BCStealEntityData> thefts;
        for (const BCEntity& entity : Ask(player, Backend::GetEntities, BCEntityTypes::Steal))
            thefts.push_back(JsonConvertExtensions::DeserializeObject<BCStealEntityData>(entity.Data.text));
        return thefts;
    }
};

TEST_F(StealsTest, ATheftIsBoundedCountsOnceAndCanBePaidBack) {
    const BCAuthData thief = SignInWith("ann", 40), victim = SignInWith("bob", 40), child = SignInWith("cid", 5);
    const int taken = Ask(thief, Backend::Steal, victim.profileId, 2'000'000'000).FactualStolenAmount;
    EXPECT_GT(taken, 0);
    EXPECT_LE(taken, 210);
    // At the same moment, a second request for the same victim is answered with the first amount,
    // though it names 50, and adds no second entity.
    EXPECT_EQ(Ask(thief, Backend::Steal, victim.profileId, 50).FactualStolenAmount, taken) << "a repeat";
    ASSERT_EQ(TheftsFrom(victim).size(), 1u);
    EXPECT_EQ(TheftsFrom(victim)[0].Amount, taken);

    now += std::chrono::minutes(1);
    for (const std::string& uid : {victim.profileId, thief.profileId, child.profileId, std::string("nobody")})
        EXPECT_TRUE(RefusalOf(thief, Backend::Steal, uid, 50)) << uid;
    EXPECT_TRUE(RefusalOf(child, Backend::Steal, thief.profileId, 50));
    EXPECT_TRUE(RefusalOf(victim, Backend::Steal, thief.profileId, -50));
    EXPECT_EQ(Ask(thief, Backend::FetchStealData).LastAttackedUid, victim.profileId);

    const BCFetchStealData targets = Ask(victim, Backend::FetchStealData);
    ASSERT_EQ(targets.RevengeCandidates.size(), 1u);
    EXPECT_EQ(targets.RevengeCandidates[0].ThiefUid, thief.profileId);
    // 40 is the thief's trophy count, at the same index as the thief in RevengeCandidates.
    EXPECT_EQ(targets.RevengeCandidateTrophies, std::vector{40});
    EXPECT_EQ(targets.RandomTargets.size(), 4u);
    Ask(victim, Backend::Steal, thief.profileId, 50);
    EXPECT_TRUE(Ask(victim, Backend::FetchStealData).RevengeCandidates.empty());

    // 100 days back and one forward leave the clock 99 days before the first thefts, and the new
    // theft must still be added as the second.
    now -= std::chrono::days(100);  // the clock had run ahead
    Win(victim, 41);
    now += std::chrono::days(1);
    Ask(victim, Backend::Steal, thief.profileId, 50);
    EXPECT_EQ(TheftsFrom(thief).size(), 2u);
}

TEST_F(StealsTest, InventedThievesTakeLittle) {
    const BCAuthData victim = SignInWith("bob", 40);
    // The claim of 99,999 trophies comes first with the sign-in and then with SaveGame, but
    // neither makes the theft possible.
    const BCAuthData boaster = SignIn("boaster", 99'999, R"({"new_trophies": 99999})");
    EXPECT_TRUE(RefusalOf(boaster, Backend::Steal, victim.profileId, 300)) << "the server has no save that says so";
    Ask(boaster, Backend::SaveGame, 99'999, "no save");
    EXPECT_TRUE(RefusalOf(boaster, Backend::Steal, victim.profileId, 300));

    int taken = 0;
    // Fifty thieves at steps of 20 minutes take 1,000 minutes, less than a day, so one daily limit
    // covers the whole loop.
    for (int thief = 0; thief < 50; thief++) {
        const BCAuthData player = SignInWith("thief" + std::to_string(thief), 40);
        if (!RefusalOf(player, Backend::Steal, victim.profileId, 300)) taken++;
        // The victim clears the list in each round, so the limit cannot rest on the entities that
        // are still there.
        for (const BCEntity& seen : Ask(victim, Backend::GetEntities, BCEntityTypes::Steal))
            Ask(victim, Backend::DeleteEntity, seen.EntityId);
        now += std::chrono::minutes(20);
    }
    EXPECT_TRUE(taken >= 1 && taken <= 3) << taken << " in one day";
}

TEST_F(StealsTest, EachTheftNeedsAnotherWin) {
    const BCAuthData thief = SignInWith("ann", 40), victim = SignInWith("bob", 40), other = SignInWith("cid", 40);
    Ask(thief, Backend::Steal, victim.profileId, 50);
    now += std::chrono::minutes(1);
    EXPECT_EQ(RefusalOf(thief, Backend::Steal, other.profileId, 50), Overtaken) << "the save may come later";
    Win(thief, 41);
    EXPECT_FALSE(RefusalOf(thief, Backend::Steal, other.profileId, 50));
    now += std::chrono::days(1);
    // The trophies stay at 41, so only the third argument tells this win from the last one.
    Win(thief, 41, 1);  // whoever has won the whole road goes on with events
    EXPECT_FALSE(RefusalOf(thief, Backend::Steal, victim.profileId, 50));
}

TEST_F(StealsTest, TeamMatesAreNoStrangers) {
    const BCAuthData ann = SignInWith("ann", 40), bob = SignInWith("bob", 40);
    const auto isOffered = [&] {
        return std::ranges::count(Ask(ann, Backend::FetchStealData).RandomTargets, bob.profileId,
                                  &BCSocialUserInfo::ProfileId) > 0;
    };
    EXPECT_TRUE(isOffered());
    Ask(bob, Backend::JoinGroup, Ask(ann, Backend::CreateGroup, "Night Owls", true).groupId);
    EXPECT_FALSE(isOffered());
}

TEST_F(StealsTest, AGuestWhoSignsInCanStillPayTheThiefBack) {
    const BCAuthData thief = SignInWith("ann", 40), guest = SignInWith("guest", 40);
    Ask(thief, Backend::Steal, guest.profileId, 100);
    // The profile names the guest's uid, and both the theft and the right to revenge move to the
    // account.
    const BCAuthData account = SignIn("bob", 40, R"({"uid": "guest", "new_trophies": 40})");
    EXPECT_EQ(TheftsFrom(account).size(), 1u);
    const BCFetchStealData targets = Ask(account, Backend::FetchStealData);
    ASSERT_EQ(targets.RevengeCandidates.size(), 1u);
    EXPECT_EQ(targets.RevengeCandidates[0].ThiefUid, thief.profileId);
}

TEST_F(StealsTest, MadeUpThievesComeOnlyAfterTheUnlockAndNeverPileUp) {
    SignInWith("ann", 40);
    SignInWith("cid", 5);
    now += std::chrono::days(2);
    const size_t thefts = TheftsFrom(SignInWith("ann", 40)).size();
    EXPECT_GE(thefts, 2u);
    EXPECT_EQ(TheftsFrom(SignInWith("ann", 40)).size(), thefts);
    // This player went away with 5 trophies, so coming back with 40 brings no thefts for the days
    // before.
    EXPECT_TRUE(TheftsFrom(SignInWith("cid", 40)).empty());
    now -= std::chrono::days(2);
    SignInWith("ann", 40);
    now += std::chrono::days(2);
    EXPECT_EQ(TheftsFrom(SignInWith("ann", 40)).size(), thefts) << "the clock went back and forth";
    now += std::chrono::days(300);
    // The cap covers all thefts listed, the earlier ones included, however long the absence was.
    EXPECT_LE(TheftsFrom(SignInWith("ann", 40)).size(), 4u);
}

}  // namespace
}  // namespace Zelk::server
