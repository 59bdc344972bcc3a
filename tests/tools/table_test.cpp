#include "base/File.h"
#include "config/ConfigTable.h"
#include "config/tables/Boosters.h"
#include "content/Compiler.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class TableTest : public testing::Test {
protected:
    TableTest() { std::filesystem::remove_all(_folder); }
    ~TableTest() override { std::filesystem::remove_all(_folder); }

    void Write(const std::string& file, const std::string& text) { base::WriteFile(_folder / "content" / file, text); }
    std::vector<std::string> Compile() {
        auto mistakes = content::Compile({_folder / "content", _folder / "data", _folder / "packages"}).mistakes;
        for (std::string& mistake : mistakes) mistake.erase(0, (_folder / "content/").string().size());
        return mistakes;
    }
    std::vector<std::string> Files(const std::string& table) const {
        std::vector<std::string> files;
        for (const auto& entry : std::filesystem::directory_iterator(_folder / "data/Configs")) {
            if (entry.path().filename().string().starts_with(table + "-")) files.push_back(entry.path());
        }
        return files;
    }

private:
    const std::filesystem::path _folder =
        std::filesystem::temp_directory_path() / ("table_test." + std::to_string(getpid()));
};

TEST_F(TableTest, MakesTheFilesThatTheGameReads) {
    Write("texts/en.json", R"({"BOMB": "Bomb"})");
    Write("tables/BoosterConfig.json", R"({"bomb": {"Name": "BOMB", "EnumName": "CreateBomb"}})");
    ASSERT_THAT(Compile(), IsEmpty());
    const auto files = Files("BoosterConfig");
    ASSERT_EQ(files.size(), 1u);
    const auto table = *Zelk::FindConfigTable("BoosterConfig");
    const auto rows = table.Read(*base::ReadFile(files[0]));
    EXPECT_EQ(table.rows->count(rows.get()), 1u);
    EXPECT_EQ(Files("FBTextConfig-EN").size(), 1u);
    EXPECT_EQ(Files("LivesConfig").size(), 1u) << "nobody has filled it, but it is there";
}

TEST_F(TableTest, TellsEachMistakeWithItsLine) {
    Write("texts/en.json", R"({"BOMB": "Bomb"})");
    Write("tables/BoosterConfig.json", R"({
        // a comment
        "bomb": {
            "Nmae": "BOMB",
            "EnumName": "Bmob"
        },
        "saw": {"Name": "SAW"},
        "bomb": {}
    })");
    Write("tables/LevelAdsConfig.json", R"({"default": {
        "CurrenciesGacha": [
            {"Weight": 1},
            {"Weight": "much"}
        ]}})");
    EXPECT_THAT(Compile(),
                UnorderedElementsAre("tables/BoosterConfig.json:8: 'bomb' is repeated",
                                     "tables/LevelAdsConfig.json:4: default.CurrenciesGacha[1].Weight: needs a whole "
                                     "number, not \"much\""));
    Write("tables/LevelAdsConfig.json", "{}");
    Write("tables/BoosterConfig.json", R"({
        "bomb": {
            "Nmae": "BOMB",
            "EnumName": "Bmob"
        }})");
    EXPECT_THAT(Compile(),
                UnorderedElementsAre("tables/BoosterConfig.json:3: bomb: Zelk::BoosterConfig has no field 'Nmae'",
                                     "tables/BoosterConfig.json:4: BoosterItem has no 'Bmob'"));
    Write("tables/BoosterConfig.json", "{\n\"saw\": {\n\"Name\": \"SAW\"}}");
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfig.json:3: FBTextConfig-EN has no 'SAW'"));
    Write("tables/BoosterConfg.json", "{}");
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfg.json: the game has no such table"));
}

}  // namespace
