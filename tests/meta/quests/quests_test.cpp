/*
 * Puts quests through a running game and compares the saved player record, the coins and the texts
 * on screen. Some tests replace the quest table with a few lines of JSON through StartWith, which
 * starts the game first, swaps the config and then has the quest manager begin again. The others
 * play scripted steps against the quests of the game's own tables, moving the clock or the win
 * streak by hand. What a step changes stays in the live record, so the order of claims, waits and
 * restarts matters. The claim at the bar also goes through the shared PaidOnce suite.
 */
#include "../../logic/Tables.h"
#include "hud/badges/GameNotificationManager.h"
#include "logic/objectives/ObjectiveMessages.h"
#include "meta/quests/QuestManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/ExpectedErrors.h"
#include "support/game/PaidOnce.h"

#include <gmock/gmock.h>

namespace Zelk {

using testing::ElementsAre;
using testing::IsEmpty;

// An objective is reached once the player has "visited" its uid.
class Quests : public Playing {
protected:
    // The raw string needs its ~ delimiter because the condition holds a bracket followed by a
    // quote, which would end a plain one. Whatever is given as more lands right before the closing
    // brace, so it has to begin with a comma.
    static std::string Objective(const std::string& quest, const std::string& uid, const std::string& more = "") {
        return fmt::format(R"~({{"Uid": "{1}", "QuestId": "{0}", "CompleteCondition": "player:IsVisited('{1}')"{2}}})~",
                           quest, uid, more);
    }
    // Services can be asked for only once the game runs, and the update is triggered after the new
    // table is in. The objectives that the start has already put into the record are cleared, or
    // they would be mixed with those of the table under test.
    void StartWith(const std::string& table) {
        StartFrom(2);
        auto& config = dynamic_cast<Config&>(*Service<IConfig>());
        SetTableFromJson(config, "FBQuestConfig", table);
        config.TriggerOnConfigUpdated();
        Record().ObjectivesInProgress.clear();
        quests = Service<QuestManager>();
        Relaunch();
    }
    // Repeats the manager's start on the same record without closing the game, so a test can alter
    // the save first and then see what is made of it.
    void Relaunch() {
        quests->Init();
        quests->QuestsConditionsRefresh();
    }
    void Reach(const std::string& uid) { Service<IPlayerManager>()->Player()->MarkAsVisited(uid); }
    // Returns a reference into the live player, so tests can damage the save as well as read it.
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    // Filled by StartWith only; tests that begin with StartFrom fetch the service themselves.
    base::Ref<QuestManager> quests;
};

TEST_F(Quests, AClaimPaysOnceAndMovesTheChainOn) {
    StartWith(fmt::format(
        R"({{"first": {{"Category": "LP", "RewardFb": {{"regular": 7}}, "ObjectivesFb": [{}, {}]}},
            "wonder": {{"Category": "WL", "RewardFb": {{"regular": 900}}, "Requirements": ["first"], "ObjectivesFb": [{}]}}}})",
        Objective("first", "a", R"(, "Reward": {"regular": 100, "special_reward": 1})"), Objective("first", "b"),
        Objective("wonder", "c")));
    const auto& completed = Hear<QuestCompletedEvent>();
    // Both are taken before anything is claimed and are asked again later, so their answers have
    // to follow the progress.
    const Quest first = *quests->GetQuest("first"), wonder = *quests->GetQuest("wonder");
    const int64_t coins = Coins();
    EXPECT_EQ(wonder.GetState(), QuestState::WaitingForCondition);
    EXPECT_EQ(first.GetObjectiveState("b"), ObjectiveState::Inactive);

    // Claiming an objective that is not reached yet has to report an error and pay nothing. The
    // expectation is set up before the call that causes it.
    support::ExpectError("Trying to complete an objective: a with state");
    first.ClaimObjective("a");
    Reach("a");
    EXPECT_EQ(Coins(), coins);
    first.ClaimObjective("a");
    // The repeated claim must add nothing: the sum stays at 100, not 200.
    first.ClaimObjective("a");
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_EQ(first.GetObjectiveInProgress()->Uid, "b");

    Reach("b");
    // This is the last objective of the quest and has no reward of its own, so the claim completes
    // the quest and adds its 7: 100 + 7 = 107. The 900 of the next quest must stay out of the sum.
    first.ClaimObjective("b");
    EXPECT_EQ(wonder.GetState(), QuestState::InProgress);
    Reach("c");
    wonder.ClaimObjective("c");
    EXPECT_EQ(Coins(), coins + 107) << "a wonder's quest pays nothing of its own";
    EXPECT_EQ(completed.size(), 2);
    EXPECT_THAT(Record().CompletedQuests, ElementsAre("first", "wonder"));
    EXPECT_TRUE(Record().ObjectivesInProgress.empty());
}

TEST_F(Quests, OneThatHasExpiredStaysOverAndOpensTheNext) {
    StartWith(fmt::format(
        R"({{"timed": {{"ObjectivesFb": [{}]}}, "after": {{"Requirements": ["timed"], "ObjectivesFb": [{}]}}}})",
        Objective("timed", "a", R"(, "Duration": 5)"), Objective("after", "b")));
    EXPECT_EQ(quests->GetQuest("timed")->GetObjectiveRemainingTime("a"), 5);
    // The wait is one whole refresh delay and a little more, so that a periodic refresh comes
    // round, finds the time used up and opens the quest that requires this one.
    Wait(QuestManager::DelayBetweenQuestsConditionsRefreshes + 0.5);
    EXPECT_TRUE(quests->IsQuestInProgress("after"));

    // Starting over must not revive the quest. It is kept in its own list of expired ones, and its
    // objective counts as claimed though nobody claimed it.
    Relaunch();
    EXPECT_THAT(Record().ExpiredQuests, ElementsAre("timed"));
    EXPECT_FALSE(quests->IsQuestInProgress("timed"));
    EXPECT_EQ(quests->GetObjectiveState("timed", "a"), ObjectiveState::Claimed);
}

TEST_F(Quests, OneThatHasExpiredByAGlanceAheadGoesOn) {
    StartFrom(17);
    // Fetches the quest anew at each use, because the loop below restarts the game.
    const auto quest = [&] { return *Service<QuestManager>()->GetQuest("winning_run"); };
    Play("until Elder/Time; days 30; wait 12");
    EXPECT_TRUE(Service<QuestManager>()->IsQuestExpired("winning_run"));
    // The first entry sets the clock back while the game runs. The second goes ahead again, lets
    // the quest expire, returns and restarts, so the recovery has to work on a loaded save as
    // well.
    for (const char* back : {"days -30; wait 12", "days 30; wait 12; days -30; restart; wait 12"}) {
        Play(back);
        EXPECT_EQ(quest().GetState(), QuestState::InProgress) << back;
        // At least two days, 172800 seconds, must be left, so the trip ahead has not used up the
        // time.
        EXPECT_GT(quest().GetObjectiveRemainingTime("five_in_a_row"), 2 * 86400);
    }
}

// The game is closed right after the last win, and opened days later.
TEST_F(Quests, WhatWasReachedInTimeIsClaimedAfterIt) {
    StartFrom(17);
    Play("until Elder/Time");
    Record().Stats->CurrentWinStreak = 5;
    // Unfinished, the quest has expired after 3.1 days, as another test here shows. With the
    // streak of five reached before the jump, it still offers its claim after four.
    Play("days 4; wait 12; expect Elder/Progress/Text 5/5; expect Elder/Badge/Dot/Text 1");
}

TEST_F(Quests, AnOldSaveIsRepairedWithoutRewards) {
    const auto wonderQuest = [](const std::string& uid, int priority) {
        return fmt::format(R"("{}": {{"Category": "WL", "Location": "rome", "Priority": {}, "ObjectivesFb": [{}]}})",
                           uid, priority, Objective(uid, "a", R"(, "Reward": {"regular": 50})"));
    };
    // The later quest stands first in the table, so that the priority and not the order of rows
    // has to decide which one is marked as completed.
    StartWith(fmt::format("{{{}, {}}}", wonderQuest("rome_late", 2), wonderQuest("rome_early", 1)));
    const int64_t coins = Coins();
    // The table has neither uid. After the repair both are gone and the quest with priority 1
    // stands in the list, without its objective's 50 being paid.
    Record().CompletedQuests = {"rome_gone", "nowhere"};
    // The key is the parent's uid followed by the objective's own. No such parent is in the table,
    // so the entry has to be removed.
    Record().ObjectivesInProgress["lostx"] = {.Uid = "x", .ParentUid = "lost", .State = 1};

    support::ExpectError("Removed objectives x");
    Relaunch();
    EXPECT_THAT(Record().CompletedQuests, ElementsAre("rome_early"));
    EXPECT_TRUE(Record().ObjectivesInProgress.empty());
    EXPECT_EQ(Coins(), coins);
}

TEST_F(Quests, ARestartBringsNoMoreRanksToClaim) {
    StartFrom(60);
    // A count that grew with every start would read 2 on the second pass and 3 on the third.
    for (int start = 0; start < 3; start++) {
        Play("wait 12");
        EXPECT_EQ(Service<GameNotificationManager>()->Node("BadgeQuest").GetStatus(), 1);
        Play("restart");
    }
}

TEST_F(Quests, TheElderBarShowsTheWayToTheLastLevel) {
    StartFrom(72);
    // Starting from 72 shows 71, one less than the number given. Pushing the bar before 80 must
    // neither pay nor complete anything.
    Play("until Elder; expect Elder/Progress/Text 71/80");
    const int64_t coins = Coins();
    Play("push Elder; wait 0.5");
    EXPECT_EQ(Coins(), coins);
    EXPECT_THAT(Record().CompletedQuests, IsEmpty());
}

TEST_F(Quests, TheTimedOneHasTheBarUntilItIsOver) {
    StartFrom(17);
    Play("until Elder/Time; days 3.1; wait 2");
    EXPECT_TRUE(Service<QuestManager>()->IsQuestExpired("winning_run"));
    EXPECT_FALSE(IsShown("Elder/Time"));
}

TEST_F(Quests, FiveWinsInARowAreClaimedOnceAtTheBar) {
    StartFrom(17);
    Play("until Elder/Time");
    Record().Stats->CurrentWinStreak = 5;
    Play("wait 12; expect Elder/Progress/Text 5/5; expect Elder/Badge/Dot/Text 1");
    const int64_t coins = Coins();
    // The second tap comes when the reward is already taken, so the sum grows by 100 and not by
    // 200.
    Play("tap Elder; tap Elder; wait 1");
    EXPECT_EQ(Coins(), coins + 100);
}

static bool IsElderQuestCompleted(IContext& context) {
    return context.Resolve<QuestManager>()->IsQuestCompleted("elder_achievement");
}

// From 81 the bar has its full 80, going by the 71 shown from 72, so one push is enough to
// collect.
INSTANTIATE_TEST_SUITE_P(Quests, PaidOnce,
                         testing::Values(RewardFlow{.name = "Elder",
                                                    .setUp = "from 81",
                                                    .steps = "push Elder; wait 1",
                                                    .isCollected = IsElderQuestCompleted}),
                         PaidOnce::NameOf);

}  // namespace Zelk
