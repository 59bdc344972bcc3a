/*
 * Checks the local database from single records up to the profile kept in it. The tests write
 * through one DbManager, then replace it with another over the same file to see what reached the
 * disk. RecordFile goes beneath the manager, to plant raw bytes or to run chosen migrations. The
 * profile tests put CachedProfile on top of the database and feed ProfileDataModel with loosely
 * typed JSON. Failures are read from the fixture's error list, except where a call is expected to
 * throw.
 */
#include "Game.h"

#include "player/database/DbManager.h"
#include "player/profile/CachedProfile.h"
#include "support/ExpectedErrors.h"

#include <nlohmann/json.hpp>

#include <fstream>

namespace {

using namespace Zelk;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class DatabaseTest : public GameTest {
protected:
    static ProductDataModel Product(std::string id, std::string title) {
        ProductDataModel product;
        product.ID = std::move(id);
        product.LocalizedTitle = std::move(title);
        return product;
    }
    // The new manager is built before the assignment lets go of the old one.
    void StartAgain() { db = std::make_shared<DbManager>(folder.path / "cache.db"); }
    // LoadAll can return null when the database cannot be used, so this is for tests in which it
    // can.
    std::vector<std::string> Titles() {
        std::vector<std::string> titles;
        auto products = db->LoadAll<ProductDataModel>();
        for (auto& product : *products) titles.push_back(product->LocalizedTitle);
        return titles;
    }
    std::shared_ptr<DbManager> db = std::make_shared<DbManager>(folder.path / "cache.db");
};

// A key keeps the place where it first appeared. Here a is saved as 1, 3 and 5 and still comes
// before b and c, which gives 5, 2, 4.
TEST_F(DatabaseTest, KeepsOneRecordForEachKey) {
    db->SaveAll<ProductDataModel>({Product("a", "1"), Product("b", "2"), Product("a", "3")});
    auto held = db->LoadDataById<ProductDataModel>("a");
    db->SaveData(Product("c", "4"));
    db->SaveData(Product("a", "5"));
    EXPECT_EQ(held->LocalizedTitle, "5") << "it is the stored record itself";
    EXPECT_THAT(Titles(), ElementsAre("5", "2", "4"));
    db->DeleteDataById<ProductDataModel>("b");
    // Deleting a key that is gone is no error; the empty error list at the end covers this.
    db->DeleteDataById<ProductDataModel>("b");
    StartAgain();
    EXPECT_THAT(Titles(), ElementsAre("5", "4"));
    EXPECT_EQ(db->LoadDataById<ProductDataModel>("b"), nullptr);
    EXPECT_EQ(db->LoadData<ProfileDataModel>(), nullptr);
    db->SaveData(ProfileDataModel("me", "Me"));
    // Only records of the named type go: the profile is still there afterwards.
    db->DropAllCollections<ProductDataModel>();
    EXPECT_THAT(Titles(), IsEmpty());
    EXPECT_EQ(db->LoadData<ProfileDataModel>()->Uid, "me");
    db->DropCollection(db->LoadData<ProfileDataModel>());
    StartAgain();
    EXPECT_EQ(db->LoadData<ProfileDataModel>(), nullptr);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(DatabaseTest, AFailedUpdateChangesNothing) {
    support::ExpectError("Error updating data");
    db->SaveData(Product("a", "1"));
    auto held = db->LoadData<ProductDataModel>();
    // The callback has already set the title to 2 when it throws, yet the held record still reads
    // 1. So the callback must work on something other than the stored record.
    db->UpdateData<ProductDataModel>([](ProductDataModel& product) {
        product.LocalizedTitle = "2";
        throw std::runtime_error("broken");
    });
    EXPECT_EQ(held->LocalizedTitle, "1");
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Error updating data: broken")));
    db->UpdateDataById<ProductDataModel>("a", [](ProductDataModel& product) { product.LocalizedTitle = "3"; });
    // No record has this key, so the callback must not run at all.
    db->UpdateDataById<ProductDataModel>("b", [](ProductDataModel&) { FAIL(); });
    // An update cannot move a record to another key. It stays a with title 3, and no second record
    // appears after the restart.
    db->UpdateData<ProductDataModel>([](ProductDataModel& product) { product.ID = "b"; });
    EXPECT_EQ(held->LocalizedTitle, "3");
    EXPECT_EQ(held->ID, "a");
    StartAgain();
    EXPECT_THAT(Titles(), ElementsAre("3"));
}

TEST_F(DatabaseTest, ADamagedFileGivesWayToANewOne) {
    support::ExpectError("The database cannot be used");
    support::ExpectError("Error loading data");
    support::ExpectError("Error deleting data");
    // The manager exists by now but has not been used, so it meets these 5000 bytes in the calls
    // below. It has to set the file aside and still store the product.
    std::ofstream(folder.path / "cache.db") << std::string(5000, 'x');
    db->SaveData(Product("a", "1"));
    EXPECT_THAT(Titles(), ElementsAre("1"));
    EXPECT_TRUE(std::filesystem::exists(folder.path / "cache.db.damaged"));
    // No folder can be made under /proc, so unlike the damaged file this one cannot be replaced by
    // a new one.
    db = std::make_shared<DbManager>("/proc/nowhere/cache.db");
    EXPECT_FALSE(db->LoadAll<ProductDataModel>()) << "no list, not an empty one";
    // Drops what the earlier steps logged, so that the deletion has to account for the one error
    // left.
    errors.clear();
    db->DeleteDataById<ProductDataModel>("a");
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Error deleting data: ")));
    // Reading and deleting log their failure and go on, while this call passes it to the caller.
    EXPECT_THROW(db->DropDatabase(), base::Unavailable);
}

TEST_F(DatabaseTest, ABadRecordCostsOnlyItself) {
    support::ExpectError("Error loading data");
    // Stored under the name of the product type, so that loading products comes upon bytes that
    // are not a product.
    RecordFile(folder.path / "cache.db").Add(base::TypeOf<ProductDataModel>().Name(), "no record");
    db->SaveData(Product("a", "1"));
    StartAgain();
    EXPECT_THAT(Titles(), ElementsAre("1"));
    // One error for the one bad row, counted over both managers.
    EXPECT_EQ(errors.size(), 1u);
    db->DropDatabase();
    EXPECT_THAT(Titles(), IsEmpty());
}

// Migrations are told apart by their place in the list, so new ones go at the end. The step that
// appends b is a witness: its effect shows how often it has run.
TEST_F(DatabaseTest, EachMigrationRunsOnceOrNotAtAll) {
    support::ExpectError("The database cannot be used");
    const auto path = folder.path / "cache.db";
    std::vector<const char*> steps(RecordFile::GameMigrations().begin(), RecordFile::GameMigrations().end());
    RecordFile(path, steps).Add("Note", "a");

    steps.push_back("UPDATE Records SET Bytes = Bytes || 'b'");
    steps.push_back("no SQL");
    // The first new step is valid and the second is not. The failure must undo both, or the b
    // would already be in the file.
    EXPECT_THROW(RecordFile(path, steps), base::Unavailable);
    steps.pop_back();
    // The first opening runs the step and the second must not: a repeat would read abb.
    for (int i = 0; i < 2; i++) EXPECT_EQ(RecordFile(path, steps).Read("Note").at(0).bytes, "ab");

    // The default list is shorter than what the file has been through. The file is set aside and
    // an empty one takes its place.
    EXPECT_TRUE(RecordFile(path).Read("Note").empty()) << "an older game cannot know what is in it";
    EXPECT_TRUE(std::filesystem::exists(folder.path / "cache.db.damaged"));
}

TEST_F(DatabaseTest, ThereIsAlwaysAProfile) {
    support::ExpectError("Failed to deserialize offline profile: facebook.json");
    auto preferences = std::make_shared<Preferences>(folder.path / "preferences.json");
    auto device = std::make_shared<MultiDevice>(preferences);
    auto reset = std::make_shared<ResetPlayer>(preferences);
    // Plays one start of the game, with an old profile file if one is given. That file must be
    // gone afterwards, whether it could be read or not. The database, device and reset objects are
    // shared by all starts.
    auto start = [&](const char* legacyFile) {
        if (legacyFile) std::ofstream(folder.path / "facebook.json") << legacyFile;
        auto profile = std::make_shared<CachedProfile>(folder.path);
        IncrementalContext context;
        context.AddServiceToRegister<MultiDevice>(device);
        context.AddServiceToRegister<ResetPlayer>(reset);
        context.AddServiceToRegister<DbManager>(db);
        context.AddServiceToRegister<CachedProfile>(profile);
        context.RegisterContext();
        EXPECT_FALSE(std::filesystem::exists(folder.path / "facebook.json"));
        return profile;
    };
    // The old file has a name but no id, so the id comes from the device.
    auto profile = start(R"({"display_name": "Ann"})");
    EXPECT_EQ(profile->Data().Uid, device->GetUserId());
    profile->Update([](ProfileDataModel& stored) { stored.DisplayName += "a"; });
    EXPECT_EQ(profile->Data().DisplayName, "Anna");
    EXPECT_EQ(start(nullptr)->Data().DisplayName, "Anna");
    EXPECT_EQ(db->LoadAll<ProfileDataModel>()->size(), 1u);

    reset->ResetLocalPlayer();
    EXPECT_EQ(profile->Data().DisplayName, "Anna") << "until the game has restarted";
    // The reset takes effect at this start. The damaged file has no name to offer, and Anna must
    // not come back from the database.
    EXPECT_EQ(start("{damaged")->Data().DisplayName, "");
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Failed to deserialize offline profile")));
}

// Values are converted where they can be: the number 12 becomes text, "3.0" becomes 3, 1e20 stops
// at INT_MAX, and the team is JSON inside a string. What cannot be read falls back, as "x" does to
// 0 and "None" to airport.
TEST(ProfileDataModel, ReadsWhatServersSend) {
    ProfileDataModel profile(base::ParseJson(R"({"uid": 12, "name": "Ann", "last_unlocked_location_id": "None",
        "trophies": "12", "new_trophies": "x", "help_count": "3.0", "notifications_enabled": "True",
        "last_action_time": 1e20, "current_team": "{\"TeamUid\": \"t\", \"Members\": [{\"Uid\": \"a\"}, {\"Uid\": \"b\"}]}"})"));
    EXPECT_EQ(profile.Uid, "12");
    EXPECT_EQ(profile.LastUnlockedLocationId, "airport");
    EXPECT_EQ(profile.HighestPassedLevelId, "level1");
    EXPECT_EQ(profile.OldTrophies, 12);
    EXPECT_EQ(profile.Trophies, 0);
    EXPECT_EQ(profile.HelpCount, 3);
    EXPECT_EQ(profile.LastActiveTimeStamp, INT_MAX);
    EXPECT_TRUE(profile.NotificationsEnabled);
    EXPECT_EQ(profile.TeamDataModel->Members[1].Uid, "b");
    // 1.5 is no whole number, so the old count stays 12, while the other field of the same message
    // is still taken.
    profile.SetTrophies(base::ParseJson(R"({"trophies": 1.5, "new_trophies": 7})"));
    EXPECT_EQ(profile.OldTrophies, 12);
    EXPECT_EQ(profile.Trophies, 7);
    // A profile without a team still has a team object, so readers need no null check.
    EXPECT_TRUE(ProfileDataModel(base::ParseJson("{}")).TeamDataModel);
}

}  // namespace
