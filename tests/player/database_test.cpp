#include "Game.h"

#include "player/database/DataModels.h"
#include "player/database/DbManager.h"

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
    void StartAgain() { db = std::make_shared<DbManager>(folder.path / "cache.db"); }
    std::vector<std::string> Titles() {
        std::vector<std::string> titles;
        auto products = db->LoadAll<ProductDataModel>();
        for (auto& product : *products) titles.push_back(product->LocalizedTitle);
        return titles;
    }
    std::shared_ptr<DbManager> db = std::make_shared<DbManager>(folder.path / "cache.db");
};

TEST_F(DatabaseTest, KeepsOneRecordForEachKey) {
    db->SaveAll<ProductDataModel>({Product("a", "1"), Product("b", "2"), Product("a", "3")});
    auto held = db->LoadDataById<ProductDataModel>("a");
    db->SaveData(Product("c", "4"));
    db->SaveData(Product("a", "5"));
    EXPECT_EQ(held->LocalizedTitle, "5") << "it is the stored record itself";
    EXPECT_THAT(Titles(), ElementsAre("5", "2", "4"));
    db->DeleteDataById<ProductDataModel>("b");
    db->DeleteDataById<ProductDataModel>("b");
    StartAgain();
    EXPECT_THAT(Titles(), ElementsAre("5", "4"));
    EXPECT_EQ(db->LoadDataById<ProductDataModel>("b"), nullptr);
    EXPECT_EQ(db->LoadData<ProfileDataModel>(), nullptr);
    db->SaveData(ProfileDataModel("me", "Me"));
    db->DropAllCollections<ProductDataModel>();
    EXPECT_THAT(Titles(), IsEmpty());
    EXPECT_EQ(db->LoadData<ProfileDataModel>()->Uid, "me");
    db->DropCollection(db->LoadData<ProfileDataModel>());
    StartAgain();
    EXPECT_EQ(db->LoadData<ProfileDataModel>(), nullptr);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(DatabaseTest, AFailedUpdateChangesNothing) {
    db->SaveData(Product("a", "1"));
    auto held = db->LoadData<ProductDataModel>();
    db->UpdateData<ProductDataModel>([](ProductDataModel& product) {
        product.LocalizedTitle = "2";
        throw std::runtime_error("broken");
    });
    EXPECT_EQ(held->LocalizedTitle, "1");
    EXPECT_THAT(errors, ElementsAre(HasSubstr("Error updating data: broken")));
    db->UpdateDataById<ProductDataModel>("a", [](ProductDataModel& product) { product.LocalizedTitle = "3"; });
    db->UpdateDataById<ProductDataModel>("b", [](ProductDataModel&) { FAIL(); });
    EXPECT_EQ(held->LocalizedTitle, "3");
    StartAgain();
    EXPECT_THAT(Titles(), ElementsAre("3"));
}

TEST_F(DatabaseTest, ADamagedFileGivesWayToANewOne) {
    std::ofstream(folder.path / "cache.db") << std::string(5000, 'x');
    db->SaveData(Product("a", "1"));
    EXPECT_THAT(Titles(), ElementsAre("1"));
    EXPECT_TRUE(std::filesystem::exists(folder.path / "cache.db.damaged"));
    db = std::make_shared<DbManager>("/proc/nowhere/cache.db");
    EXPECT_FALSE(db->LoadAll<ProductDataModel>()) << "no list, not an empty one";
}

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
    EXPECT_TRUE(ProfileDataModel(base::ParseJson("{}")).TeamDataModel);
}

}  // namespace
