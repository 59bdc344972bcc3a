/*
 * Reads and writes level files for tools, remembers the last one, and finds the neighbours of a
 * level in its folder. A load that may become the last level sets both the path for saving back
 * and the one in the preferences. FileTracker stands apart from that: Setup lists and sorts the
 * folder, and the getters then step through that list by index.
 */
#include "debug/levels/M3SaveLoadUtility.h"

#include "base/File.h"
#include "base/Log.h"

#include <algorithm>
#include <charconv>

namespace Zelk {

void M3SaveLoadUtility::SaveLevelIntoFile(const LevelFile& level, const std::filesystem::path& file,
                                          bool updateCurrentLevelPath) {
    // Serialized before the file is touched, so a level that fails to serialize leaves the old
    // file alone.
    const std::string bytes = LevelBinarySerializer::Serialize(level);
    if (file.empty()) return;
    base::WriteFile(file, bytes);
    // Comes after the write, so a path whose write threw is not remembered.
    if (updateCurrentLevelPath) SetLastEditedLevelPath(file);
}

std::filesystem::path M3SaveLoadUtility::SaveLevelToLastLoadedFile(const LevelFile& level) {
    // Until a load has been allowed to set the last file the path is empty; then nothing is
    // written and the empty path is returned.
    SaveLevelIntoFile(level, _lastLoadedFile, true);
    return _lastLoadedFile;
}

std::optional<LevelFile> M3SaveLoadUtility::LoadLevelFromFile(const std::filesystem::path& file,
                                                              bool allowSaveAsLastLevel) {
    if (file.empty()) return {};
    const auto bytes = base::ReadFile(file);
    if (!bytes) {
        base::LogError("File {} does not exist", file.string());
        return {};
    }
    // Must precede the remembering below: if this throws, the last good file stays the last one.
    LevelFile level = LevelBinarySerializer::Deserialize(*bytes);
    if (allowSaveAsLastLevel) {
        _lastLoadedFile = file;
        SetLastEditedLevelPath(file);
    }
    return level;
}

void M3SaveLoadUtility::SetLastEditedLevelPath(const std::string& path) {
    _preferences.SetString(LastEditedKey, path);
    _preferences.Save();
}

std::string M3SaveLoadUtility::GetShortPath(const std::string& fullPath) {
    std::string path = fullPath;
    // Only the copy gets slashes, for the search: "C:\game\Assets\Levels\a.bytes" gives
    // "Assets/Levels/a.bytes". Without a match the caller gets fullPath back with its own
    // separators.
    std::ranges::replace(path, '\\', '/');
    const size_t start = path.find(LevelsFolder);
    if (start != path.npos) return path.substr(start);
    base::LogError("/Assets/Levels is not found in level path. Full path={}", fullPath);
    return fullPath;
}

// All digits of the name as one number; levels for VIPs follow the others.
static int64_t PlaceOf(const std::filesystem::path& file) {
    constexpr int64_t afterAllOthers = 1'000'000'000;
    const std::string name = file.filename();
    std::string digits;
    // The 3 of the ending counts too: "level_07_01.M3L.bytes" gives 07013, thus 7013, and its
    // second stage 7023. As each listed file has that ending, the order does not suffer.
    std::ranges::copy_if(name, std::back_inserter(digits), [](char sign) { return sign >= '0' && sign <= '9'; });
    int number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // A number too large for an int leaves from_chars with an error, and the file is placed at
    // 1000.
    if (digits.empty() || error != std::errc()) number = 1000;
    return number + (name.find("qx") != name.npos ? afterAllOthers : 0);
}

void FileTracker::Setup(const std::filesystem::path& levelFile) {
    _filesArray.clear();
    std::error_code unreadable;
    // With the error code an unreadable folder throws nothing here and gives an empty list.
    for (const auto& entry : std::filesystem::directory_iterator(levelFile.parent_path(), unreadable)) {
        if (entry.path().string().ends_with(".M3L.bytes")) _filesArray.push_back(entry.path());
    }
    std::ranges::sort(_filesArray);  // a folder is listed in any order
    // Being stable, this keeps files with equal numbers in the path order of the sort above.
    std::ranges::stable_sort(_filesArray, {}, PlaceOf);
    const auto current = std::ranges::find(_filesArray, levelFile);
    // With -1 GetFileName returns an empty path, and so do both neighbours.
    _currentFileIndex = current == _filesArray.end() ? -1 : int(current - _filesArray.begin());
}

std::filesystem::path FileTracker::GetFileName(int index) const {
    return index < 0 || index >= std::ssize(_filesArray) ? std::filesystem::path() : _filesArray[size_t(index)];
}

// The mayor's levels have one stage, all others three.
std::filesystem::path FileTracker::Neighbour(int direction) const {
    std::string name = GetCurrentFileName().filename();
    if (name.empty()) return {};
    std::ranges::transform(name, name.begin(), [](unsigned char sign) { return char(std::tolower(sign)); });
    const int stages = name.find("mayor") == name.npos ? 3 : 1;
    // Each stage is a file, so with three stages index 3 leads on to 6 and back to 0. From 0 the
    // way back is -3, which gives an empty path.
    return GetFileName(_currentFileIndex + direction * stages);
}

}  // namespace Zelk
