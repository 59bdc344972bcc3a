#pragma once

#include "core/device/Preferences.h"
#include "match3/rules/levels/LevelFile.h"

namespace Zelk {

// Compiled levels as files of their own, for tools: one stage in each, "level_07_01.M3L.bytes". The game itself gets
// its levels through Assets.
//
//     M3SaveLoadUtility files(preferences);          // which remember the last file for the next start
//     if (auto level = files.LoadLevelFromFile(path, true)) …
class M3SaveLoadUtility {
public:
    static constexpr const char* LevelsFolder = "Assets/Levels/";

    explicit M3SaveLoadUtility(Preferences& preferences) : _preferences(preferences) {}

    // Replaces the file, or leaves it whole where the disk does not play along: that is Unavailable.
    void SaveLevelIntoFile(const LevelFile& level, const std::filesystem::path& file, bool updateCurrentLevelPath);
    // Where it was read from last; returns that path.
    std::filesystem::path SaveLevelToLastLoadedFile(const LevelFile& level);
    // Nothing, and logged, if there is no such file. Throws BadData for what is no level.
    std::optional<LevelFile> LoadLevelFromFile(const std::filesystem::path& file, bool allowSaveAsLastLevel);

    std::string LastEditedLevelPath() const { return _preferences.GetString(LastEditedKey); }
    void SetLastEditedLevelPath(const std::string& path);

    // From "Assets/Levels/" on, with slashes only; what lies elsewhere stays as it is, and is logged.
    static std::string GetShortPath(const std::string& fullPath);

private:
    static constexpr const char* LastEditedKey = "LastEditedM3Level";

    Preferences& _preferences;
    std::filesystem::path _lastLoadedFile;
};

// Pages through the levels of a folder in their order, from the first stage of one to that of the next.
class FileTracker {
public:
    void Setup(const std::filesystem::path& levelFile);

    // Empty beyond either end, and without a file to start from.
    std::filesystem::path GetFileName(int index) const;
    std::filesystem::path GetCurrentFileName() const { return GetFileName(_currentFileIndex); }
    std::filesystem::path GetNextFileName() const { return Neighbour(1); }
    std::filesystem::path GetPreviousFileName() const { return Neighbour(-1); }

private:
    std::filesystem::path Neighbour(int direction) const;

    std::vector<std::filesystem::path> _filesArray;
    int _currentFileIndex = -1;
};

}  // namespace Zelk
