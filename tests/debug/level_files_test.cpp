/*
 * Saves, loads and pages through level files in a temporary folder that is emptied before and
 * after each test. M3SaveLoadUtility keeps the path of the last edited level, which a later save
 * without a path uses; FileTracker finds the neighbours of a file in its folder.
 */
#include "debug/levels/M3SaveLoadUtility.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace Zelk {

class LevelFiles : public testing::Test {
protected:
    // A run that was cut off may have left one.
    static std::filesystem::path EmptyFolder() {
        const auto folder = std::filesystem::path(testing::TempDir()) / "level_files";
        std::filesystem::remove_all(folder);
        return folder;
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    // Members are built in this order and each needs the one before: the preferences lie in the
    // folder, and the utility works on the preferences.
    const std::filesystem::path folder = EmptyFolder();
    Preferences preferences{folder / "preferences.json"};
    M3SaveLoadUtility files{preferences};
    const LevelFile small = ReadLevelText("r b g", "x.txt")[0], large = ReadLevelText("r b g\nb g r", "x.txt")[0];
};

TEST_F(LevelFiles, AreReplacedWholeAndRemembered) {
    const auto file = folder / "level_1_01.M3L.bytes";
    // With false the path is not remembered; the load with true below remembers it, and only then
    // can a save go without a path.
    files.SaveLevelIntoFile(large, file, false);
    EXPECT_EQ(files.LastEditedLevelPath(), "");
    EXPECT_EQ(files.LoadLevelFromFile(file, true)->Grid.CellCount(), 6);
    EXPECT_EQ(files.SaveLevelToLastLoadedFile(small), file);
    EXPECT_EQ(files.LoadLevelFromFile(file, false)->Grid.CellCount(), 3);
    EXPECT_EQ(files.LastEditedLevelPath(), file);

    // An empty level throws, and the file keeps its former 3 cells.
    EXPECT_THROW(files.SaveLevelIntoFile({}, file, true), base::Error);
    EXPECT_EQ(files.LoadLevelFromFile(file, false)->Grid.CellCount(), 3);
    support::ExpectError("does not exist");
    EXPECT_FALSE(files.LoadLevelFromFile(folder / "none", true));
    support::ExpectError("/Assets/Levels is not found in level path. Full path=a\\b");
    EXPECT_EQ(M3SaveLoadUtility::GetShortPath("a\\b"), "a\\b");
    EXPECT_EQ(M3SaveLoadUtility::GetShortPath("C:\\Assets\\Levels\\a.M3L.bytes"), "Assets/Levels/a.M3L.bytes");
}

TEST_F(LevelFiles, ArePagedInTheOrderOfLevels) {
    for (const char* name :
         {"level_10_01", "level_2_03", "level_2_01", "level_2_02", "level_qx101_01", "Mayor1", "Mayor2"})
        files.SaveLevelIntoFile(small, folder / (std::string(name) + ".M3L.bytes"), false);
    FileTracker tracker;
    const auto go = [&](const std::string& name) { tracker.Setup(folder / (name + ".M3L.bytes")); };
    go("level_2_01");
    // Levels go by number, so 10 follows 2, and the other parts of level 2 are passed over.
    EXPECT_EQ(tracker.GetNextFileName().filename(), "level_10_01.M3L.bytes");
    EXPECT_EQ(tracker.GetPreviousFileName(), "");
    go("level_10_01");
    EXPECT_EQ(tracker.GetPreviousFileName().filename(), "level_2_01.M3L.bytes");
    go("Mayor1");
    EXPECT_EQ(tracker.GetNextFileName().filename(), "Mayor2.M3L.bytes");
    go("none");
    EXPECT_EQ(tracker.GetNextFileName(), "");
}

}  // namespace Zelk
