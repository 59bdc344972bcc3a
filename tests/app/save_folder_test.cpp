/*
 * Checks how the game treats the folder of its save: the lock on it, a damaged or unwritable file,
 * one that may not be read, and a move out of a temporary folder. The tests spoil the folder on
 * disk and then look at what Folders answers or which window the player gets. Those that change
 * the environment or the writable folder do so before the folder is asked for again, since
 * SetWritable with an empty path makes the choice open anew.
 */
#include "base/Error.h"
#include "base/File.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsManager.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <tuple>

namespace Zelk {

class SaveFolderTest : public Playing {};

TEST_F(SaveFolderTest, BelongsToOneGameAtATime) {
    // flock belongs to the open file, not to the process, so this second descriptor stands for
    // another game until it is closed.
    const int otherGame = open(folder.c_str(), O_RDONLY);
    ASSERT_EQ(flock(otherGame, LOCK_EX | LOCK_NB), 0);
    EXPECT_FALSE(engine::Folders::Lock());
    close(otherGame);
    EXPECT_TRUE(engine::Folders::Lock());
    EXPECT_FALSE(engine::Folders::Lock());
}

TEST_F(SaveFolderTest, ThePlayerHearsOfADamagedSaveOnce) {
    support::ExpectError("HMAC mismatch");
    StartFrom(5);
    Wait(2);
    EXPECT_FALSE(IsModalOpen(ModalsType::GenericModal));
    launcher.reset();
    base::WriteFile(folder / "Game.bin", "scribbles");
    Start();
    Play("until GenericModal; expect Title Damaged save; push Content/Ok; gone GenericModal; wait 2");
    EXPECT_FALSE(IsModalOpen(ModalsType::GenericModal));
}

TEST_F(SaveFolderTest, ThePlayerHearsThatProgressIsNotStored) {
    support::ExpectError("Error saving game to local file");
    StartFrom(5);
    Wait(1);
    std::filesystem::remove(folder / "Game.bin");
    // A directory that is not empty can be neither written as a file nor replaced by one, not even
    // by root.
    std::filesystem::create_directories(folder / "Game.bin/in the way");
    SetCoins(5);
    Play("until GenericModal; expect Title Not saved");
    // Something else clears the windows away before he has read it.
    Service<IModalsManager>()->HideAllModals();
    // The button can only be pushed if the message has come back by itself; once confirmed, it
    // stays away.
    Play("wait 2; push Content/Ok; gone GenericModal; wait 2");
    EXPECT_FALSE(IsModalOpen(ModalsType::GenericModal));
}

TEST_F(SaveFolderTest, WhatOneMayNotReadIsNotTakenForLost) {
    const std::filesystem::path save = folder / "mossgate/Game.bin";
    base::WriteFile(save, "somebody else's");
    std::filesystem::permissions(save, std::filesystem::perms::none);
    setenv("XDG_DATA_HOME", folder.c_str(), 1);
    engine::Folders::SetWritable({});
    const uid_t user = getuid();
    constexpr uid_t nobody = 65534, same = -1;
    // Only the real user changes, by which access() judges. The effective one stays, so root can
    // change back below.
    std::ignore = setreuid(nobody, same);  // root may read everything; others cannot change, and need not
    EXPECT_THROW(engine::Folders::Writable(), base::Unavailable);
    EXPECT_EQ(setreuid(user, same), 0);
    unsetenv("XDG_DATA_HOME");
    engine::Folders::SetWritable(folder);
}

TEST_F(SaveFolderTest, AGameThatWasKeptElsewhereComesBack) {
    const std::filesystem::path home = folder / "home", own = home / "mossgate";
    base::WriteFile(own, "in the way of the folder");
    setenv("XDG_DATA_HOME", home.c_str(), 1);
    setenv("TMPDIR", folder.c_str(), 1);
    engine::Folders::SetWritable({});
    StartFrom(5);
    SetCoins(777);
    Wait(1);
    EXPECT_TRUE(engine::Folders::IsTemporary());

    // The first turn moves the save out of the temporary folder, as nothing is in the way any
    // more; the second finds it where it belongs.
    for (int start = 0; start < 2; start++) {
        launcher.reset();
        if (start == 0) std::filesystem::remove(own);
        engine::Folders::SetWritable({});
        Start();
        EXPECT_EQ(engine::Folders::Writable(), own);
        EXPECT_EQ(Coins(), 777);
    }
    EXPECT_EQ(std::filesystem::status(own).permissions(), std::filesystem::perms::owner_all);
    unsetenv("XDG_DATA_HOME");
    unsetenv("TMPDIR");
}

}  // namespace Zelk
