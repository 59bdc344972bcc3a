#pragma once

#include "player/schema/PBPlayer.h"

#include <filesystem>

namespace Zelk {

// The player on the disk. Whatever happens to the machine, the next start finds a whole player.
//
//     Game.bin                    the save: the record's bytes and nothing else
//     Game_000042_<tag>.bin       the last three saves once more, each named by its own tag
//     Game_Damaged_<tag>.bin      what could not be used, for those who want to look
//
// A tag is a keyed hash of the bytes and tells damage and edits. A save counts once it stands in both places. Game.bin
// comes first when the game starts, then the others, the newest first.
// May be used from any thread, but only by one at a time.
class SaveFolder {
public:
    // The key must stay the same for as long as the saves are to be read.
    SaveFolder(std::filesystem::path folder, std::string tagKey)
        : _folder(std::move(folder)), _tagKey(std::move(tagKey)) {}

    // Returns its tag. Throws Unavailable when the disk does not play along; what was there before stays good.
    std::string Write(const std::string& bytes) const;
    // The newest save that is whole; null if there is none. Game.bin may also have this tag. What is damaged is logged
    // and kept aside, and the good save is written once more.
    struct Loaded {
        std::shared_ptr<PBGame::PBPlayer> player;
        bool wasDamaged = false;  // not only a copy that nobody needs
    };
    Loaded Load(const std::string& storedTag) const;
    bool HasSave() const { return std::filesystem::exists(GameFile()) || !FindCopies().empty(); }
    void Delete() const;
    // How many levels the save in a folder has passed; nothing without one.
    static std::optional<int> ProgressIn(const std::filesystem::path& folder);

    std::filesystem::path GameFile() const { return _folder / "Game.bin"; }
    std::string Tag(std::string_view bytes) const;  // 24 letters of Base64

private:
    struct Copy {
        int number;
        std::string tag;
        std::filesystem::path file;
    };
    std::vector<Copy> FindCopies() const;  // the newest first
    std::shared_ptr<PBGame::PBPlayer> Read(const std::filesystem::path& file,
                                           const std::vector<std::string>& goodTags) const;
    void SetAside(const std::filesystem::path& file, const std::filesystem::path& aside) const;

    std::filesystem::path _folder;
    std::string _tagKey;
};

}  // namespace Zelk
