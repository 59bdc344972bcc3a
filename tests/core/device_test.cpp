/*
 * Runs preferences, device identity, player reset, language choice, logging and platform facts
 * against real files in a temporary folder. The fixture opens one preferences file, hands it to
 * the device object and copies log lines into a string, so a test can check what was stored as
 * well as what was logged. Persistence is proved by opening a second Preferences on the same path,
 * which sees what has reached the file and not what the first one holds in memory. Platform facts,
 * log switches and the clock are static state, so tests set what they depend on.
 */
#include "base/Clock.h"
#include "base/File.h"
#include "base/Frame.h"
#include "base/Workers.h"
#include "core/device/MultiDevice.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"
#include "core/log/FileLogger.h"
#include "core/log/LogStopwatch.h"
#include "core/text/LanguageHelper.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// The id starts empty, which is how a login that has no id yet looks; the test fills it in later
// through the same object.
struct Login : base::Object, IRaveIdentity {
    base::Text CurrentUserId() const override { return id; }
    base::Text id;
};

class DeviceTest : public testing::Test {
protected:
    DeviceTest() {
        // Leftovers under the same process id would be read as stored preferences, so the folder
        // goes before the file is opened.
        std::filesystem::remove_all(folder);
        preferences = std::make_shared<Preferences>(file);
        device = std::make_shared<MultiDevice>(preferences);
        // The added newline lets a test compare several log lines in one string. The callback
        // writes into this fixture, so it has to be removed before the fixture goes.
        _listener = base::ListenToLog([this](const base::LogLine& line) { log += std::string(line.text) + "\n"; });
        // Set after the device was made, and still its user id comes out as "phone": the facts are
        // read when asked for, not in the constructor.
        PlatformUtil::SetFacts({.deviceId = "Phone", .language = SystemLanguage::French});
    }
    // Listening ends first because the callback writes into log. The objects that work on the file
    // are released before its folder is deleted.
    ~DeviceTest() override {
        base::StopListening(_listener);
        device.reset();
        preferences.reset();
        std::filesystem::remove_all(folder);
    }

    // The process id keeps test processes that run at the same time out of each other's files. The
    // file path below is built from this member, so the folder must stay declared before it.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("mossgate-device-" + std::to_string(getpid()));
    std::filesystem::path file = folder / "preferences.json";
    std::shared_ptr<Preferences> preferences;
    std::shared_ptr<MultiDevice> device;
    std::string log;

private:
    int _listener;
};

TEST_F(DeviceTest, PreferencesSurviveARestartAndADamagedFile) {
    support::ExpectError("the preferences cannot be read");
    preferences->SetString("name", "Ä \"quoted\"");
    // 2 to the 40th is 1,099,511,627,776, which would be lost if the value went through 32 bits
    // anywhere on its way to the file and back.
    preferences->SetInt("coins", int64_t(1) << 40);
    preferences->SetFloat("volume", 0.25);
    preferences->Save();
    preferences = std::make_shared<Preferences>(file);
    EXPECT_EQ(preferences->GetString("name"), "Ä \"quoted\"");
    EXPECT_EQ(preferences->GetInt("coins"), int64_t(1) << 40);
    EXPECT_EQ(preferences->GetFloat("volume"), 0.25);
    EXPECT_EQ(preferences->GetInt("name", 7), 7) << "another kind of value";

    // The object is cut off before its closing brace. Such a file is set aside under the added
    // ending and the preferences start empty, rather than keeping the part that could be read.
    base::WriteFile(file, "{\"coins\": 12");
    preferences = std::make_shared<Preferences>(file);
    EXPECT_FALSE(preferences->HasKey("coins"));
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
}

TEST_F(DeviceTest, PreferencesThatNobodySavesOutliveAKilledGame) {
    preferences->SetInt("coins", 3);
    // A fresh object reads the file, so this shows that setting a value does not write it at once.
    EXPECT_FALSE(Preferences(file).HasKey("coins"));
    // Without a call to Save, the value is on disk once a frame has passed and the background work
    // is finished. Both steps come before the file is read again.
    base::Frame::Step(1);
    base::FinishWork();
    EXPECT_EQ(Preferences(file).GetInt("coins"), 3);
}

TEST_F(DeviceTest, TheUserIdFollowsTheSocialLogin) {
    // With nothing stored, the id is the device id in lower case: "Phone" gives "phone".
    EXPECT_EQ(device->GetUserId(), "phone");
    EXPECT_FALSE(preferences->HasKey("user/userid")) << "not before the login has had its say";
    Login login;
    device->SetRaveController(&login);
    EXPECT_EQ(device->GetUserId(), "phone");
    device->SetUserId("player-B");
    device->SetRaveController(&login);
    EXPECT_EQ(device->GetUserId(), "player-B") << "a login without an id changes nothing";
    login.id = "player-A";
    device->SetRaveController(&login);
    EXPECT_EQ(device->GetUserId(), "player-A");
    // Read from the file directly after the login, with no frame step or Save in between, so a new
    // user id is written at once.
    EXPECT_EQ(Preferences(file).GetString("user/userid"), "player-A");
    // An id is logged by its first three letters, so "player-A" appears as "pla***". The next
    // check makes sure that no line holds more of it.
    EXPECT_THAT(log, HasSubstr("MultiDevice.SetUserId:pla***"));
    EXPECT_THAT(log, Not(HasSubstr("player-")));
}

TEST_F(DeviceTest, ADeviceIdThatManyShareIsReplacedOnce) {
    PlatformUtil::SetFacts({.deviceId = "cd9e459ea708a948d5c2f5a6ca8838cf"});
    std::string id = device->GetDeviceId();
    // The replacement has the form of a random UUID: the third group starts with 4 and the fourth
    // with 8, 9, a or b. Its 36 characters are 32 hex digits and 4 hyphens.
    EXPECT_THAT(id, testing::MatchesRegex("[0-9a-f]+-[0-9a-f]+-4[0-9a-f]+-[89ab][0-9a-f]+-[0-9a-f]+"));
    EXPECT_EQ(id.size(), 36u);
    EXPECT_EQ(device->GetDeviceId(), id);
}

TEST_F(DeviceTest, AResetGoesOnPastWhatFails) {
    support::ExpectError("Reset save exception: the disk is busy");
    preferences->SetString("user/userid", "B");
    preferences->SetInt("MusicOn", 0);
    // The listed keys outlive the reset. MusicOn keeps its 0, while SFXOn was not set and must not
    // be created by being carried over.
    ResetPlayer reset(preferences, {"MusicOn", "SFXOn"});
    bool isDeleted = false;
    // The first listener throws and the second must still run, as must the rest of the reset: the
    // flag, the deleted user id and the write to the file.
    reset.DeleteLocalData.Add([] { throw base::Unavailable("the disk is busy"); });
    reset.DeleteLocalData.Add([&] { isDeleted = true; });
    reset.ResetLocalPlayer();
    EXPECT_THAT(log, HasSubstr("[General] Reset save exception: the disk is busy"));
    EXPECT_TRUE(isDeleted && reset.IsPlayerResetInThisSession);
    const Preferences left(file);
    EXPECT_FALSE(left.HasKey("user/userid") || left.HasKey("SFXOn"));
    // The default of 1 tells a kept 0 from a missing key.
    EXPECT_EQ(left.GetInt("MusicOn", 1), 0) << "the next player plays on the same device";
}

TEST_F(DeviceTest, LanguageIsTheChoiceOrTheDevices) {
    struct Case {
        std::optional<SystemLanguage> chosen;
        SystemLanguage device;
        const char *code, *shown;
    };
    // The code and the shown name part ways: Polish has no ISO code here but shows "PL", and an
    // unknown device language gives no code but shows "EN". A stored SystemLanguage{} does not
    // count as a choice, so the German device shows "DE".
    for (auto& [chosen, spoken, code, shown] :
         {Case{{}, SystemLanguage::French, "FR", "FR"}, Case{SystemLanguage::Polish, SystemLanguage::French, "", "PL"},
          Case{SystemLanguage::ChineseTraditional, SystemLanguage::French, "ZHS", "ZHS"},
          Case{{}, SystemLanguage::Unknown, "", "EN"}, Case{SystemLanguage{}, SystemLanguage::German, "", "DE"}}) {
        PlatformUtil::SetFacts({.language = spoken});
        // A case without a choice stores nothing, so the choice of the case before it has to be
        // wiped.
        preferences->DeleteAll();
        if (chosen) preferences->SetInt("CurrentLanguage", int(*chosen));
        EXPECT_EQ(LanguageHelper::GetISOCodeFromSystemLanguage(*preferences), code);
        EXPECT_EQ(LanguageHelper::GetSystemLanguageTextConfigName(*preferences), std::string("FBTextConfig-") + shown);
    }
}

TEST_F(DeviceTest, TheLogShowsErrorsAndWhatADeveloperAsksFor) {
    support::ExpectError("no coins");
    // The flag is static and may still be set by an earlier test.
    BDebug::AnyErrorPendingToView = false;
    // A blank after the comma and an unknown name must not keep the valid names from being
    // switched on.
    setenv("MOSSGATE_LOG", "Config, Nonsense,City", 1);
    BDebug::Initialize();
    // Initialize has read the variable by now. Taking it away lets the second Initialize below
    // show that the switches go back off.
    unsetenv("MOSSGATE_LOG");
    log.clear();
    BDebug::Log(LogCat::Config, "{} tables", 3);
    // Wallet was not asked for, so a warning in it is dropped and raises no flag, while the error
    // below is logged all the same.
    BDebug::LogWarning(LogCat::Wallet, "not seen");
    EXPECT_FALSE(BDebug::AnyErrorPendingToView);
    BDebug::LogError(LogCat::Wallet, "no {}", "coins");
    EXPECT_EQ(log, "[Config] 3 tables\n[Wallet] no coins\n");
    EXPECT_TRUE(BDebug::AnyErrorPendingToView);
    BDebug::Initialize();
    EXPECT_FALSE(BDebug::IsOn(LogCat::Config));
    // Bit 51 does not fit into 32 bits, so the categories need a 64-bit type.
    EXPECT_EQ(int64_t(LogCat::Collection), int64_t(1) << 51);
}

TEST_F(DeviceTest, KnowsItsSystemAndOtherApps) {
    const PlatformFacts phone{
        .operatingSystem = "Android OS 13.1 / API-33", .appIdentifier = "mossgate", .installedPackages = {"chat"}};
    // The version is the part between "Android OS " and the slash; a system text of another form
    // comes back whole.
    EXPECT_EQ(phone.PlatformVersion(), "13.1");
    EXPECT_EQ(PlatformFacts{.operatingSystem = "Linux 6"}.PlatformVersion(), "Linux 6");
    // The app counts itself as installed although it is missing from the package list.
    EXPECT_TRUE(phone.IsPackageInstalled("mossgate") && phone.IsPackageInstalled("chat"));
    EXPECT_FALSE(phone.IsPackageInstalled("other") || PlatformFacts().IsPackageInstalled(""));
}

TEST_F(DeviceTest, AStopwatchWritesIntoTheLocalFile) {
    // The simulated second becomes the start of the log file's name, and with the clock under
    // control the durations come out exact.
    base::Clock::Simulate(base::Moment(std::chrono::seconds(1'800'000'000)));
    LogStopwatch watch(LogCat::Config, 1);
    // There is no local file yet, so this entry is dropped and does not turn up once the file
    // exists.
    watch.StopLog("Lost", true);
    FileLogger::Create(folder, "start");
    watch.StopLog("Texts", true);
    // One frame of 0.25 seconds is what "250ms & 1frames" reports; "Texts", with no frame passed,
    // shows the milliseconds alone.
    base::Frame::Step(0.25);
    watch.StopLog("Tables", true);
    watch.StopLog("Unwanted");
    base::Clock::Reset();
    // No call closes the logger before the file is read, so its lines must be on disk by then.
    // "Unwanted" was stopped without the true and is left out.
    EXPECT_EQ(base::ReadFile(folder / "Logs/1800000000-start.log"), "\tTexts in 0ms\n\tTables in 250ms & 1frames\n");
}

}  // namespace
