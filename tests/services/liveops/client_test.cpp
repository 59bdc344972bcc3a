/*
 * Runs the live operations client over a local service, with a simulated clock and a folder of its
 * own. A dashboard in JSON is published to a file, the service reads it, and the client takes
 * settings, test groups and messages from there. Tests change the dashboard, the connection, the
 * user or the gate for messages, let frames pass, and look at popups, gifts and recorded calls.
 * Start and Stop can be repeated within a test, so that caches and consumed messages are seen
 * across restarts.
 */
#include "base/File.h"
#include "base/Frame.h"
#include "core/device/Connectivity.h"
#include "services/liveops/client/LeanplumLiveOpsManager.h"
#include "services/liveops/local/LocalLiveOpsService.h"
#include "support/ExpectedErrors.h"
#include "support/SinkRecords.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the messages instead of drawing them, so that a test can count them and press their
// buttons.
struct TestPopups : base::Object, IInterstitialPopups {
    void Display(InterstitialControllerContext message) override { shown.push_back(std::move(message)); }
    void DestroyPopups() override { shown.clear(); }
    std::vector<InterstitialControllerContext> shown;
};

// The client over the stand-in service, without the game.
class LiveOpsClient : public testing::Test {
protected:
    LiveOpsClient() {
        // mkdtemp writes the real name over the six X, so it needs a string that may be changed.
        std::string name = std::filesystem::temp_directory_path() / "liveops-XXXXXX";
        folder = mkdtemp(name.data());
        base::Clock::Simulate({});
        setup.sdk = {"app", "key"};
        setup.writableFolder = folder;
        // The callbacks read the members at the time of the call. A test can therefore change
        // userId or isGateOpen while the client is running.
        setup.UserIdGetter = [this] { return userId; };
        setup.popups = &popups;
        setup.ClientCanDisplayInterstitials = [this] { return isGateOpen; };
        setup.GiftingHandler = [this](auto&, const ContentList& content, auto onDone) {
            gifts.push_back(content);
            // Success is reported at once, so the message counts as taken within the press of the
            // button.
            onDone(true);
        };
    }
    ~LiveOpsClient() override {
        // The client and the service must be gone before the folder is removed. Connection, frames
        // and clock are shared by the whole process and are put back for the next test.
        Stop();
        Connectivity::Reachable = true;
        base::Frame::Reset();
        base::Clock::Reset();
        std::filesystem::remove_all(folder);
    }

    void Publish() { base::WriteJson(folder / "shipped.json", dashboard); }
    // Acts as a restart of the app with the dashboard as it is now. The service is made first, as
    // the client is built over it. The folder stays, so stored values carry over.
    void Start() {
        Stop();
        Publish();
        service.emplace(folder / "shipped.json", folder);
        client.emplace(*service, setup);
        client->Initialize();
        Wait(1);
    }
    // The client goes first because it uses the service. The popups are emptied too, so counts
    // after a Start begin at zero.
    void Stop() {
        client.reset();
        service.reset();
        popups.shown.clear();
    }
    static void Wait(double seconds) {
        // An eighth of a second has an exact binary form, so nothing is left over by rounding:
        // Wait(0.5) makes four frames and Wait(1) eight.
        for (; seconds > 0; seconds -= 0.125) base::Frame::Step(0.125);
    }
    void Become(const std::string& id) {
        userId = id;
        client->UpdateUserId();
        Wait(1);
    }
    // The default of 2 just reaches the atLeast of the "help" message, so a plain Track("loss")
    // triggers it.
    void Track(const std::string& name, AnalyticsValue value = 2) {
        client->TrackEvent({name, {{"value", value}}});
        Wait(0.5);
    }
    std::vector<std::string> Recorded(const std::string& call, const std::string& path) {
        Wait(0.5);
        return support::TextsAt(support::SinkRecords(folder, "liveops", call), path);
    }

    // The spaces around "mood" and "sunny" are there to be trimmed. The message uses only its
    // second button, which gives two lives when pressed.
    base::Json dashboard = base::ParseJson(R"({
        "variables": {"GeneralSettings": {"reload_version": "3", "setting/ mood ": " sunny ", "number": 4},
                      "Interstitials": {"tracking_filter": "loss, level"}},
        "abTests": {"colour": [{"name": "red"}, {"name": "blue"}]},
        "messages": [{"id": "help", "event": "loss", "atLeast": 2, "action": "Vantor LiveOps Interstitial", "arguments": {
            "Button 2": {"Use": true}, "Button 2 Action": {"action": "giftingItems", "arguments": {"ContentList": "life:2"}}}}]})");
    std::filesystem::path folder;
    std::string userId = "first-user";
    bool isGateOpen = true;
    std::vector<ContentList> gifts;
    TestPopups popups;
    LeanplumLiveOpsSetupSettings setup;
    std::optional<LocalLiveOpsService> service;
    std::optional<LeanplumLiveOpsManager> client;
};

TEST_F(LiveOpsClient, SendsOnlyTheEventsThatTheFilterLetsPass) {
    Start();
    for (const char* name : {"level", "screen"}) Track(name);
    dashboard["variables"]["Interstitials"]["tracking_filter_blacklist_mode"] = " True";
    Start();
    for (const char* name : {"level", "resume"}) Track(name);
    dashboard["variables"].erase("Interstitials");
    Start();
    Track("login");
    // The records of all three starts are read together. The list first lets "level" through and
    // stops "screen". As a blacklist it stops "level" and lets "resume" through. Without any
    // filter "login" is not sent at all.
    EXPECT_THAT(Recorded("track", "/event"), ElementsAre("level", "resume"));
}

TEST_F(LiveOpsClient, WorksOfflineFromItsCacheAndStartsLateByItself) {
    Start();
    const auto assignments = client->Assignments();
    EXPECT_THAT(Recorded("setUserAttributes", "/attributes/colour"), ElementsAre(assignments.at("colour")));
    Stop();
    for (const auto& file : std::filesystem::directory_iterator(folder / "VantorLiveOps/first-user")) {
        // The cache must not hold names or values in readable form.
        EXPECT_THAT(base::ReadFile(file).value(), testing::Not(testing::ContainsRegex("sunny|colour|filter|deviceID")));
    }

    std::filesystem::remove_all(folder / "liveops");  // all that the service has kept
    Connectivity::Reachable = false;
    // The service has forgotten everything and cannot be reached, so the settings and groups that
    // follow can only come from the client's cache.
    Start();
    EXPECT_FALSE(client->IsLoggedIn());
    EXPECT_EQ(client->Settings().GetSetting("mood"), "sunny");
    // The number 4 is not taken for a text, so the given default is returned.
    EXPECT_EQ(client->Settings().GetSetting("number", "no text"), "no text");
    EXPECT_EQ(client->Assignments(), assignments);
    Track("loss");
    Wait(70);
    Connectivity::Reachable = true;
    // No call from the test starts the login. The client has to try again by itself after the 70
    // seconds without a connection.
    Wait(60);
    EXPECT_TRUE(client->IsLoggedIn());
    // The service lost its own record of the groups. The user must still stay in the ones it was
    // given before.
    EXPECT_EQ(client->Assignments(), assignments);
    EXPECT_EQ(popups.shown.size(), 1u) << "the event has waited, and messages run again";
    EXPECT_EQ(Recorded("unblock", "/userId").size(), 1u);
}

TEST_F(LiveOpsClient, HoldsAMessageBackUntilTheGateOpensAndNeverShowsATakenOneAgain) {
    isGateOpen = false;
    Start();
    // A value of 1 is below the atLeast of 2, so there is nothing to hold back.
    Track("loss", 1);
    EXPECT_FALSE(client->HasDelayedMessages());
    Track("loss");
    // The message is triggered twice while the gate is closed, but is shown once when it opens.
    Track("loss");
    EXPECT_TRUE(client->HasDelayedMessages());
    EXPECT_THAT(popups.shown, IsEmpty());

    isGateOpen = true;
    // Frames alone must release the message, without a further event.
    Wait(0.5);
    EXPECT_FALSE(client->HasDelayedMessages());
    ASSERT_EQ(popups.shown.size(), 1u);
    ASSERT_EQ(popups.shown[0].buttons.size(), 1u);
    EXPECT_EQ(popups.shown[0].buttons[0].left, 0.5f);
    popups.shown[0].buttons[0].OnButtonTriggered();
    EXPECT_THAT(gifts, ElementsAre(ContentList{{"life", 2}}));

    // The press of the button has consumed the message. That must be stored, since a restart does
    // not bring it back.
    Start();
    Track("loss");
    EXPECT_THAT(popups.shown, IsEmpty());
}

TEST_F(LiveOpsClient, AHeldBackMessageThatIsConsumedMeanwhileStopsWaiting) {
    dashboard["messages"].push_back({{"id", "other"}, {"event", "level"}, {"action", "Vantor LiveOps Interstitial"}});
    Start();
    Track("loss");
    Track("level");
    isGateOpen = false;
    Track("loss");
    ASSERT_TRUE(client->HasDelayedMessages());
    // The "help" message is on screen and at the same time held back for its second trigger.
    // Pressing its button consumes it, so the waiting one is dropped and the count stays at two.
    popups.shown.at(0).buttons.at(0).OnButtonTriggered();
    isGateOpen = true;
    Wait(0.5);
    EXPECT_FALSE(client->HasDelayedMessages());
    EXPECT_EQ(popups.shown.size(), 2u);
}

TEST_F(LiveOpsClient, EachUserHasValuesAssignmentsAndConsumedMessagesOfItsOwn) {
    Start();
    const auto assignments = client->Assignments();
    client->SetAttribute("email", "first@example.org");
    Track("loss");
    popups.shown.at(0).buttons.at(0).OnButtonTriggered();

    Connectivity::Reachable = false;
    // Joined to the cache folder as it is, this id would lead to a folder "second user" beside it.
    // The last line of the test checks that none was made.
    Become("../second user");
    EXPECT_TRUE(client->IsLoggedIn());
    // The new user has no cache and there is no connection, so empty values are right. Values of
    // the first user here would be a mix-up.
    EXPECT_EQ(client->Settings().GetSetting("mood"), "");
    EXPECT_THAT(client->Assignments(), IsEmpty());
    Connectivity::Reachable = true;
    client->ForceContentUpdate();
    Wait(0.5);
    Track("loss");
    // The popup of the first user is gone, and the second one gets the message although the first
    // has already consumed it.
    EXPECT_EQ(popups.shown.size(), 1u);

    Connectivity::Reachable = false;
    Become("first-user");
    EXPECT_EQ(client->Settings().GetSetting("mood"), "sunny");
    EXPECT_EQ(client->Assignments(), assignments);
    Track("loss");
    EXPECT_THAT(popups.shown, IsEmpty());
    EXPECT_EQ(Recorded("setUserAttributes", "/attributes/email").size(), 1u);
    EXPECT_FALSE(std::filesystem::exists(folder / "second user"));
}

TEST_F(LiveOpsClient, AsksForAReloadWhenTheVersionRises) {
    int reloads = 0;
    setup.ClientReloadHandler = [&] { reloads++; };
    Start();
    // A change of user alone may not ask for a reload. The first round, with the version still at
    // 3, expects zero.
    Become("second-user");
    // The version is compared with the one seen last, not with the highest. 4 is above 3 and asks
    // once, while 2 and "soon" do not. Then 1 asks again although 2 came before, because "soon"
    // has taken its place and counts for less than 1.
    for (const auto& [version, expected] : {std::pair("3", 0), {"4", 1}, {"2", 1}, {"soon", 1}, {"1", 2}}) {
        dashboard["variables"]["GeneralSettings"]["reload_version"] = version;
        Publish();
        client->ForceContentUpdate();
        Wait(0.5);
        EXPECT_EQ(reloads, expected) << version;
    }
}

TEST_F(LiveOpsClient, SurvivesDamagedFilesAndADashboardThatIsNone) {
    Start();
    Stop();
    base::WriteFile(folder / "VantorLiveOps/first-user/Assignments.cache", "short");
    // This file decrypts well but holds a list where a number belongs. The one before is too short
    // to decrypt, and the one after was encrypted for another user.
    base::WriteFile(folder / "VantorLiveOps/first-user/Ints.cache",
                    SimpleEncrypt("key", userId).Encrypt(R"({"a": [1]})"));
    base::WriteFile(folder / "VantorLiveOps/first-user/PlayerPrefs.cache",
                    SimpleEncrypt("key", "another").Encrypt("{}"));
    for (const auto& kept : std::filesystem::directory_iterator(folder / "liveops")) base::WriteFile(kept, "[3]");
    // In turn: broken JSON, a list instead of an object, a test without groups, and a message
    // whose id is no text. Each must keep the client from logging in without bringing it down.
    for (const char* text : {"{", "[]", R"({"abTests": {"empty": []}})", R"({"messages": [{"id": 3}]})"}) {
        base::WriteFile(folder / "liveops/dashboard.json", text);
        Start();
        EXPECT_FALSE(client->IsLoggedIn()) << text;
    }
    // Without this file the service turns to the published dashboard again. The message then comes
    // through, so the damaged caches do no lasting harm.
    std::filesystem::remove(folder / "liveops/dashboard.json");
    Start();
    Track("loss");
    EXPECT_EQ(popups.shown.size(), 1u);
}

TEST_F(LiveOpsClient, TheCacheAnswersWithWhatIsStillOnItsWayToEachUsersFolder) {
    {
        // An empty user id gets the folder "null_user".
        LiveOpsCache cache(folder, "key", "");
        cache.Set("Group/Main 1", 1);
        cache.Set("gone", 1);
        // Setting null deletes. It must also cancel the value that was set just before, or the
        // file would still be written.
        cache.Set("gone", nullptr);
        EXPECT_TRUE(cache.Get("gone").is_null());
        // No frame has passed since the Set, so the answer comes from what still waits to be
        // written.
        EXPECT_EQ(cache.Get("Group/Main 1"), 1);
        // The waiting value belongs to the former user. It must reach that user's folder and not
        // Ann's.
        cache.OnUserIdChange("ann");
        EXPECT_TRUE(cache.Get("Group/Main 1").is_null());
    }
    // The end of the block has destroyed the cache, so the file must be written by now. The slash
    // and the space of the key have become underscores in its name.
    const auto blob = base::ReadFile(folder / "VantorLiveOps/null_user/Group_Main_1.cache");
    EXPECT_EQ(SimpleEncrypt("key", "null_user").Decrypt(blob.value()), "1");
    EXPECT_FALSE(std::filesystem::exists(folder / "VantorLiveOps/null_user/gone.cache"));
}

TEST(InterstitialsManager, ReadsWhatItCanOfAContentList) {
    // Each bad item logs an error of its own: one has no colon, one no number and one no name. The
    // empty items at the end are passed over silently, and the two good ones are still returned,
    // with their spaces trimmed.
    for (const char* item : {"format: bad", "format: x:y", "format: :5"}) support::ExpectError(item);
    EXPECT_EQ(InterstitialsManager::ParseRewardsList("coins:100, lives: 2 ,bad,x:y,:5,,"),
              (ContentList{{"coins", 100}, {"lives", 2}}));
}

}  // namespace

}  // namespace Zelk
