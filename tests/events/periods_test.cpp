#include "base/Json.h"
#include "events/AllEventsFixture.h"
#include "events/core/family/EventFamilies.h"
#include "extras/trivia/DailyTriviaManager.h"
#include "player/PeriodLedger.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

// A clock that was wrong for a while crosses the edges of all that runs, and comes back. All events begin and end at
// eight in the morning, so each day of the week has its own edges; whatever has a schedule is in it by itself.
class WrongClockInEvents : public AllEventsFixture, public testing::WithParamInterface<int> {
protected:
    using Progress = std::map<std::string, std::map<std::string, double>>;  // numbers by their names, by event

    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    // What the player has reached in all that runs: every number of its state that is no note of a moment, of what was
    // shown, or of how others stand.
    Progress WhatIsReached() {
        const auto isPassing = [](const std::string& path) {
            constexpr const char* words[] = {"Last",   "Prev",    "Shown", "Wait",   "Time", "Delta", "Version",
                                             "Status", "Attempt", "Left",  "Streak", "Just", "Index"};
            return std::ranges::any_of(words, [&](const char* word) { return path.find(word) != path.npos; });
        };
        std::set<std::string> uids{"weeklyleaderboard"};
        for (const auto& family : Service<EventFamilies>()->All()) {
            for (const auto& event : family->TimedEvents()) uids.insert(event->Uid());
        }
        Progress all;
        const auto add = [&](const std::string& uid, const base::Json& state) {
            const base::Json numbers = state.flatten();
            for (const auto& [path, value] : numbers.items()) {
                if (value.is_number() && !isPassing(path)) all[uid][path] = double(value);
            }
        };
        const base::Json record = base::ToJson(base::TypeOf<PBGame::PBPlayer>(), &Record());
        for (const auto& [field, states] : record.items()) {
            if (!states.is_object() || field == "EventPeriods") continue;
            for (const auto& [uid, state] : states.items()) {
                if (uids.contains(uid) && state.is_object()) add(uid, state);
            }
        }
        add("weeklyleaderboard", record["WeeklyLeaderboardState"]);
        return all;
    }

    void ExpectNothingLost(const Progress& before) {
        const Progress now = WhatIsReached();
        for (const auto& [uid, numbers] : before) {
            for (const auto& [name, number] : numbers) {
                const auto event = now.find(uid);
                const double reached = event != now.end() && event->second.contains(name) ? event->second.at(name) : 0;
                EXPECT_GE(reached, number) << uid << name;
            }
        }
    }
    void ClaimWeek() {
        const auto week = Service<WeeklyLeaderboardManager>();
        const auto board = week->FetchFinalBoard();
        ASSERT_TRUE(WaitUntil([&] { return board.IsDone(); }, 10));
        week->EndCurrentWeeklyLeaderboard();
        TakeWhatIsOffered();
    }
    void Jump(double days) { Play(fmt::format("days {}; wait 4", days)); }
};

constexpr double tenMinutes = 10.0 / (24 * 60);

TEST_P(WrongClockInEvents, NothingIsLostAndNothingPaysTwice) {
    Play(fmt::format("date 2026-05-{:02}T07:50", 4 + GetParam()));
    StartFrom(81);
    Play("wait 1; team join Mossy Boots; wait 3");
    VisitEvents();
    WinLevel();
    Service<DailyTriviaManager>()->Answer(0);
    Play("cups 60; wait 2");
    const Progress before = WhatIsReached();
    EXPECT_GT(before.size(), 5u);

    // It is only seen, and nothing is touched.
    for (const double days : {2 * tenMinutes, -3.0, 3.0, -7.0}) {
        SCOPED_TRACE(days);
        Jump(days);
        Jump(-days);
        ExpectNothingLost(before);
    }
    // A team removes whoever is away for a month.
    Progress withoutTeam = before;
    for (const auto& event : Service<TeamEventManager>()->GetEvents()) withoutTeam.erase(event->Uid());
    Jump(730);
    Jump(-730);
    ExpectNothingLost(withoutTeam);
    // Whoever uses it takes all that it brings.
    Play("team join Mossy Boots; wait 3");
    unasked->popups = true;
    for (const double days : {2 * tenMinutes, -2 * tenMinutes, 2 * tenMinutes, 3.0, -3.0, 3.0, -3.0, 7.0, -7.0, 7.0}) {
        SCOPED_TRACE(days);
        Jump(days);
        VisitEvents();
        ClaimWeek();
        Service<DailyTriviaManager>()->Answer(0);
    }
    EXPECT_THAT(errors, testing::IsEmpty());
}
INSTANTIATE_TEST_SUITE_P(EachDay, WrongClockInEvents, testing::Range(0, 7));

// The last one waits for its player, and then makes room while he stands at home.
TEST_F(AllEventsFixture, WhoHasSeenHowItEndedFindsWhatRunsNow) {
    Play("date 2026-05-07T12:00");
    StartFrom(81);
    Play("wait 1; team join Mossy Boots; wait 3");
    VisitEvents();
    WinLevel();
    Play("teamevent roadtrip 100; wait 2; days 5; wait 4");
    VisitEvents();
    Wait(3);
    for (const auto& family : Service<EventFamilies>()->All()) {
        for (const auto& event : family->TimedEvents()) {
            const bool hasItsTime = event->ActiveTimeNow() && event->AvailableForHighestPassedLevel();
            EXPECT_TRUE(event->IsLaunched() || !hasItsTime) << event->Uid();
        }
    }
}

}  // namespace
}  // namespace Zelk
