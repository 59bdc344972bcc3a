/*
 * Checks PutFarMomentsRight, which shifts the times kept in a save when the device clock jumps.
 * MomentsOfSave walks the save by its type descriptions and hands over the numbers whose names
 * speak of time, so the first two tests can fill them all and compare them after one or more
 * corrections. The later tests follow chosen fields, partly through Device, which keeps true time
 * apart from the error of the clock. Each correction takes the clock as it reads now and as it
 * read just before, so a sequence of jumps has to carry the former reading along.
 */
#include "Game.h"
#include "player/StoredMoments.h"
#include "support/player/SpeaksOfTime.h"

#include <map>
#include <set>

namespace Zelk {
namespace {

// Goes over all numbers in the save whose names speak of a time. What is empty gets one element first.
class MomentsOfSave {
public:
    using Visit = std::function<void(const std::string& path, const base::Type& type, void* number)>;

    static void Each(PBGame::PBPlayer& player, const Visit& visit) {
        Walk(base::TypeOf<PBGame::PBPlayer>(), &player, "", visit);
    }

private:
    // The path holds field names but no list positions or map keys, so all elements of a container
    // share one: each quest's creation is ObjectivesInProgress.CreatedAt. The lists of exceptions
    // below rely on that. Since empty containers and pointers are filled on the way, a type that
    // could hold itself through them would never come to an end.
    static void Walk(const base::Type& type, void* value, const std::string& path, const Visit& visit) {
        const auto walkElement = [&](const void*, const void* element) {
            Walk(*type.element, const_cast<void*>(element), path, visit);
        };
        switch (type.kind) {
        case base::Kind::Integer:
        case base::Kind::Real:
            // Judges just the last part of the path. Without a dot, npos + 1 wraps to 0 and the
            // whole path is taken. A number straight in a map goes by the name of the map.
            if (support::SpeaksOfTime(path.substr(path.find_last_of('.') + 1))) visit(path, type, value);
            break;
        case base::Kind::Class:
            for (const base::Member& field : type.described().Members()) {
                if (field.what != base::Member::What::Field) continue;
                Walk(*field.type, field.At(value), path + (path.empty() ? "" : ".") + field.name, visit);
            }
            break;
        case base::Kind::List:
            if (type.count(value) == 0 && type.append) type.append(value);
            type.Each(value, walkElement);
            break;
        case base::Kind::Map:
            if (type.count(value) == 0) {
                // Without this one element with a default key, the times inside map entries would
                // go unseen in a fresh player.
                const base::Value key(*type.key), element(*type.element);
                type.insert(value, key.At(), element.At());
            }
            type.Each(value, walkElement);
            break;
        case base::Kind::Optional:
        case base::Kind::Pointer:
            if (!type.get(value)) type.make(value);
            Walk(*type.element, type.get(value), path, visit);
            break;
        default:
            break;
        }
    }
};

// Who looks after the moments that have no line in StoredMoments.cpp.
const std::map<std::string, std::string> elsewhere{
    {"SaveTime", "is set by each save"},
    {"DailyTriviaStartDate", "a cycle that cannot be begins anew"},
    {"GameEventStates", "an event's runnings rest in the PeriodLedger"},
    {"RaceEventStates", ""},
    {"RoyaleEventStates.CurrentStartTimestamp", ""},
    {"TeamEventStates", ""},
    {"WeeklyLeaderboardState", ""},
    {"Gacha.PaidRollTimes", "a count"},
    {"LevelStates.NumTimesPlayed", "a count"},
    {"Locations", "no code reads these, and they stay as they came"},
    {"Passports", ""},
    {"WorldCity", ""},
    {"GiftSentDict", ""},
    {"AdCooldownEndTime", ""},
    {"QuestProgress", ""},
    {"OrphanObjectivesInProgress", ""},
    {"SocialData", ""},
    {"TutorialPersistentData", ""},
    {"PromotionData.ActivePromotionEndTime", ""},
    {"ForcedActivePromotions", ""},
    {"MoonAccessState", ""},
    {"LastAnsweredTriviaTime", ""},
    {"AnnouncementLastShowTimestamp", ""},
    {"LastVisitTimeStamp", ""},
    {"DailyLoginData", ""},
};

// now is 120 days after firstRelease, so a clock set back by 200 or 400 days reads a time before
// the first release.
constexpr double firstRelease = 1767225600, now = 1777593600, longestWait = 86400;  // in January and May 2026
constexpr double minute = 60, hour = 3600, day = 86400;

// They may be over sooner by a clock that was wrong, and never later.
const std::set<std::string> shortWaits{"NextLifeTimestamp",
                                       "LastAskHelpTimestamp",
                                       "PBTipJarData.LastSelectedTipJarTimestamp",
                                       "RoyaleEventStates.LastRoundFinishTime",
                                       "AdData.CooldownEndTime",
                                       "Gacha.FreeRollAvailableTimestamp"};

// A key covers its field and everything below it, so GameEventStates stands for the times of every
// event. Just the leading characters are compared, and the texts beside the keys are not used.
bool IsLookedAfterElsewhere(const std::string& path) {
    return std::ranges::any_of(elsewhere, [&](const auto& known) { return path.starts_with(known.first); });
}
void Set(const base::Type& type, void* number, double moment) {
    type.kind == base::Kind::Real ? type.SetReal(number, moment) : type.SetInteger(number, int64_t(moment));
}
double Get(const base::Type& type, void* number) {
    return type.kind == base::Kind::Real ? type.Real(number) : double(type.Integer(number));
}

// The fields whose number is not between the first release and the end of the longest wait, once all were put right.
std::set<std::string> LeftWrongFrom(double wrong) {
    PBGame::PBPlayer player;
    // As if the whole save had been written under the wrong clock. This walk also makes the
    // elements that the second one looks at.
    MomentsOfSave::Each(player, [&](auto&, const base::Type& type, void* number) { Set(type, number, wrong); });
    PutFarMomentsRight(player, TestConfig(), now, wrong);
    std::set<std::string> left;
    MomentsOfSave::Each(player, [&](const std::string& path, const base::Type& type, void* number) {
        const double moment = Get(type, number);
        // A short wait left in the far past is merely over. Left far ahead it would still hold the
        // player up, so that is reported.
        const bool isOver = moment < firstRelease && shortWaits.contains(path);
        if (!isOver && (moment < firstRelease || moment > now + longestWait)) left.insert(path);
    });
    std::erase_if(left, IsLookedAfterElsewhere);
    return left;
}

// Both wrong clocks, the start of 2010 and 3e8 seconds ahead, lie outside the range LeftWrongFrom
// accepts, so a field that is not moved shows up by its path.
TEST(StoredMoments, EachInTheSaveComesRightAfterAWrongClock) {
    constexpr double emptyBattery = 1262304000, tenYearsAhead = now + 3e8;
    EXPECT_THAT(LeftWrongFrom(emptyBattery), testing::IsEmpty()) << "add a line to StoredMoments.cpp";
    EXPECT_THAT(LeftWrongFrom(tenYearsAhead), testing::IsEmpty());
}

// No time passes between the steps, and every moment has to read as before. Most rows add up to
// zero. In {2, -1, 1} the clock ends two days on, where the first step left it: those days count
// as time that passed, and just the step back and forth cancels out.
TEST(StoredMoments, EachIsWhatItWasOnceTheClockIsBack) {
    for (const std::vector<double>& days : std::vector<std::vector<double>>{
             {-1, 1}, {-30, 30}, {-200, 200}, {1, -1}, {400, -400}, {0.4, -1, 1}, {2, -1, 1}, {-1, -1, 2}}) {
        PBGame::PBPlayer player;
        MomentsOfSave::Each(player, [](auto&, auto& type, void* number) { Set(type, number, now - 2 * hour); });
        player.InfiniteLifeEndTimestamp = int64_t(now + hour);
        double clock = now;
        for (const double jump : days) {
            const double before = std::exchange(clock, clock + jump * day);
            PutFarMomentsRight(player, TestConfig(), clock, before);
        }
        EXPECT_EQ(player.InfiniteLifeEndTimestamp, int64_t(now + hour)) << testing::PrintToString(days);
        // The one moment in the future has been checked. It gets the common value because the walk
        // below measures every field against two hours before now.
        player.InfiniteLifeEndTimestamp = int64_t(now - 2 * hour);
        MomentsOfSave::Each(player, [&](const std::string& path, auto& type, void* number) {
            if (IsLookedAfterElsewhere(path)) return;
            // Negative if the moment went ahead. For a short wait min keeps just that negative
            // part, so an hour too early passes and an hour too late does not.
            const double aged = now - 2 * hour - Get(type, number);
            EXPECT_NEAR(shortWaits.contains(path) ? std::min(aged, 0.0) : aged, 0, 1)
                << path << testing::PrintToString(days);
        });
    }
}

// An hour of endless hearts, and a quest that has begun two hours ago.
TEST(StoredMoments, WhatLastsKeepsWhatIsLeftUntilTheClockIsRightAgain) {
    struct Case {
        const char* what;
        std::vector<double> clock;  // then ten minutes pass by each but the last
        double left, age;
    };
    // In "right again" the second jump goes from now - day + 10 minutes to now + 10 minutes. It is
    // exactly one day and undoes the first, so 50 minutes of the hour are left. The eight hours of
    // "a night away" are simply time that passed: the hearts are over and the quest is 10 hours
    // old.
    for (const Case& one :
         {Case{"a day behind", {now - day}, hour, 2 * hour},
          Case{"right again", {now - day, now + 10 * minute}, 50 * minute, 2 * hour + 10 * minute},
          Case{"a month behind", {now - 30 * day, now + hour}, 0, 3 * hour},
          Case{"right after it ran ahead", {now - 400 * day, now - 400 * day + 8 * hour}, 0, 10 * hour},
          Case{"a night away", {now + 8 * hour}, 0, 10 * hour},
          Case{"a day behind after a night away", {now + 8 * hour, now - day}, 0, 10 * hour + 10 * minute},
          Case{"a glance ahead", {now + day, now + 10 * minute}, 50 * minute, 2 * hour + 10 * minute}}) {
        PBGame::PBPlayer player;
        player.InfiniteLifeEndTimestamp = int64_t(now + hour);
        player.ObjectivesInProgress["quest"].CreatedAt = now - 2 * hour;
        double before = now;
        for (const double moment : one.clock) {
            PutFarMomentsRight(player, TestConfig(), moment, before);
            // What the untouched clock would show ten minutes later; the next jump is measured
            // from here.
            before = moment + 10 * minute;
        }
        const double end = one.clock.back();
        EXPECT_NEAR(std::max(0.0, double(player.InfiniteLifeEndTimestamp) - end), one.left, 1) << one.what;
        EXPECT_NEAR(end - player.ObjectivesInProgress["quest"].CreatedAt, one.age, 1) << one.what;
    }
}

// Ten minutes pass after each step, and each time something is noted: a gift of an hour, a basket and a task.
class Device {
public:
    Device() { Note(); }

    void LeaveFor(double seconds) { Jump(seconds, seconds); }
    // No time passes here, unlike in LeaveFor, where _ahead stays as it is. PutFarMomentsRight
    // gets two readings in both cases and has to tell them apart by these.
    void SetClockBy(double seconds) { Jump(seconds, 0); }
    double Clock() const { return _time + _ahead; }

    // By how much anything is older than it was noted, in days.
    double MostLost() const {
        // A note belongs at its true time plus the present error of the clock. If the clock was
        // put a day ahead and a note did not follow, a day is lost. Starting from 0 leaves out
        // moments that came out too new.
        double lost = 0;
        for (const auto& [name, time] : _noted) {
            const double gift = double(*player.Inventory->InfiniteBoostersTimeStamps.Find(name)) - hour;
            const double basket = *player.BasketData->LastPurchaseTimestamp.Find(name);
            const double task = player.ObjectivesInProgress.Find(name)->CreatedAt;
            lost = std::max(lost, (time + _ahead - std::min({gift, basket, task})) / day);
        }
        return lost;
    }

    PBGame::PBPlayer player;

private:
    void Jump(double clock, double time) {
        const double before = Clock();
        _time += time;
        _ahead += clock - time;
        // The older notes are moved before a new one is written by the new clock; the other way
        // round the fresh note would be moved too.
        PutFarMomentsRight(player, TestConfig(), Clock(), before);
        Note();
    }
    void Note() {
        if (!player.Inventory) player.Inventory.emplace();
        if (!player.BasketData) player.BasketData.emplace();
        const std::string name = std::to_string(_noted.size());
        _noted[name] = _time;
        player.Inventory->InfiniteBoostersTimeStamps[name] = int64_t(Clock() + hour);
        player.BasketData->LastPurchaseTimestamp[name] = player.ObjectivesInProgress[name].CreatedAt = Clock();
        _time += 10 * minute;
    }

    std::map<std::string, double> _noted;
    double _time = now, _ahead = 0;
};

TEST(StoredMoments, InWhateverStepsTheClockComesHomeNothingIsLost) {
    // In days. The third jump takes back the sum of the first two, so 30 and -2 are followed by
    // -28 and the clock ends without error.
    constexpr double steps[] = {1, -1, 2, -2, 15, -15, 30, -30, 30 + hour / day, -30 - hour / day};
    for (const double away : {0, 7}) {
        for (const double first : steps) {
            for (const double second : steps) {
                Device device;
                if (away > 0) device.LeaveFor(away * day);
                device.SetClockBy(first * day);
                device.SetClockBy(second * day);
                if (first + second != 0) device.SetClockBy(-(first + second) * day);
                // A few days forward, of many back, are taken for a few days without the game.
                const bool seemsAway = first < 0 && second > 0 && second < -first / 2;
                // Less than a day moves nothing, so the last hour passes.
                EXPECT_LT(device.MostLost(), (seemsAway ? second : 0) + 0.05) << away << " " << first << " " << second;
            }
        }
    }
}

// Sets a wrong clock right piece by piece. Leaving out the steps that pass without the game, each
// row adds up to zero, as 365 - 15 - 350 does, so the old notes should end where they belong.
TEST(StoredMoments, AClockThatIsSetRightInPartCostsNothingLater) {
    struct Step {
        double days;
        bool passes = false;  // without the game
    };
    constexpr double hours = 7 * hour / day;  // less than a day moves nothing
    for (const std::vector<Step>& steps : std::vector<std::vector<Step>>{
             {{365}, {-15}, {1, true}, {1, true}, {-350}},  // the day, and the year only two days later
             {{365}, {15}, {-15}, {2}, {-367}},
             {{7, true}, {-2}, {-hours}, {2 + hours}}}) {
        Device device;
        for (const Step& step : steps)
            step.passes ? device.LeaveFor(step.days * day) : device.SetClockBy(step.days * day);
        EXPECT_LT(device.MostLost(), hours + 0.05) << steps.size() << " steps from " << steps[0].days;
    }
}

// Runs one round of clock changes twenty times. A gift is claimed whenever the clock shows a day
// since the last claim, and all rounds together may bring no more gifts than a single round has
// steps.
TEST(StoredMoments, WhoeverTurnsTheClockOnAndOnGetsNoMoreThanByTheFirstTime) {
    for (const std::vector<double>& days : std::vector<std::vector<double>>{
             {1, -1}, {-1, 1}, {30, -30}, {1, 1, -2}, {-2, 1, 1}, {2, -1, -1}, {5, -10, 5}, {1, -1, 2, -2}}) {
        Device device;
        device.player.InfiniteLifeEndTimestamp = int64_t(now + hour);
        device.player.BasketData->LastClaimTimestamp["daily"] = now;
        size_t gifts = 0;
        for (int turn = 0; turn < 20; turn++) {
            for (const double jump : days) {
                device.SetClockBy(jump * day);
                EXPECT_LE(double(device.player.InfiniteLifeEndTimestamp) - device.Clock(), hour);
                // Taken after the jump, so it is the claim as the correction left it, and a new
                // claim goes straight into the save.
                double& claim = device.player.BasketData->LastClaimTimestamp["daily"];
                if (device.Clock() - claim < day) continue;
                claim = device.Clock();
                gifts++;
            }
        }
        EXPECT_LE(gifts, days.size()) << testing::PrintToString(days);
    }
}

TEST(StoredMoments, WhatFormerReleasesKnewOfTheClockGoesOn) {
    // The old quest was made 40 days before now and the new one an hour after it. Where
    // ClockDoubtedSince is now, just the new one follows the jump. Where it is 0, both lie after
    // it and both move by 30 days.
    const struct {
        const char* state;
        double doubtedSince, setBackBy, jump, movesOld, movesNew;
    } cases[] = {{"ahead", now, -30 * day, -30 * day, 0, -30 * day},
                 {"taken back", now, 30 * day, 30 * day, 0, 30 * day},
                 {"behind", 0, 30 * day, 30 * day, 30 * day, 30 * day},
                 {"without a date", now, 0, 30 * day, 0, 30 * day}};
    for (const auto& one : cases) {
        PBGame::PBPlayer player;
        player.ClockDoubtedSince = one.doubtedSince;
        player.ClockSetBackBy = one.setBackBy;
        player.ObjectivesInProgress["old"].CreatedAt = now - 40 * day;
        player.ObjectivesInProgress["new"].CreatedAt = now + hour;
        PutFarMomentsRight(player, TestConfig(), now + 2 * hour + one.jump, now + 2 * hour);
        EXPECT_EQ(player.ObjectivesInProgress["old"].CreatedAt, now - 40 * day + one.movesOld) << one.state;
        EXPECT_EQ(player.ObjectivesInProgress["new"].CreatedAt, now + hour + one.movesNew) << one.state;
    }
}

}  // namespace
}  // namespace Zelk
