/*
 * Checks what the player's answer to the consent question allows, and how the platform services
 * behave with damaged files, without the cloud, or when asked for something they do not have.
 * Outcomes are preset and files written before the game starts, because the start is what reads
 * them. What arrives later is gathered in the fixture's heard list, which Answers returns after
 * running some frames.
 */
#include "base/File.h"
#include "base/Json.h"
#include "services/notifications/NotificationTray.h"
#include "services/platform/PlatformFixture.h"
#include "services/platform/PromoCode.h"
#include "services/platform/Unsupported.h"
#include "services/platform/VantorManager.h"
#include "services/reporting/VantorCrashlytics.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

using Consent = OnTheDevice;
using PlatformCoreTest = OnTheDevice;
using testing::ElementsAre;

int CrashReportsFor(VantorCrashlytics& service) {
    int reports = 0;
    base::Object owner;
    service.Reported.Add(&owner, [&](const base::Json&) { reports++; });
    // The count is returned right after this call, so a report has to be raised within it: 1 if
    // the service collects, 0 if it does not.
    service.LogException("Oops", "it broke");
    return reports;
}

TEST_F(Consent, HoldsTheFirstStartUntilItIsAnsweredAndIsNotAskedAgain) {
    // Ask leaves the question open until a button is tapped, so the start can be watched while it
    // is held.
    StandIns::Preset(StandIn::Consent, Outcome::Ask);
    Launch();
    ASSERT_TRUE(Tap("Pages/Privacy"));
    EXPECT_EQ(TextOf("Page/Safe/Lift/Card/Header/Title"), "Privacy notice");
    // The second press is meant for the question beneath the page, which must stay unanswered.
    Play("wait 0.4; back; wait 0.4; back; wait 0.4");
    EXPECT_FALSE(IsShown("Scroll/Body")) << "the back key closes the page";
    EXPECT_FALSE(launcher->Game().HasStarted()) << "but it answers nothing";

    ASSERT_TRUE(Tap("Answers/Decline"));
    ASSERT_TRUE(Arrive());
    const int64_t userId = Service<VantorManager>()->userID();
    // No button is tapped after this, so the refusal must have been kept. The user id stays too,
    // and the session count of 2 is the first start and this one.
    Restart();
    EXPECT_TRUE(Service<VantorManager>()->IsEventAndDataUsageLimited());
    EXPECT_EQ(CrashReportsFor(*Service<VantorCrashlytics>()), 0);
    EXPECT_EQ(Service<VantorManager>()->userID(), userId);
    EXPECT_EQ(Service<VantorManager>()->sessionCount(), 2);
}

TEST_F(Consent, GivenLetsTheCrashServiceCollectAndReachesLateListeners) {
    Start();
    EXPECT_FALSE(Service<VantorManager>()->IsEventAndDataUsageLimited());
    EXPECT_EQ(CrashReportsFor(*Service<VantorCrashlytics>()), 1);
    EXPECT_TRUE(Await(Service<VantorAnalytics>()->InitializeAsync()));
    EXPECT_TRUE(Service<VantorAnalytics>()->IsCollecting());

    Step(3);
    // Joins after the answer is settled and must still be told, within the frames that Answers
    // runs.
    Service<VantorManager>()->addPolicyListener(nullptr, [this](const std::string&) { heard.emplace_back("done"); });
    EXPECT_THAT(Answers(), ElementsAre("done"));
}

TEST_F(PlatformCoreTest, StartsWithDamagedFilesAndWithoutTheCloud) {
    support::ExpectError("Failed to initialize crashlytics");
    // This text lacks its closing brace, and the next file parses but holds a number. Neither may
    // stop the start, and the launch then counts as the first.
    base::WriteFile(folder / "platform/core.json", R"({"userId": "many")");
    base::WriteFile(folder / "platform/identity.json", R"({"current": 7})");
    StandIns::Preset(StandIn::Cloud, Outcome::Fail);
    support::ExpectError("Could not resolve all Firebase dependencies");
    support::ExpectError("Failed to initialize Vantor Crashlytics");
    Start();
    EXPECT_TRUE(Service<VantorManager>()->isInitialLaunch());
    // A service that failed to initialize throws on use instead of dropping the line silently.
    EXPECT_THROW(Service<VantorCrashlytics>()->Log("step"), base::BadCall);
}

TEST_F(PlatformCoreTest, NotificationsComeLaterInOrderAndPastAHandlerThatThrows) {
    NotificationCenter center;
    // Added before the other observer of the same name, so that argument 3 arrives only if
    // delivery goes on past the exception.
    center.AddObserver([](const std::string&) { throw base::BadData("a clumsy handler"); }, "first");
    for (const char* name : {"first", "second"}) {
        center.AddObserver([this](const std::string& argument) { heard.push_back(argument); }, name);
    }
    support::ExpectError("a clumsy handler");
    center.Post("second", "1");
    center.Post("nobody's", "2");
    center.Post("first", "3");
    // Post only queues. The frames run by Answers deliver 1 and 3 in the order posted, and 2 has
    // no observer.
    EXPECT_TRUE(heard.empty());
    EXPECT_THAT(Answers(), ElementsAre("1", "3"));
}

TEST_F(PlatformCoreTest, WhatItDoesNotHaveAnswersWithADefault) {
    StartFrom(5);
    const auto platform = Service<VantorManager>();
    EXPECT_TRUE(platform->getBoolean("stand_in", false));
    EXPECT_EQ(platform->getLong("version", 7), 1);
    // stand_in is known as a boolean but not as a number, so the default 7 comes back; version is
    // known, so its default 7 gives way to 1.
    EXPECT_EQ(platform->getLong("stand_in", 7), 7);
    EXPECT_EQ(platform->getDouble("unknown", 0.5), 0.5);
    EXPECT_FALSE(Unsupported::launchApp("another.game"));
    EXPECT_TRUE(std::filesystem::exists(NotificationTray::IconFile("https://example.com/unknown")));
}

TEST_F(PlatformCoreTest, APromoCodeAlwaysGetsAnAnswer) {
    EXPECT_TRUE(Await(ValidatePromoCode("")).isValid);
    StandIns::Preset(StandIn::PromoCode, Outcome::Fail);
    EXPECT_FALSE(Await(ValidatePromoCode("SPRING")).isValid);
    support::ExpectError("The promo code was null");
    // Read with Get instead of Await, so the test runs no frames between the call and its answer.
    EXPECT_THAT(ValidatePromoCode(nullptr).Get().payload, testing::HasSubstr("invalidPromo"));
}

}  // namespace
}  // namespace Zelk
