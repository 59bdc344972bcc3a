/*
 * Checks how replies of the backend are unwrapped, read into records and turned into the game's
 * own types, and how request bodies are written. Envelope::Open judges a reply by its outer
 * status, then by its script's verdict, and only then reads the result from where the endpoint
 * keeps it. The JSON tests feed literal texts through the same converter, which forgives unknown
 * keys and odd spellings but throws BadData on values that do not fit. The last tests cover
 * conversion, storage and comparison of what was read.
 */
#include "base/Record.h"
#include "protocol/backend/Accounts.h"
#include "protocol/backend/Chat.h"
#include "protocol/backend/Envelope.h"
#include "protocol/backend/Leaderboards.h"
#include "protocol/backend/Links.h"
#include "protocol/backend/Receipts.h"
#include "protocol/backend/Steals.h"
#include "protocol/backend/TeamEvents.h"
#include "protocol/backend/Tournaments.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "support/ExpectedErrors.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace Zelk {
namespace {

template <class T>
T FromWire(std::string_view json) {
    return JsonConvertExtensions::DeserializeObject<T>(json);
}

// Folds the outcome of opening a reply into one text, so that a table can list successes and
// failures side by side. A refusal reads as status, reason code and quoted message, while
// "unreadable" covers replies that do not fit the endpoint's type.
template <class Body, class Result>
std::string VerdictOn(const Endpoint<Body, Result>& endpoint, std::string_view reply) {
    try {
        Result result{};
        Envelope::Open(endpoint, reply, base::TypeOf<Result>(), &result);
        return "success";
    } catch (const BackendError& error) {
        return fmt::format("{} {} '{}'", error.Status, error.ReasonCode, error.what());
    } catch (const base::BadData&) {
        return "unreadable";
    }
}

TEST(BackendReplies, WhatNobodyAsksForYetCanBeRead) {
    const auto events = FromWire<BCEventData>(R"({"incoming_events":[{"eventData":{"versionId":3}}]})");
    EXPECT_EQ(events.incoming_events.at(0).eventData.versionId, 3);
    const auto tournament = FromWire<BCTournamentDataEntry>(R"({"tournamentTimetable":{"tState":"ACTIVE"}})");
    EXPECT_EQ(tournament.tournamentTimetable.tState, "ACTIVE");
    EXPECT_EQ(FromWire<BCRewardEntity>(R"({"rewards":{"custom":{"coins":5}}})").rewards.custom.at("coins"), 5);
    const auto levels =
        FromWire<BCLevelLeaderboardsDataResponse>(R"({"leaderboards":{"a":{"leaderboard":[{"rank":2}]}}})");
    EXPECT_EQ(levels.leaderboards.at("a").leaderboard.at(0).rank, 2);
}

TEST(BackendEnvelope, AScriptIsJudgedFromTheOutsideIn) {
    // A status inside the response overrides the outer 200, as in the case with 500 and 7. A
    // script without success counts as 400; its reason comes from the data or else from the outer
    // reason_code, and a response that is a text becomes the message. A success whose response is
    // absent cannot be read.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"status":200,"data":{"success":true,"response":{}}})", "success"},
        {R"({"status":200,"data":{"success":true,"response":{"status":200}}})", "success"},
        {R"({"status":200,"data":{"success":true,"response":{"status":500,"reasonCode":7}}})", "500 7 ''"},
        {R"({"status":200,"data":{"success":false,"reasonCode":5,"response":"no"}})", "400 5 'no'"},
        {R"({"status":200,"reason_code":9,"data":{"success":false}})", "400 9 ''"},
        {R"({"status":403,"reason_code":40303,"status_message":"gone"})", "403 40303 'gone'"},
        {R"({"status":200,"data":{"success":true}})", "unreadable"},
        {R"({"status":200,"data":{"success":true,"response":{"VipCoins":"many"}}})", "unreadable"},
        {R"({"status":200,"data":{"succ)", "unreadable"},
        {"[]", "unreadable"},
    };
    for (const auto& [reply, verdict] : cases) EXPECT_EQ(VerdictOn(Backend::SaveGame, reply), verdict) << reply;
}

TEST(BackendEnvelope, PlainScriptsKeepTheirStatusButCanFail) {
    // The status 1 belongs to this script's own result and must not be taken for a failure.
    EXPECT_EQ(
        VerdictOn(Backend::FetchTeamVsTeamStatus, R"({"status":200,"data":{"success":true,"response":{"status":1}}})"),
        "success");
    EXPECT_EQ(VerdictOn(Backend::ResetProgression, R"({"status":200,"data":{"success":false}})"), "400 0 ''");
    // This endpoint does not look at the success flag, and the envelope built for it in the next
    // test has none.
    EXPECT_EQ(VerdictOn(Backend::SearchGroupsByName, R"({"status":200,"data":{"success":false}})"), "success");
    EXPECT_EQ(VerdictOn(Backend::Authenticate, R"({"status":200})"), "unreadable");
}

TEST(BackendEnvelope, ResultsStandWhereTheServiceHasThem) {
    // OfResult is the way back from Open: it puts a bare result where the endpoint expects it, be
    // it beside the success flag, below the response or directly in the data.
    EXPECT_EQ(Envelope::OfResult(Backend::UpdatePublicProfile, "[]"),
              R"({"status":200,"data":{"success":true,"stealEntities":[]}})");
    EXPECT_EQ(Envelope::OfResult(Backend::BrowseGroups, "[]"),
              R"({"status":200,"data":{"success":true,"response":{"data":{"results":[]}}}})");
    EXPECT_EQ(Envelope::OfResult(Backend::SearchGroupsByName, "[]"),
              R"({"status":200,"data":{"results":{"items":[]}}})");
}

TEST(BackendJson, BodiesKeepTheOrderOfTheirKeysAndTheirNulls) {
    using JsonConvertExtensions::SerializeObject;
    EXPECT_EQ(SerializeObject(BCStealData{"a\"b", 25}), R"({"targetUid":"a\"b","amount":25})");
    // An absent text is written as null and keeps its key, whereas an empty list is written as [].
    EXPECT_EQ(SerializeObject(BCConsumeLinkData{}), R"({"uid":null})");
    EXPECT_EQ(SerializeObject(BCLeaderboardConfigInput{}), R"({"leaderboardIds":[]})");
    // The float has to be written by its own shortest form. Widened to double first, 0.1f would
    // come out as 0.10000000149011612.
    EXPECT_EQ(SerializeObject(BCJoinRaceInput{"e", "s", 0.1f}),
              R"({"eventUid":"e","stageId":"s","levelSortOrder":0.1,"periodVersion":0})");
    EXPECT_THAT(SerializeObject(BCTeamData{"id", "Foxes", "Public"}),
                testing::EndsWith(R"("GroupActivity":0},"groupMembers":null})"));
    EXPECT_THAT(SerializeObject(TransactionDetail{}), testing::Not(testing::HasSubstr("product_id")));
}

TEST(BackendJson, RepliesAreReadTolerantly) {
    // Keys match whatever their case, unknown keys are skipped and null is accepted.
    EXPECT_EQ(FromWire<BCDeepLinkData>(R"({"linkstatus":"Expired","new":[1],"Deeplink":null})").LinkStatus,
              SocialLinkStatus::Expired);
    // A number that the enum has no name for is kept as it is instead of failing the whole reply.
    EXPECT_EQ(int(FromWire<BCDeepLinkData>(R"({"LinkStatus":99})").LinkStatus), 99);
    EXPECT_EQ(FromWire<BCTimeData>(R"({"server_time":"1777593600123"})").ServerTime, 1777593600123);
    // A boolean may fill a text, and 3.0 passes for a whole number.
    EXPECT_EQ(FromWire<BCAuthData>(R"({"newUser":true,"vipcoins":3.0})").newUser, "true");
    // A missing key keeps the default "US", while an explicit null clears it.
    EXPECT_EQ(FromWire<BCSummaryFriendData>("{}").Country, "US");
    EXPECT_FALSE(FromWire<BCSummaryFriendData>(R"({"Country":null})").Country);
    // Two spellings lead to the same field, and the one that comes later in the text wins.
    EXPECT_EQ(FromWire<TransactionDetail>(R"({"productId":"first","product_id":"later"})").ProductId, "later");
    EXPECT_EQ(FromWire<BCEntity>(R"({"data":{"amount":2}})").Data.text, R"({"amount":2})");
    // Category is not taken from the wire, not even under a key that differs only in case.
    EXPECT_EQ(FromWire<BCPlayerLeaderboardData>(R"({"category":"x"})").Category, "");
    EXPECT_EQ(FromWire<BCPresenceData>(R"({"user":{"id":"7"}})").User()->at("id").text, R"("7")");
    // 3000000000 is above INT_MAX and must be refused rather than wrapped.
    EXPECT_THROW(FromWire<BCStealData>(R"({"amount":3000000000})"), base::BadData);
    // Nesting this deep would exhaust the stack of a recursive reader, so it has to be refused at
    // some depth.
    EXPECT_THROW(FromWire<RawJson>(std::string(100'000, '[') + std::string(100'000, ']')), base::BadData);
}

TEST(BackendJson, AMismatchIsLoggedWithItsPlaceAndWithoutValues) {
    // The log gives the path to the field and the types, but none of the player's data that stood
    // in the reply.
    support::ExpectError("For login : Json deserialization exception: Type mismatch for key 'TeamData[].name'. "
                         "Expected: string, Found: object while deserializing type Zelk::BCAuthData");
    EXPECT_FALSE(JsonConvertExtensions::TryDeserializeObject<BCAuthData>(
        R"({"GameData":"secret","TeamData":[{"name":{"secret":1}}]})", "login"));
    EXPECT_FALSE(JsonConvertExtensions::TryDeserializeObject<BCAuthData>(""));
}

TEST(BackendRecords, ATeamBecomesTheGames) {
    // Members keep the order of the reply, z, a, m, and are not sorted by id. A null country and a
    // missing friend record both give "US". Roles are compared with their case, so "admin" makes
    // no admin.
    const RPC::TeamData team = FromWire<BCTeamData>(R"({"groupId":"t","groupType":"Private","groupMembers":{
        "z":{"role":"OWNER","summaryFriendData":{"Trophies":10,"Country":null,"HelpCount":4}},
        "a":{"role":"admin"}, "m":{"role":"ADMIN","summaryFriendData":{"Trophies":20,"Country":"DE"}}}})")
                                   .ToTeamData();
    std::vector<std::string> members;
    for (const auto& member : team.Members) {
        members.push_back(fmt::format("{} {} {} {} {}", *member.Uid, *member.Country, member.IsOwner, member.IsAdmin,
                                      member.HelpCount));
    }
    EXPECT_THAT(members, testing::ElementsAre("z US true false 4", "a US false false 0", "m DE false true 0"));
    // 10 and 20 trophies add up to 30; the member without a friend record adds nothing.
    EXPECT_EQ(team.Score, 30);
    EXPECT_EQ(team.TeamType, TeamType::TeamTypePrivate);
    // Unlike keys, this value is matched with its case, and what is not recognised counts as
    // public.
    EXPECT_EQ(FromWire<BCTeamData>(R"({"groupType":"private"})").ToTeamData().TeamType, TeamType::TeamTypePublic);
}

TEST(BackendRecords, StandingsCanBeStoredAndAreEqualInAnyOrder) {
    auto board = FromWire<BCPlayerLeaderboardData>(
        R"({"leaderboard":[{"playerId":"a"},{"playerId":"b","summaryFriendData":{"HelpCount":0}}],
        "payoutRules":[{"reward":{"custom":{"coins":100,"lives":2}},"rank":{"rankAbs":1}}]})");
    auto stored = base::Decode<BCPlayerLeaderboardData>(base::Encode(board));
    // Neither the order of the entries nor the two texts set below may make the boards unequal.
    std::swap(stored.Leaderboard[0], stored.Leaderboard[1]);
    stored.Category = "PlayersWorld";
    stored.Leaderboard[0].SummaryFriendData->LastLevelPassedId = "level3";
    EXPECT_TRUE(stored == board);
    // A count of 0 and an absent count are different, and storing the board has to preserve that.
    stored.Leaderboard[0].SummaryFriendData->HelpCount.reset();
    EXPECT_FALSE(stored == board);

    const auto event =
        FromWire<BCTeamEventData>(R"({"total_team_score":0,"members":[{"data":{"LastNudgedTimestamp":1.5}}]})");
    EXPECT_TRUE(base::Decode<BCTeamEventData>(base::Encode(event)) == event);
    EXPECT_FALSE(FromWire<BCTeamEventData>(R"({"total_team_score":0})") == BCTeamEventData());
}

TEST(BackendRecords, APeriodHoldsItsStartButNotItsEnd) {
    const auto at = [](int milliseconds) { return base::Moment(std::chrono::milliseconds(milliseconds)); };
    const Period period{.StartingAt = 1000, .EndingAt = 2000};
    EXPECT_TRUE(ContainsTime(period, at(1000)));
    EXPECT_FALSE(ContainsTime(period, at(2000)));
    // The offset is in seconds and moves the start from 1000 to -59'000, so -58'000 is already
    // inside. Were the end moved as well, it would land on -58'000 and shut this moment out.
    EXPECT_TRUE(ContainsTime(period, at(-58'000), -60));
    EXPECT_FALSE(ContainsTime(TScheduledTime{.StartingAt = 0}, at(5)));
}

}  // namespace
}  // namespace Zelk
