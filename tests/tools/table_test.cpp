/*
 * Compiles tables, texts and levels written as JSON and text files, and checks the files made for
 * the game, the mistakes and the placeholders. TableTest writes into a temporary content folder,
 * runs the compiler on it and finds the resulting files by the name of their table; some tests
 * read these back with the game's own table reader. Files stay from one step of a test to the
 * next, so a test that wants to see a single mistake must first overwrite the earlier ones.
 * Mistakes and placeholders are apart: a missing picture, translation or level is a placeholder
 * and does not stop the run.
 */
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

// The end of a booster row without its braces, so that a test can put its own fields before it and
// close the row with "}}".
const std::string restOfBooster = R"("Thumbnail": "a", "EnumName": "Shovel")";

class TableTest : public testing::Test {
protected:
    // Clears the folder beforehand too, since a run that crashed may have left one under the same
    // process id.
    TableTest() { std::filesystem::remove_all(_folder); }
    ~TableTest() override { std::filesystem::remove_all(_folder); }

    void Write(const std::string& file, const std::string& text) { base::WriteFile(_folder / "content" / file, text); }
    content::Report Report() { return content::Compile({_folder / "content", _folder / "data", _folder / "packages"}); }
    std::vector<std::string> Compile() {
        auto mistakes = Report().mistakes;
        // Cuts a fixed number of characters without looking at them, so it relies on mistakes that
        // begin with the path of the content folder. What remains is like
        // "tables/BoosterConfig.json:3: ...".
        for (std::string& mistake : mistakes) mistake.erase(0, (_folder / "content/").string().size());
        return mistakes;
    }
    std::vector<std::string> Files(const std::string& table) const {
        std::vector<std::string> files;
        for (const auto& entry : std::filesystem::directory_iterator(_folder / "data/Configs")) {
            // The dash ends the name of the table, so that a longer name with the same start does
            // not match. What follows it is left open. The folder has to exist, or the iterator
            // throws.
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
    Write("tables/BoosterConfig.json", R"({"bomb": {"Name": "BOMB", "EnumName": "CreateBomb", "Thumbnail": "a"}})");
    ASSERT_THAT(Compile(), IsEmpty());
    const auto files = Files("BoosterConfig");
    ASSERT_EQ(files.size(), 1u);
    const auto table = *Zelk::FindConfigTable("BoosterConfig");
    // Reads with the code of the game, so a format that the compiler alone understands would fail
    // here.
    const auto rows = table.Read(*base::ReadFile(files[0]));
    EXPECT_EQ(table.rows->count(rows.get()), 1u);
    // The language en of the source file becomes the EN in the name of the table.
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
    // Empties this table, so that only the mistakes of the booster are left from here on.
    Write("tables/LevelAdsConfig.json", "{}");
    Write("tables/BoosterConfig.json", R"({
        "bomb": {
            "Nmae": "BOMB",
            "EnumName": "Bmob"
        }})");
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfig.json:3: bomb: Zelk::BoosterConfig has no field 'Nmae'"));
    Write("tables/BoosterConfig.json", "{\n\"bomb\": {\n\n\"EnumName\": \"Bmob\", \"Thumbnail\": \"a\"}}");
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfig.json:4: BoosterItem is not defined for string Bmob on "
                                       "bomb. The enum is string defined for BoosterConfig"));
    // The fields are right now, so the check goes on to the texts, and en.json has only BOMB. The
    // line is that of the Name, not of the row.
    Write("tables/BoosterConfig.json", "{\n\"saw\": {\n\"Name\": \"SAW\", " + restOfBooster + "}}");
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfig.json:3: FBTextConfig-EN has no 'SAW'"));
    // The booster that lacks its text is still there, but an unknown table is told first and
    // alone.
    Write("tables/BoosterConfg.json", "{}");
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfg.json: the game has no such table"));
}

TEST_F(TableTest, EachFeatureMayHaveItsOwnFileOfATable) {
    Write("texts/en/bombs.json", R"({"BOMB": "Bomb"})");
    Write("texts/en/saws.json", R"({"SAW": "Saw"})");
    Write("tables/BoosterConfig/bombs.json", R"({"bomb": {"Name": "BOMB", )" + restOfBooster + "}}");
    Write("tables/BoosterConfig/saws.json", R"({"saw": {"Name": "SAW", )" + restOfBooster + "}}");
    ASSERT_THAT(Compile(), IsEmpty());
    const auto table = *Zelk::FindConfigTable("BoosterConfig");
    // Both files end up in one table with the rows of both.
    EXPECT_EQ(table.rows->count(table.Read(*base::ReadFile(Files("BoosterConfig").at(0))).get()), 2u);

    Write("tables/BoosterConfig/saws.json", "{\"saw\": {\n\"Name\": \"SOW\", " + restOfBooster + "}}");
    // Merging must not lose where a row came from: the mistake names the feature's file and the
    // line in it.
    EXPECT_THAT(Compile(), ElementsAre("tables/BoosterConfig/saws.json:2: FBTextConfig-EN has no 'SOW'"));
    // The wrong SOW from above is still there, but the repeated text is found earlier and told
    // alone.
    Write("texts/en/saws.json", "{\n\"BOMB\": \"Saw\"}");
    EXPECT_THAT(Compile(), ElementsAre("texts/en/saws.json:2: 'BOMB' stands in bombs.json already"));
}

TEST_F(TableTest, EnglishStandsInForWhatALanguageLacks) {
    Write("texts/en.json", "{\"LEVEL\": \"Level {0}\",\n\"SAW\": \"Saw\"}");
    Write("texts/de.json", R"({"LEVEL": "Stufe {0}"})");
    // The place given is the line of the English text, since the German file has none to point at.
    EXPECT_THAT(Report().placeholders, ElementsAre(testing::ContainsRegex("translation DE SAW .*en.json:2")));
    EXPECT_THAT(*base::ReadFile(Files("FBTextConfig-DE").at(0)),
                testing::AllOf(testing::HasSubstr("Stufe"), testing::HasSubstr("Saw")));
    // Here {1} stands where English has {0}, and SOW is unknown there. That SAW is missing is no
    // mistake and does not appear in the list.
    Write("texts/de.json", "{\"LEVEL\": \"Stufe {1}\",\n\"SOW\": \"Säge\"}");
    EXPECT_THAT(Compile(), ElementsAre("texts/de.json:1: 'LEVEL' has other arguments than in English",
                                       "texts/de.json:2: English has no 'SOW'"));
}

TEST_F(TableTest, RefusesWhatTheGameCouldNotPlayWith) {
    // The mistake starts with the line number; the loop puts the file before it. A row on one line
    // gives 1, and the line breaks in some cases show that the line is really counted.
    const struct {
        std::string table, json, mistake;
    } cases[] = {
        {"BoosterConfig", "{\n\"\": {}}", "2: a row has no Uid"},
        {"BoosterConfig", "{\"saw\": {\n\"Uid\": \"sow\", " + restOfBooster + "}}",
         "2: saw.Uid: differs from the name of the row"},
        {"ScreenConfig", R"({"Übersicht": {}})", "1: Übersicht: is not plain ASCII"},
        {"SystemConfig", R"({"defualt": {}})", "1: the game reads the row 'default', and there is none"},
        {"ProgressionLevelConfig", R"({"level1": {"GoodTurns": 9, "SortOrder": 1},
                                       "level2": {"GoodTurns": 9, "SortOrder": 1}})",
         "1: There are multiple levels (2) with the same sort order: 1. Update LevelConfig! Levels:level1, level2"},
        {"AssistSystemConfig", R"({"default": {"HelpLevels": [{}], "SimulationsToRun": 1,
                                               "AimingToWin": {"WinLossModifier": 1, "AutomatchHelpThreshold": -1}}})",
         "1: default.AimingToLose: needs a WinLossModifier and an AutomatchHelpThreshold to divide by"},
        {"SuperBoostProgressConfig", R"({"a": {"FirstSpeciality": "Bomb", "SecondSpeciality": "Bomb"},
                                         "b": {"FirstSpeciality": "Bomb", "SecondSpeciality": "Bomb"}})",
         "2: b.SecondSpeciality: 'a' has the same"},
        {"Match3SpecialVoiceoversConfig", R"({"LevelWon": {"SoundIds": ["a", "b"], "TextIds": [""]}})",
         "1: LevelWon.TextIds: needs one for each sound"},
        {"DeviceGradingConfig", R"({"2": {}})", "1: 2: the grades are 1, 2 and 3, the strictest first"},
        {"LevelAssistWeightsConfig", "{\n\"level99\": {}}", "2: FBProgressionLevelConfig has no 'level99'"},
    };
    for (const auto& [table, json, mistake] : cases) {
        const std::string file = "tables/" + table + ".json";
        Write(file, json);
        // Exactly one mistake may come, so a case must not break a second rule by the way.
        EXPECT_THAT(Compile(), ElementsAre(file + ":" + mistake));
        // Without this the wrong table would stay, and its mistake would turn up in the cases
        // after it.
        Write(file, "{}");
    }
}

// What the running game would put up with, and players would not.
TEST_F(TableTest, TellsWhereALevelIsWrong) {
    const auto mistakeOf = [&](const std::string& goals, const std::string& lastRow) {
        Write("settings/Spawners.json", R"([{"Uid": 0, "TilesSettings": [{"Kind": "Undefined"}]}])");
        Write("tables/SystemConfig.json", R"({"default": {"MaxProgressionLevel": 1}})");
        Write("tables/ProgressionLevelConfig/main.json",
              "{\"level1\": {\"GoodTurns\": 9, \"SortOrder\": 1,\n" + goals + "}}");
        Write("levels/main_1/level_01.txt", "colors r g b\n?^ ?^ ?^ ?^\n? ? ? ?\n" + lastRow + "\n");
        const auto mistakes = Compile();
        return mistakes.empty() ? "" : mistakes[0];
    };
    const std::string good = R"("GoodExtraGoals": ["Stickers"])", goals = "tables/ProgressionLevelConfig/main.json:2: ";
    EXPECT_EQ(mistakeOf(good, "? Sticker ? ?"), "");
    // A goal without a number is counted from the board, and here there is nothing to count.
    EXPECT_EQ(mistakeOf(good, "? ? ? ?"),
              goals + "stage 1: nothing on the board counts for the goal Stickers, and it has no number");
    EXPECT_EQ(mistakeOf(R"("GoodTileKindGoalsFb": {"Stickers": 3})", "? Sticker ? ?"),
              goals + "stage 1: the goal Stickers wants 3, and the board has 1");
    EXPECT_EQ(mistakeOf(good, "Sticker ? ?"),
              "levels/main_1/level_01.txt:4: this row has 3 cells, and the first one 4");

    // Puts the good level back, so that the next run has only the mistake of level 2.
    EXPECT_EQ(mistakeOf(good, "? Sticker ? ?"), "");
    // The highest level is set to 1 in SystemConfig, so a second one could never be played.
    Write("tables/ProgressionLevelConfig/more.json", "{\"level2\": {\"GoodTurns\": 9,\n\"SortOrder\": 2}}");
    EXPECT_THAT(Compile(), ElementsAre("tables/ProgressionLevelConfig/more.json:2: nobody reaches level 2: the "
                                       "MaxProgressionLevel of SystemConfig is 1"));
}

TEST_F(TableTest, ListsWhatRowsNameAndNobodyHasMade) {
    Write("tables/BoosterConfig.json", "{\"saw\": {\n\"Thumbnail\": \"saw_icon\", \"EnumName\": \"Shovel\"}}");
    // Level 57 has no files at all. Three stages are then listed as missing, with the picture four
    // in all.
    Write("tables/ProgressionLevelConfig.json", R"({"level57": {"GoodTurns": 9, "SortOrder": 57}})");
    // Asks for the report itself, as Compile() returns only the mistakes. The order is left open.
    EXPECT_THAT(Report().placeholders,
                UnorderedElementsAre(testing::ContainsRegex("sprite saw_icon .*BoosterConfig.json:2"),
                                     testing::ContainsRegex("level main_51/level_57_01.M3L .*LevelConfig.json:1"),
                                     testing::ContainsRegex("level_57_02"), testing::ContainsRegex("level_57_03")));
}

}  // namespace
