/*
 * Runs the game and reads back the records that each analytics service leaves in the test folder.
 * The tests follow events from the game to those files: through a won level, a restart, a logged
 * error, traced requests and a change of screens that was cut short. The last one writes to
 * SinkFile directly to check its size limit and its behaviour on a bad folder.
 */
#include "app/account/ProfileUpdater.h"
#include "backend/transport/ITransport.h"
#include "base/File.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/device/MultiDevice.h"
#include "level/LevelFixture.h"
#include "player/IAccountManager.h"
#include "services/analytics/SinkFile.h"
#include "services/platform/VantorManager.h"
#include "support/HeardEvents.h"
#include "support/SinkRecords.h"

namespace Zelk {

namespace {

using support::TextsAt;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::Not;

class Sinks : public LevelFixture {
protected:
    // Reading moves the game on by four frames, so a call also changes the time at which later
    // steps happen. The files are read whole each time: a later call returns the earlier records
    // again, also those from before a restart.
    std::vector<base::Json> Records(const std::string& service, const std::string& call) {
        Step(4);  // the lines of one frame are written during the next
        return support::SinkRecords(folder, service, call);
    }
};

TEST_F(Sinks, AWonLevelReachesEachServiceInItsOwnForm) {
    StartFrom(2);
    const std::string email = "anna@example.org";
    // The address must be in the profile before the update sends it out, or the search through the
    // files below would find it nowhere.
    Service<IAccountManager>()->Profile().Set(&ProfileDataModel::FacebookEmail, email);
    Service<ProfileUpdater>()->UpdateProfileFromGameState();
    GoToLevel(2);
    Play("done; play 1");
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelSuccessNoLB); }));

    const auto reports = Records("publisher", "report");
    EXPECT_THAT(TextsAt(reports, "/additionalDetails/event_properties/item"),
                IsSupersetOf({"VantorSplashScreen", "VantorLoadingScreenAfterSplash", "VantorSecondLevelWin",
                              "VantorSecondLevelBonusTime", "VantorSecondLevelWinScreen"}));
    // The user properties travel with the reports, so the last report is the one that shows the
    // state after the win.
    EXPECT_EQ(TextsAt(reports, "/additionalDetails/user_properties/last_level_outcome").back(), "Win");
    EXPECT_EQ(TextsAt(reports, "/additionalDetails/user_properties/wallet_regular").back(), std::to_string(Coins()));
    const auto events = TextsAt(Records("product", "logEvent"), "/name");
    EXPECT_THAT(events, Contains("currency_flow"));
    EXPECT_THAT(events, Not(Contains("vantorFunnel")));
    // Exactly one element is expected, so the id may be sent only once in the whole run.
    EXPECT_THAT(TextsAt(Records("product", "setUserProperties"), "/vantor_uid"),
                ElementsAre(Service<VantorManager>()->vantorUDID()));
    EXPECT_THAT(TextsAt(Records("product", "setUserProperties"), "/last_location_unlocked"), Each("airport"));

    const std::string userId = Service<MultiDevice>()->GetUserId();
    for (const auto& file : std::filesystem::directory_iterator(folder / "analytics")) {
        const std::string text = base::ReadFile(file).value();
        EXPECT_THAT(text, Not(HasSubstr(userId))) << file;
        const bool writesToPlayers = file.path().stem() == "liveops";
        // Comparing two truth values checks both directions: the address must be in the liveops
        // file and must be missing from the others. The user id, in contrast, may be in none.
        EXPECT_EQ(text.find(email) != text.npos, writesToPlayers) << file;
    }
}

TEST_F(Sinks, WhatComesBeforeTheLoginWaitsForItAndArrivesOnceAlsoAfterARestart) {
    Launch();
    for (int run = 1; run <= 2; run++) {
        // These events are logged before the crash logger is initialized, so they have to wait.
        // Each brings a battery_status of its own, to see that this value is the one that arrives.
        for (const char* step : {"a", "b"}) Analytics::LogEvent({"early", {{"mark", step}, {"battery_status", "own"}}});
        ASSERT_TRUE(WaitUntil([&] { return CrashLoggerService::IsInitialized(); }));
        Analytics::LogIapCurrency({.Price = 1.99, .StoreProductId = "coins"});
        ASSERT_TRUE(Arrive());
        // The first run leaves one purchase and the second makes it two, since the records outlive
        // the restart. A purchase sent again after the restart would make it three.
        EXPECT_EQ(TextsAt(Records("product", "logRevenue"), "/productId").size(), size_t(run));
        // The restart comes after the first run only. The second run then logs its early events
        // into a game that is starting again.
        if (run == 1) launcher->Game().Restart();
        Step(2);
    }
    EXPECT_THAT(TextsAt(Records("product", "logEvent"), "/properties/mark"), ElementsAre("a", "b", "a", "b"));
    const auto reports = Records("publisher", "report");
    EXPECT_THAT(TextsAt(reports, "/additionalDetails/event_properties/mark"), ElementsAre("a", "b", "a", "b"));
    // Two events in each of two runs make four. Other reports may carry other values, so only the
    // number of "own" is fixed.
    EXPECT_THAT(TextsAt(reports, "/additionalDetails/event_properties/battery_status"), Contains("own").Times(4));
    EXPECT_THAT(TextsAt(Records("liveops", "trackPurchase"), "/event"), ElementsAre("Purchase", "Purchase"));
}

TEST_F(Sinks, AnErrorLineBecomesAReportWithTheLastBreadcrumbs) {
    // The error has to be announced before it is logged.
    support::ExpectError("the gate is stuck");
    StartFrom(2);
    base::LogError("the gate is stuck");
    const auto crashes = Records("crashes", "report");
    ASSERT_THAT(TextsAt(crashes, "/message"), ElementsAre("the gate is stuck"));
    // The breadcrumb comes from StartFrom, long before the error, so the log holds earlier lines
    // and not just the one that caused the report.
    EXPECT_THAT(crashes[0]["log"].dump(), HasSubstr("Finishing transition to screen EpisodeScreen, success=True"));
    EXPECT_THAT(crashes[0]["stack"].dump(), Not(HasSubstr("base::Log")));
    // The id is compared with the one in the crash report, so both services must name the player
    // alike.
    EXPECT_THAT(TextsAt(Records("errors", "notify"), "/user/id"), ElementsAre(crashes[0]["keys"]["UserId"]));
}

TEST_F(Sinks, ASampledPlayersSpansShowStepsTablesAndRequests) {
    // The override must be in place before the start. At 100 percent the sample takes in whichever
    // user id the test gets.
    base::WriteFile(folder / "liveops/dashboard.json", R"({"variables": {"Config_Overrides": {
        "SystemConfig": {"default": {"DetailedAnalyticsUsersPercent": 100}}}}})");
    StartFrom(2);
    const auto spans = Records("spans", "span");
    EXPECT_THAT(TextsAt(spans, "/name"), IsSupersetOf({"initial_loading", "all_configs_load_vital"}));
    EXPECT_THAT(base::Json(spans).dump(), HasSubstr("RegisterAnalyticsCommand"));
    EXPECT_THAT(base::Json(spans).dump(), HasSubstr("config_load_success/BoosterConfig"));

    // The name of the span is later compared as a whole with "/probe", so the query with its user
    // must have been cut off.
    HttpRequest request{.method = "HEAD", .path = "/probe?user=secret"};
    Service<ITransport>()->Send(request);
    Play("pause; wait 1; resume");
    EXPECT_THAT(TextsAt(Records("spans", "span"), "/name"), Contains(HasSubstr("ScheduleNotifications")));
    EXPECT_THAT(TextsAt(Records("spans", "span"), "/name"), Contains("/probe"));
}

TEST_F(Sinks, AChangeOfScreensThatAKillCutShortIsReportedAtTheNextStart) {
    StartFrom(2);
    Screens().ShowScreen(ScreenType::EarthScreen);
    Step(3);
    // A real kill cannot be staged inside the test. The record is therefore copied while the
    // screens are still changing, the game is quit in the normal way, which removes the file, and
    // the copy is put back.
    const auto record = base::ReadFile(folder / "Funnels/LoadingScreens");
    launcher.reset();
    EXPECT_FALSE(std::filesystem::exists(folder / "Funnels/LoadingScreens")) << "quitting is no kill";

    base::WriteFile(folder / "Funnels/LoadingScreens", record.value());
    // The listener must exist before Start, because the report is made while the game starts.
    support::HeardEvents heard;
    Start();
    EXPECT_THAT(heard.Values("funnel_stuck", "stuck_details"),
                ElementsAre(testing::StartsWith("EpisodeScreen->EarthScreen|LoadingScreens|")));
}

TEST_F(Sinks, FilesAreBoundedAndADiskThatRefusesGetsOneLine) {
    int warnings = 0;
    const int listener = base::ListenToLog([&](const base::LogLine&) { warnings++; });
    // A plain file stands where the second sink needs a folder, so that sink can create nothing
    // beneath it.
    base::WriteFile(folder / "no folder", "");
    {
        // The inner block ends the life of both sinks before the log listener stops and the files
        // are measured.
        SinkFile bounded(folder, "small", 1000), refused(folder / "no folder", "small");
        for (int i = 0; i < 300; i++) {
            for (SinkFile* file : {&bounded, &refused}) file->Append("count", {{"number", std::to_string(i)}});
            // The steps at 0, 100 and 200 spread the writing over several frames. Records 201 to
            // 299 come after the last of them.
            if (i % 100 == 0) Step();
        }
    }
    base::StopListening(listener);
    // The 300 appends to the refused sink may cause one log line altogether, and the bounded sink
    // none.
    EXPECT_EQ(warnings, 1);
    for (const char* name : {"small.jsonl", "small.old.jsonl"}) {
        // The limit holds for the current file and for the old one separately. file_size throws if
        // a file is missing, so both must exist.
        EXPECT_LE(std::filesystem::file_size(folder / "analytics" / name), 1000u);
    }
    EXPECT_EQ(TextsAt(Records("small", "count"), "/number").back(), "299");
}

}  // namespace

}  // namespace Zelk
