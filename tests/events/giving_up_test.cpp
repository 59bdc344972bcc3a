/*
 * Compares what a level warns its player of with what giving up really takes. Belongings notes
 * everything that can be lost as named numbers, before the level and after it, and a number that
 * has dropped counts as taken. The level's own list of losses is put under the same names, so the
 * two sets can be compared directly. The last test needs no game and checks how a list of losses
 * is divided between the two warning windows.
 */
#include "events/competition/CompetitionGameEvent.h"
#include "events/core/EventsFixture.h"
#include "events/race/RaceEventManager.h"
#include "events/royale/RoyaleEventManager.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "social/stealing/StealingManager.h"

#include <set>

namespace Zelk {

// A player who takes part in all that runs on a day, and gives up a level.
class GivingUp : public EventsFixture {
protected:
    using Type = OutOfMovesContentTypes;

    // All that a lost level can take, as it stands outside of levels.
    std::map<std::string, int> Belongings() {
        // An event's score stands under its uid and its streak under the uid with " streak" added.
        // The test names the losses in the same way, so both have to change together.
        std::map<std::string, int> all;
        all["RuveduPerks"] = Service<IPlayerManager>()->Player()->PlayerDO().Stats->ButlerStreak;
        // An open round counts one more than its step, so losing a round at step 0 still shows as
        // a drop from 1 to 0.
        for (const auto& royale : Service<RoyaleEventManager>()->GetEvents())
            all[royale->Uid()] = royale->IsRoundOpen() ? 1 + royale->CurrentStep() : 0;
        // Only joined races are listed; one that the player has not entered can take nothing from
        // him.
        for (const auto& race : Service<RaceEventManager>()->GetEvents(&RaceEvent::Joined)) {
            all[race->Uid()] = race->CurrentScore();
            all[race->Uid() + " streak"] = race->GetMultiplierInfo(false).current;
        }
        for (const auto& event : Events().GetEvents(&GameEventBase::IsActive)) {
            all[event->Uid()] = event->CurrentScore();
            all[event->Uid() + " streak"] = event->Streak().Multiplier(false);
        }
        all["WeeklyTournament streak"] = Service<WeeklyLeaderboardManager>()->Streak().Multiplier(false);
        return all;
    }

    // Streaks have to stand above their lowest value, or giving up could not lower them and the
    // comparison would overlook them.
    void BeOnAStreak() {
        for (const auto& event : Events().GetEvents(&GameEventBase::IsActive)) {
            for (int win = 0; win < 5; win++) event->Streak().DecrementFailedAttempt();
        }
        for (int win = 0; win < 5; win++) Service<WeeklyLeaderboardManager>()->CountWin();
        Play("streak 3");
    }
};

TEST_F(GivingUp, WhatGivingUpCostsIsWhatIsThenTaken) {
    // A day gives the date, the steps by which the player takes part in what runs then, and the
    // least that he must lose.
    const struct {
        const char *date, *takesPart;
        std::set<std::string> taken;  // at least
    } days[] = {
        {"2026-05-07T12:00",
         "race foodcarnival join; wait 1; race foodcarnival 2; royale join; royale win 2",
         {"RuveduPerks", "balloonroyale", "dailycollect", "dailycollect streak", "Stealing", "cookingfair",
          "cookingfair streak", "foodcarnival", "WeeklyTournament streak"}},
        {"2026-05-10T12:00",
         "race discorush join; wait 1; race discorush 5",
         {"RuveduPerks", "dailycollect", "dailycollect streak", "Stealing", "ruveduoscars", "ruveduoscars streak",
          "WeeklyTournament streak"}},
    };
    for (const auto& day : days) {
        SCOPED_TRACE(day.date);
        Play(std::string("date ") + day.date);
        StartFrom(52);
        Play(std::string("wait 2; ") + day.takesPart + "; wait 1");
        BeOnAStreak();
        // On the day when this event runs, it gets 40 points and its intro is done with, so that
        // it has something to lose.
        if (auto* night = Events().FindGameEventByUid<CompetitionGameEvent>("ruveduoscars"); night->IsActive()) {
            night->AddScore(40, false);
            night->MarkIntroDone();
        }
        // This is taken before the level is opened, because points at stake can leave the score as
        // soon as it begins.
        const auto before = Belongings();
        // The seed makes the board the same each time, and with it what six plays collect.
        Play("seed 3; level 52; board; play 6; wait 1");

        std::set<std::string> named, taken;
        // The losses are asked for while the level is open, as its service belongs to the level.
        const auto losses = LevelService<GameEventMatch3ManagersCollection>()->Losses();
        for (const LevelLoss& loss : losses) {
            // Losses without an event, such as the perks or the stealing, go by the name of their
            // type.
            const std::string name = loss.EventUid.empty() ? base::ToText(loss.Type) : loss.EventUid;
            named.insert(name + (loss.IsStreak ? " streak" : ""));
            EXPECT_TRUE(engine::Assets::Has<engine::Sprite>(loss.Sprite)) << name;
        }
        // What lies on the board would be a win's.
        for (const auto& hook : LevelService<GameEventMatch3ManagersCollection>()->Managers()) {
            // What was collected on the board is not yet in any event's score, so Belongings could
            // not show that it is gone.
            if (hook->CollectedScores() > 0) taken.insert(hook->ActiveGameEventUid());
        }
        if (Service<StealingManager>()->ScoreAtStake() > 0) taken.insert("Stealing");

        Play("back; wait 1; push Content/Leave; wait 1");
        const auto& row = *engine::Scene::Current().FindComponent<LoseLifePanel>();
        // The warning has to show one item for each loss, and is counted before Quit closes it.
        EXPECT_EQ(row.GetComponentsInChildren<RewardItem>().size(), losses.size());
        Play("push Content/Quit; wait 4");
        // A name that was not there before makes at() throw, so nothing new may appear during the
        // level.
        for (const auto& [name, amount] : Belongings()) {
            if (amount < before.at(name)) taken.insert(name);
        }
        EXPECT_EQ(named, taken);
        // Equal sets could both be too small; the day's list makes sure that the expected losses
        // were really at stake.
        EXPECT_THAT(named, testing::IsSupersetOf(day.taken));
    }
}

TEST_F(GivingUp, ABoardThatCannotBeShuffledTakesNothing) {
    // The level ends without the player's fault, and must take nothing whether he closes the
    // window or the game.
    for (const char* end : {"back; wait 4", "restart; wait 3"}) {  // the second while the window still says so
        SCOPED_TRACE(end);
        Play("date 2026-05-07T12:00");
        StartFrom(52);
        Play("wait 2; race foodcarnival join; wait 1; race foodcarnival 2; royale join; royale win 2");
        BeOnAStreak();
        const auto before = Belongings();
        const int lives = Service<ILivesManager>()->NumberOfLives();
        Play("seed 3; level 52; board; waste 1");
        // The outcome is forced, so the test does not depend on finding a board that cannot be
        // shuffled.
        Game()->DebugEnd(LevelOutcome::ShuffleFailed);
        Play(std::string("wait 4; ") + end);
        // More than before is allowed, only less is not.
        for (const auto& [name, amount] : Belongings()) EXPECT_GE(amount, before.at(name)) << name;
        EXPECT_EQ(Service<ILivesManager>()->NumberOfLives(), lives);
    }
}

// Those who run out of moves hear of the same, in two windows.
TEST(LossesOfALevel, AreToldOnceEachInTheWarnings) {
    using Type = OutOfMovesContentTypes;
    using Mode = OutOfMovesViewContentMode;
    // tiles and streak belong to the same event, "daily", and differ only in what is lost of it.
    const LevelLoss perks{Type::RuveduPerks, "", "", "", "PERKS"}, royale{Type::RoyaleEvent},
        tiles{Type::CollectionEvent, "", "12", "daily"},
        streak = LevelLoss::Streak(Type::CollectionEvent, "", 3, "daily"),
        race{Type::RaceEvent, "", "2", "carnival", "RACE"};
    // Each case gives the losses, the text of either window, and the report of the second. Perks
    // and race take a window each; perks and royale share one with a merged text; tiles and streak
    // share one too, and the report names their event once.
    const struct {
        std::vector<LevelLoss> losses;
        std::string second, third, report;
    } cases[] = {
        {{}, "", "", "oom_screen_2 []"},
        {{perks, race}, "PERKS", "RACE", "oom_screen_2 [RuveduPerks]"},
        {{perks, royale}, "KVR_OOM_RUVEDUPERKS_ROYALEEVENT_MERGED_TEXT", "", "oom_screen_2 [RuveduPerks,RoyaleEvent]"},
        {{tiles, streak}, "OOM_LOSE_ALL_OF_THIS", "", "oom_screen_2 [daily]"},
    };
    for (const auto& one : cases) {
        const OutOfMovesContentData data{.Losses = one.losses};
        EXPECT_EQ(data.WarningTextId(Mode::SecondModal), one.second);
        EXPECT_EQ(data.WarningTextId(Mode::ThirdModal), one.third);
        EXPECT_EQ(data.AnalyticsNameOf(Mode::SecondModal), one.report);
        // Both windows together hold as many losses as went in, so none is dropped on the way.
        EXPECT_EQ(data.LossesOf(Mode::SecondModal).size() + data.LossesOf(Mode::ThirdModal).size(), one.losses.size());
    }
}

}  // namespace Zelk
