// Conditions, locks, objectives and actions in the running game.
#include "Tables.h"
#include "config/tables/Map.h"
#include "logic/actions/SimpleActionController.h"
#include "logic/bindings/UtilsClass.h"
#include "logic/locks/ILockManager.h"
#include "logic/objectives/QuestsSorter.h"
#include "player/IAccountManager.h"
#include "player/Inventory.h"
#include "player/LevelFinishedEvent.h"
#include "player/Location.h"
#include "player/Player.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

namespace {

using testing::ElementsAre;

// Each test plays in a game of its own, started by StartFrom(3). The helpers look their service up
// at every call and use the game's own conditions, actions and events, so a test sees the managers
// work together.
class Logic : public Playing {
protected:
    void SetUp() override { StartFrom(3); }

    void SetTable(const std::string& name, const std::string& json) {
        SetTableFromJson(dynamic_cast<Config&>(*Service<IConfig>()), name, json);
    }
    Player& Me() { return *Service<IPlayerManager>()->Player(); }
    bool Ask(const std::string& condition) { return Service<LuaManager>()->CachedEvaluateExpression(condition); }
    bool IsLocked(const std::string& uid) { return Service<ILockManager>()->IsLocked(uid, LockItemType::Other); }
    // A win raises the stage to 1 before the event goes out, so listeners already find the level
    // won. The level needs a state at the current location, since the result is dereferenced. A
    // loss only sends the event.
    void Finish(const std::string& level, LevelOutcome outcome) {
        const auto road = Service<IPlayerManager>()->CurrentLocation();
        if (outcome == LevelOutcome::Win) road->SetLevelStateStage(*road->GetLevelState(level), 1);
        Service<MessageDispatcher>()->TriggerEvent(LevelFinishedEvent{level, outcome});
    }
    base::Async<> Run(const std::string& action, ActionParams params) {
        return Service<SimpleActionController>()->ExecuteAction(action, std::move(params));
    }
};

TEST_F(Logic, ConditionsSeeTheGameAsItIsNow) {
    // Joined by or, one false answer shows that all three are still false; the same three are
    // joined by and once the game has changed.
    EXPECT_FALSE(Ask(
        "player:HasPurchased('pack') or lives:alreadyAppliedLifeLifter() or utils:ShouldShowStoreExtendedVersion()"));
    Me().AddIAPRecord("pack", 2, 1);
    Service<LuaManager>()->Evaluate("lives:applyLifeLifter(99)");
    Service<MessageDispatcher>()->TriggerEvent(ShowExtendedStoreIapEvent{true});
    EXPECT_TRUE(
        Ask("player:HasPurchased('pack') and player.LifeLifterApplied and utils:ShouldShowStoreExtendedVersion()"));

    Finish("level3", LevelOutcome::Lose);
    Finish("level3", LevelOutcome::Win);
    EXPECT_TRUE(Ask("levels:GetNumberOfPlayedLevelsInSession() == 2 and levels:GetNumberOfLostLevelsInSession() == 1"));

    EXPECT_TRUE(
        Ask("locs:GetLevelStage('level3') == 1 and locs:GetLocationOrder('nowhere') == 0 and not account.IsInTeam"));
    EXPECT_TRUE(Ask("episodes:GetRemainingSceneCost('coast') > 0 and not episodes:IsSceneCompleted('coast')"));

    Service<LuaManager>()->Evaluate("account:SetTrivia('louvre', true)");
    EXPECT_EQ(Service<IAccountManager>()->LastTrivia().value().CurrentTrivia, "louvre");

    // Versions are compared number by number: 2.10 is above 2.9.7 because 10 is more than 9, and
    // below 2.10.0 because a further part makes that one higher. The leading v and what stands in
    // brackets do not count.
    Me().PlayerDO().CurrentVersion = "v2.10 (455)";
    EXPECT_TRUE(Ask("utils:IsCurrentVersionEqualTo('2.10') and utils:IsCurrentVersionLowerThan('2.10.0')"));
    EXPECT_TRUE(Ask("utils:IsCurrentVersionBiggerThan('2.9.7')"));

    // The error has to be announced before the question that raises it. A misspelt name makes the
    // condition false, even with >= 0, which an unknown value read as 0 would meet.
    support::ExpectError("#EVAL0#Cached: Exception: Unknown method identifier 'player.WinStraek'");
    EXPECT_FALSE(Ask("player.WinStraek >= 0"));
}

TEST_F(Logic, ExpressionsReachIntoTheFeatures) {
    Service<LuaManager>()->Evaluate("promotion:Refresh()");
    EXPECT_TRUE(Ask("not un_promo:IsActive('nothing') and not daily_trivia.IsDebugEnabled"));
    EXPECT_FALSE(Ask("locs.IsMoveToLevelInProgress or locs.IsCoinsFlightActive"));

    Play("from 20; wait 1");
    Service<LuaManager>()->Evaluate("daily_trivia:Show(true, false)");
    // Asserted, because going back makes sense only with the window open. Here back leads from the
    // trivia to the store.
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::DailyTrivia); }));
    Play("wait 1; back");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::Store); }));
}

TEST_F(Logic, AnyOneRowOpensALockAndTheFirstKindExplainsIt) {
    const auto locks = Service<ILockManager>();
    EXPECT_EQ(locks->LockedReasonText("social", LockItemType::Social, LockReasonTextType::Short), "18");
    EXPECT_EQ(locks->LockedReasonText("globe", LockItemType::Other, LockReasonTextType::Long), "Opens after level 80");
    EXPECT_FALSE(locks->IsMapHudLocked());

    // The uid asked for is what follows the two prefixes of a key: other_match3level_the_jar
    // speaks of the_jar. Two rows lock the_jar, and one of them being met is enough. A Location
    // row without Args stays locked, and a ConditionType that is not known locks nothing.
    SetTable("FBLockItemConfig", R"json({
        "other_match3level_the_jar": {"ItemType": "Other", "ConditionType": "Match3Level", "Args": ["level9"]},
        "other_predicate_the_jar": {"ItemType": "Other", "ConditionType": "Predicate", "Args": ["player.WinStreak >= 3"]},
        "other_poi_tower": {"ItemType": "Other", "ConditionType": "POI", "Args": ["louvre"]},
        "other_location_never": {"ItemType": "Other", "ConditionType": "Location"},
        "other_later_passed": {"ItemType": "Other", "ConditionType": "OfANewerBuild", "Args": ["level2"]}})json");
    EXPECT_TRUE(IsLocked("the_jar") && IsLocked("tower") && IsLocked("never"));
    EXPECT_FALSE(IsLocked("passed") || IsLocked("unknown") || locks->IsLocked("never", LockItemType::Booster));
    // The predicate explains the lock although the Match3Level row stands first, so the order of
    // rows does not decide. The locking level still comes from the other row.
    EXPECT_EQ(locks->GetLockReasonFor("the_jar", LockItemType::Other)->Uid, "other_predicate_the_jar");
    EXPECT_EQ(locks->GetLockingLevel("the_jar", LockItemType::Other), "level9");
    EXPECT_EQ(locks->LockedReasonText("tower", LockItemType::Other, LockReasonTextType::Action), "Visit louvre");

    Me().ResetWinStreak();
    // Locked at a streak of 0, 1 and 2, open at 3, while the level9 row stays unmet throughout.
    for (int wins = 0; wins < 3; wins++) {
        EXPECT_TRUE(IsLocked("the_jar"));
        Me().IncCurrentWinStreak();
    }
    EXPECT_FALSE(IsLocked("the_jar"));
}

TEST_F(Logic, AWinAnnouncesWhatItOpensOnce) {
    // A reference to a list that grows with the events, so it has to be taken before the first
    // level is finished.
    const auto& opened = Hear<LockItemUnlockedEvent>();
    Finish("level2", LevelOutcome::Win);
    Finish("level3", LevelOutcome::Lose);
    EXPECT_TRUE(opened.empty());
    Finish("level3", LevelOutcome::Win);
    // The same win again must not announce the shovel a second time.
    Finish("level3", LevelOutcome::Win);
    EXPECT_EQ(std::ranges::count(opened, "shovel", &LockItemUnlockedEvent::Uid), 1);
    EXPECT_FALSE(Service<ILockManager>()->IsLocked("shovel", LockItemType::Booster));
}

TEST_F(Logic, ObjectivesCountCompleteAndExpire) {
    SetTable("FBQuestConfig", R"json({"q": {"ObjectivesFb": [
        {"Uid": "see", "QuestId": "q", "Message": "poi_entity_unlocked", "CompleteCondition": "player:IsVisited('louvre')",
         "ProgressCondition": "7.9", "ProgressiveObjective": 5},
        {"Uid": "hurry", "QuestId": "q", "Message": "poi_entity_unlocked", "MessageFilter": "false",
         "CompleteCondition": "false", "Duration": 60}]}})json");
    const auto objectives = Service<PlayerObjectivesManager>();
    const auto see = objectives->GetObjectiveConfig("q", "see"), hurry = objectives->GetObjectiveConfig("q", "hurry");
    std::vector<std::string> heard;
    objectives->OnObjectiveExpired.Add([&](const auto& progress) { heard.push_back("expired " + *progress.Uid); });
    // Asks for another check from within the announcement, which must not announce the same
    // objective twice.
    objectives->OnObjectiveCompleted.Add([&](const auto& progress) {
        heard.push_back("done " + *progress.Uid);
        objectives->ForceCheckObjectives();
    });
    const auto unlockSight = [&] {
        Service<MessageDispatcher>()->TriggerEvent(TrackObjectiveProgressEvent{"poi_entity_unlocked", 1});
    };

    // Nothing is started yet, so this one does not count. Then see starts at 2, its second start
    // with 0 does not reset it, and the next event makes it 3. The other, hurry, stays at 0
    // because its MessageFilter is false.
    unlockSight();
    objectives->StartObjective(*see, "q", 2);
    objectives->StartObjective(*hurry, "q", 0);
    objectives->StartObjective(*see, "q", 0);
    unlockSight();
    EXPECT_EQ(Me().PlayerDO().ObjectivesInProgress["qsee"].Accumulator, 3);
    EXPECT_EQ(objectives->GetObjectiveProgress("q", "hurry").Accumulator, 0);
    // The ProgressCondition gives 7.9, which is held down to the ProgressiveObjective of 5.
    EXPECT_EQ(objectives->GetObjectiveProgressNumber(*see), 5);

    // Moves the start back in place of waiting. With 59.4 of 60 gone, 0.6 remain, which is given
    // as 1 and not yet expired; with another 0.2 gone, 0.4 remain and the objective expires.
    double& start = Me().PlayerDO().ObjectivesInProgress["qhurry"].CreatedAt;
    start -= 59.4;
    EXPECT_FALSE(objectives->ForceCheckObjectives());
    EXPECT_EQ(objectives->GetObjectiveRemainingTime(objectives->GetObjectiveProgress("q", "hurry")), 1);
    start -= 0.2;
    Me().MarkAsVisited("louvre");
    objectives->ForceCheckObjectives();  // if the quests have not asked already
    EXPECT_THAT(heard, testing::UnorderedElementsAre("done see", "expired hurry"));

    // Once claimed, an objective takes no more progress: the event leaves it at 3.
    objectives->SetObjectiveStatus("q", "see", ObjectiveState::Claimed);
    unlockSight();
    EXPECT_FALSE(objectives->ForceCheckObjectives());
    EXPECT_EQ(objectives->GetObjectiveProgress("q", "see").Accumulator, 3);
}

TEST(QuestsSorter, ListsTheMostAdvancedFirst) {
    // An objective is called as its state.
    struct States : IQuestStates {
        // Only expired is finished, and only for a caller that counts expiry, so its absence from
        // the list shows how the sorter asks.
        bool IsFinished(const std::string& quest, bool countsExpiry) const override {
            return quest == "expired" && countsExpiry;
        }
        ObjectiveState GetObjectiveState(const std::string&, const std::string& uid) const override {
            return base::Parse<ObjectiveState>(uid).value();
        }
    };
    Config config;
    SetTableFromJson(config, "FBQuestConfig", R"({
        "later": {"Category": "WL", "Location": "paris", "Priority": 3, "ObjectivesFb": [{"Uid": "Done", "QuestId": "later"}]},
        "expired": {"Category": "WL", "Location": "paris", "ObjectivesFb": [{"Uid": "Done", "QuestId": "expired"}]},
        "next": {"Category": "WL", "Location": "paris", "Priority": 1,
                 "ObjectivesFb": [{"Uid": "Claimed", "QuestId": "next"}, {"Uid": "InProgress", "QuestId": "next"}]},
        "b": {"Category": "WC", "Location": "paris", "Priority": 2, "ObjectivesFb": [{"Uid": "InProgress", "QuestId": "b"}]},
        "a": {"Category": "WC", "Location": "paris", "Priority": 1, "ObjectivesFb": [{"Uid": "InProgress", "QuestId": "a"}]},
        "away": {"Category": "WC", "Location": "rome", "ObjectivesFb": [{"Uid": "Done", "QuestId": "away"}]},
        "elder_achievement": {"Category": "WC", "Priority": 5, "ObjectivesFb": [{"Uid": "Done", "QuestId": "elder"}]},
        "anywhere": {"Category": "LP", "ObjectivesFb": [{"Uid": "Inactive", "QuestId": "x"}, {"Uid": "Claimed", "QuestId": "y"}]}})");
    const auto list = [&](QuestCategory category) {
        std::vector<std::string> quests;
        for (const auto& objective : QuestsSorter::List(config, States(), "paris", category))
            quests.push_back(objective.QuestId);
        return quests;
    };
    EXPECT_THAT(list(QuestCategory::WL), ElementsAre("next"));
    // First comes elder, whose objective is Done, despite the highest Priority number and no
    // Location. Both a and b are InProgress, so the lower number goes first. The quest away is
    // Done too but belongs to rome.
    EXPECT_THAT(list(QuestCategory::WC), ElementsAre("elder", "a", "b"));
    EXPECT_THAT(list(QuestCategory::LP), ElementsAre("y", "x"));
}

TEST_F(Logic, ActionsOpenTheWindowsOfTheFeatures) {
    const std::tuple<const char*, ActionParams, ModalsType> cases[] = {
        {"open_store", {{"item", "pack_starter"}}, ModalsType::Store},
        {"passport", {}, ModalsType::Passport},
        {"weekly_leaderboard", {}, ModalsType::LeaderboardModal},
        {"notify_daily_trivia", {}, ModalsType::DailyTrivia},
        {"OpenGameEventModal", {{"uid", "ruveduoscars"}}, ModalsType::CompetitionEventGeneric},
    };
    Play("from 40; days 0.5; wait 3");
    for (const auto& [action, params, modal] : cases) {
        Run(action, params);
        EXPECT_TRUE(WaitUntil([this, type = modal] { return IsModalOpen(type); })) << action;
        Play("wait 1");
        // Closed before the next case, or a window left open could be taken for the one that the
        // next action should open. The waits give windows time to open and close.
        Service<IModalsManager>()->HideAllModals();
        Play("wait 1");
    }
}

TEST_F(Logic, RewardActionsPayAllOrNothingAndNeverForALink) {
    const int64_t coins = Coins();
    const int bombs = Things().GetBoosterAmount("bomb");
    EXPECT_TRUE(Run("give_reward", {{"regular", "250"}, {"bomb", "2"}, {"star", "9"}}).Succeeded());
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), bombs + 2);
    // A word, nothing, a negative number and one beyond 64 bits. The coin offered beside each must
    // not be paid, which the exact sum of 250 shows further down.
    for (const char* amount : {"two", "", "-1", "99999999999999999999"}) {
        EXPECT_TRUE(Run("give_reward", {{"regular", "1"}, {"bomb", amount}}).Error()) << amount;
    }
    for (const char* action : {"give_reward", "give_reward_via_popup"}) {
        EXPECT_TRUE(Service<SimpleActionController>()->ExecuteActionFromLink(action, {{"regular", "1"}}).Error());
        EXPECT_FALSE(SimpleActionController::GetAction(action).CanBeExecuted);
    }
    // Names of actions are case-sensitive: this one succeeds and pays nothing, or the sum would be
    // 251.
    EXPECT_TRUE(Run("Give_Reward", {{"regular", "1"}}).Succeeded());
    EXPECT_EQ(Coins(), coins + 250);

    const auto shown = Run("give_reward_via_popup", {{"regular", "5"}});
    EXPECT_EQ(Coins(), coins + 255) << "before anything is shown";
}

TEST_F(Logic, LinksOpenOnlyWebPagesAndModalsThatCanStandAlone) {
    Run("OpenExternal", {{"url", "file:///etc/passwd"}, {"visiting_marker", "Survey"}});
    EXPECT_FALSE(Me().IsVisited("Survey"));

    const auto open = [&](const std::string& name) {
        const SimpleAction action = SimpleActionController::GetAction(name);
        if (action.Execute) action.Execute(launcher->Game().WidestContext(), {});
    };
    support::ExpectError("Can't find modal type for nothing");
    open("nothing");
    // As a number, 4 gets past the search for a type and fails for want of a view. The name
    // levelstart then shows that upper and lower case do not matter.
    support::ExpectError("Can't find modal view for 4");
    open("4");
    open("levelstart");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 5));
}

TEST_F(Logic, SigningInWithoutAConnectionSaysSo) {
    Play("offline; wait 1");
    // Succeeds although nobody gets signed in: the window is the answer, and the visit is marked
    // all the same.
    EXPECT_TRUE(Run("login_third_party", {}).Succeeded());
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }, 5));
    EXPECT_TRUE(Me().IsVisited("LoginThirdParty"));
}

TEST_F(Logic, ShowScreenEndsWhateverComesOfIt) {
    // An empty name, an unknown one and a real one all have to end, or whatever waits for the
    // action would hang.
    for (const char* screen : {"", "nowhere", "EpisodeScreen"})
        EXPECT_TRUE(Run("ShowScreen", {{"screen", screen}}).Succeeded());
    // Counted after the loop, so only the forced showing can add to it. The parameter force works
    // by being there, as its value is empty.
    const int visits = Screens().GetVisitsCountPerSession(ScreenType::EpisodeScreen);
    const auto again = Run("ShowScreen", {{"screen", "episodescreen"}, {"force", ""}});
    EXPECT_FALSE(again.IsDone());
    EXPECT_TRUE(WaitUntil([&] { return again.Succeeded(); }, 10));
    EXPECT_EQ(Screens().GetVisitsCountPerSession(ScreenType::EpisodeScreen), visits + 1);
}

}  // namespace

}  // namespace Zelk
