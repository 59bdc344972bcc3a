/*
 * Brings the game close to the moment when events end, crosses it with a level, a window or a
 * reminder pending, and checks what is then shown, paid or announced. Begin sets the clock to
 * 07:20, starts the player and walks to the place in question by a Play script. The usual step
 * over the end is "days 0.03", about 43 minutes, which leads from 07:20 to shortly after 08:00.
 * The parameterised suites repeat one check for several windows or ways.
 */
#include "base/Days.h"
#include "core/text/LetterCase.h"
#include "events/core/EventsFixture.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "services/notifications/LocalNotificationsScheduler.h"

namespace Zelk {
namespace {

// A level or a window that is open while its event comes to its end, at eight in the morning.
class EndOfEvent : public EventsFixture {
protected:
    // The date comes before StartFrom, so that the game starts among the events of that day. The
    // steps follow only after a pause of 2, when the home screen has had time to settle.
    void Begin(const std::string& day, const std::string& steps, int level = 61) {
        Play("date " + day + "T07:20");
        StartFrom(level);
        Play("wait 2; " + steps);
    }
};

TEST_F(EndOfEvent, AWonLevelClaimsNoMoreThanItHasBrought) {
    // Each case is a day and a way into a level; the level to start from differs where an event
    // asks for a later one.
    const struct {
        const char *day, *way;
        int level = 61;
    } cases[] = {
        {"2026-05-04", "push new_popup_city/Body; push Skip; wait 4; push level_marker_amsterdam1_0/Plate"},
        {"2026-05-06", "push side_map/Body; wait 2; push Go; wait 4; push Round/Play"},
        {"2026-05-07",
         "push popup_city/Body; wait 1; push Content/Go; wait 2; push Go; push Skip; wait 4; "
         "push Flow/Round",
         71},
        {"2026-05-08", "push mayor/Body; wait 2; push Go; wait 4; push Round/Play"},
        {"2026-05-08", "push Level/Play"},
        {"2026-05-11", "push Level/Play"},
        {"2026-05-11", "push Episode/Lounge; wait 1; push Content/Go; wait 6; push Flow/Round", 81},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(fmt::format("{} {}", one.day, one.way));
        Begin(one.day, std::string(one.way) + "; push Content/Play; board; play 2", one.level);
        // A fatal failure inside a helper returns only from that helper, so it has to be asked for
        // here before going on.
        if (HasFatalFailure()) continue;
        std::map<std::string, int> before;
        // Scores are noted in the middle of the level, before the end, so that the difference
        // afterwards is what this win has added.
        for (const auto& event : Events().GetEvents()) before[event->Uid()] = event->CurrentScore();
        // 62 seconds after 07:59 it is 08:00:02, so the event ends while the level is open, by the
        // running clock and not by a jump.
        Play(fmt::format("date {}T07:59; wait 62; moves 4; done; play 1; until Go/Next; wait 2", one.day));

        for (const auto& hook : LevelService<GameEventMatch3ManagersCollection>()->Managers()) {
            const GameEventBase* event = Events().FindGameEventByUid(hook->ActiveGameEventUid());
            const auto won = hook->WinScore();
            // A hook whose event is gone, or which has no win to tell of, leaves nothing to
            // compare.
            if (!event || !won) continue;
            // The win window may claim exactly what was added. For an event that was not there
            // before, the map gives 0.
            EXPECT_EQ(won->score, event->CurrentScore() - before[event->Uid()]) << event->Uid();
        }
        EXPECT_FALSE(IsShown("Go/Ad"));
        EXPECT_FALSE(IsShown("SuccessRanks")) << "of a group that the player has never been in";
    }
}

// A row names the day, the way to a window, and the button in it that must vanish when the event
// ends.
struct Invitation {
    const char *day, *way, *button;
};

class InvitationToEvent : public EndOfEvent, public testing::WithParamInterface<Invitation> {};

TEST_P(InvitationToEvent, EndsWithIt) {
    const auto& [day, way, button] = GetParam();
    Begin(day, way);
    // The button has to be seen first, or its absence later would prove nothing.
    EXPECT_TRUE(WaitUntil([&] { return IsShown(button); }, 5));
    Play("wait 1; days 0.03; wait 5");
    EXPECT_FALSE(IsShown(button));
}
INSTANTIATE_TEST_SUITE_P(
    Each, InvitationToEvent,
    testing::Values(
        Invitation{"2026-05-11", "event dailycollect", "Content/Play"},
        Invitation{"2026-05-10", "event oceanleague", "Content/Go"},
        Invitation{"2026-05-11", "push competition/Body", "Content/Go"},
        Invitation{"2026-05-11", "push discorush_hud/Body", "Invitation/Start"},
        Invitation{"2026-05-06", "push side_map/Body", "Go"},
        Invitation{"2026-05-06", "push side_map/Body; wait 2; push Go; wait 4; push Round/Play", "Content/Play"},
        Invitation{"2026-05-06",
                   "push side_map/Body; wait 2; push Go; wait 4; event lanterntrail 300; wait 1; push Flow/Rank",
                   "Content/Go"}));

// The parameter is what the player does as time runs out: nothing, or standing in a booster's
// window that he then closes.
class EndOfLostRound : public EndOfEvent, public testing::WithParamInterface<const char*> {};

TEST_P(EndOfLostRound, LeadsHome) {
    // One move is left and then wasted, so the round is lost while the event still runs.
    Begin("2026-05-06", "push side_map/Body; wait 2; push Go; wait 4; push Round/Play; push Content/Play; board; "
                        "moves 1; waste 1; until Content/GiveUp");
    while (IsShown("Content/GiveUp")) Play("push Content/GiveUp; wait 4");  // first he reads what is at stake
    // Before the end the window still offers another round; after the steps of the parameter it
    // must lead to the home screen instead.
    EXPECT_EQ(TextOf("Content/Play/Text"), "Try again");
    Play(std::string(GetParam()) + "; until Level/Play 15");
}
INSTANTIATE_TEST_SUITE_P(Each, EndOfLostRound,
                         testing::Values("days 0.03",
                                         "push Boosters/List/Booster/Body/Plate; wait 1; days 0.03; wait 2; back"));

TEST_F(EndOfEvent, NobodyPaysForWhatNoLongerCounts) {
    // The first round gives up while the event runs, the second after its end.
    for (const char* time : {"", "days 0.03; "}) {
        Begin("2026-05-04", "push Level/Play; push Content/Play; board; play 2; moves 1; waste 1; until Content/GiveUp",
              18);
        Play(std::string(time) + "push Content/GiveUp; wait 4");
        // !*time is true in the round without a jump, and only there does giving up still cost
        // something worth a warning.
        EXPECT_EQ(IsShown("Content/GiveUp"), !*time) << "a warning of what he loses";
    }
}

TEST_F(EndOfEvent, TheStartWindowLeadsToTheResultOfACompetition) {
    // The script waits for the panel with the players before it crosses the end, so the window is
    // open when the competition closes.
    Begin("2026-05-08",
          "event cookingfair 20; event cookingfair 20; wait 2; push competition/Body; push Reward/Collect; wait 5; "
          "back; wait 2; back; wait 1; push Level/Play; until StartPanel/Players; days 0.03; wait 5",
          26);
    EXPECT_FALSE(IsShown("StartPanel/Players"));
    Play("push Over/Results; until EventLeaderboardModal");
}

// Each reminder rings by day, whatever feature it is from, and one of an end before that.
TEST_F(EndOfEvent, IsNotToldAtNightOrTooLate) {
    Begin("2026-05-05", "");
    // The game's own time stays the same while the zone moves, so one event's end falls at
    // different local hours, some of them at night.
    for (const int hours : {-8, -5, 0, 2, 9}) {
        base::Clock::SetZone(std::chrono::hours(hours));
        Play("pause; wait 0.1");
        int ends = 0;
        for (const auto& one : Service<LocalNotificationsScheduler>()->ServerList()) {
            SCOPED_TRACE(fmt::format("{} at UTC{:+}", one.Id.value_or(""), hours));
            const base::Moment due = base::Clock::Now() + std::chrono::seconds(one.Time);
            // Rounded down to whole hours, 20:59 counts as 20 and is still allowed, while 21:00 is
            // too late.
            const auto hour = std::chrono::floor<std::chrono::hours>(base::LocalTimeOfDay(due)).count();
            EXPECT_TRUE(hour >= 9 && hour < 21) << hour;
            for (const auto& event : Events().GetEvents()) {
                // Reminders of an end carry the event's uid in capitals; the others only have to
                // keep to the hours.
                if (one.Id.value_or("") != "GAME_EVENT_END_NOTIFICATION_" + ToUpperInvariant(event->Uid())) continue;
                EXPECT_LT(due, event->GetNextEndTime());
                ends++;
            }
        }
        // Without this count, a list with no reminders of an end would pass.
        EXPECT_GT(ends, 3);
        Play("resume");
    }
}

TEST_F(EndOfEvent, CallsNobodyBackWhoHasWonAll) {
    Begin("2026-05-06", "");
    // The list is read after a pause, as for a player who has just left the game.
    const auto callsBack = [&] {
        Play("pause; wait 0.1; resume");
        return std::ranges::any_of(Service<LocalNotificationsScheduler>()->ServerList(), [](const auto& one) {
            return one.Id.value_or("") == "GAME_EVENT_END_NOTIFICATION_OCEANLEAGUE";
        });
    };
    // The reminder must be there at first, so that its absence after the win means something.
    EXPECT_TRUE(callsBack());
    Play("event oceanleague 9999; wait 1");
    EXPECT_FALSE(callsBack());
}

// It tells how it went, and pays for taking part.
TEST_F(EndOfEvent, TheJigsawSaysThatTimeIsUp) {
    Begin("2026-05-10", "event oceanleague 30; wait 1; event oceanleague; wait 6");
    // 0.7 hours are 42 minutes: the first step passes 08:00, the second goes back before it, the
    // third passes it again. The same open window has to follow each time.
    for (const double hours : {0.7, -0.7, 0.7}) {  // and a clock that was wrong
        Play(fmt::format("days {}; wait 5", hours / 24));
        EXPECT_EQ(TextOf("Content/Go/Text"), hours > 0 ? "Continue" : "Play");
        // The gift is on show only while the picture can still be finished.
        EXPECT_EQ(IsShown("Content/Gift"), hours < 0) << "the whole picture's gift";
    }
    const int64_t coins = Coins();
    Play("push Content/Go; wait 2");
    EXPECT_GT(Coins(), coins);
}

}  // namespace
}  // namespace Zelk
