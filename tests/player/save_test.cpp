/*
 * Checks how a player's record is stored and found again, working on real files in the test's
 * folder. Some tests drive SaveFolder directly, others start a Game, let its manager save, and
 * then read the result back through a SaveFolder of their own. Game.bin holds the current record,
 * the numbered Game_0 files are copies to fall back on, and Game_Damaged_ files keep what could
 * not be loaded. Save and ForceSave give a result to wait for, whereas after SaveSync the file can
 * be read at once.
 */
#include "Game.h"

#include "base/File.h"
#include "base/Record.h"
#include "support/ExpectedErrors.h"

#include <fstream>

namespace {

using namespace Zelk;
using testing::HasSubstr;
using testing::IsEmpty;

class SaveTest : public GameTest {
protected:
    // Each number is a player of its own.
    static std::string Bytes(int number) {
        auto player = LocalGameSave::GetInitialPbPlayer();
        player->SaveNumber = number;
        // Multiplying the index by the number makes records differ in more than SaveNumber: number
        // 1 ends with level49, number 3 with level147. Fifty levels also make the bytes longer
        // than the offsets that Flip is given, so its modulo does not fold two of them together.
        for (int i = 0; i < 50; i++) {
            player->LevelStates.push_back(std::make_shared<PBGame::LevelState>());
            player->LevelStates.back()->SourceUid = "level" + std::to_string(i * number);
        }
        return base::Encode(*player);
    }
    // Zero means that no player came back, which is why the test records are numbered from 1.
    int Load(const std::string& tag = "") {
        auto player = disk.Load(tag).player;
        return player ? player->SaveNumber : 0;
    }
    std::vector<std::filesystem::path> Files(std::string_view start) { return folder.Files(start); }
    static void Flip(const std::filesystem::path& file, size_t at) {
        std::string bytes = *base::ReadFile(file);
        // One bit changes and the length stays, so flipping the same offset twice would restore
        // the file.
        bytes[at % bytes.size()] ^= 0x10;
        std::ofstream(file, std::ios::binary) << bytes;
    }

    // The key has to match the one a Game signs with, since tests read the game's saves through
    // this object and compare its tag with the stored SaveHMAC.
    SaveFolder disk{folder.path, "test key"};
};

TEST_F(SaveTest, FirstStartIsQuiet) {
    Game game(folder.path);
    game.Start();
    EXPECT_EQ(game.Amount("regular"), 1000);
    EXPECT_EQ(game.Amount("premium"), 50);
    EXPECT_EQ(game.Amount("life"), 5);
    EXPECT_EQ(game.Player().Inventory().GetBoosterAmount("vertical"), 3);
    EXPECT_EQ(game.Record().InstallDate, StartTime);
    EXPECT_THAT(errors, IsEmpty());
    // Pointers are compared here: each call has to build its own player, or two games would change
    // the same record.
    EXPECT_NE(LocalGameSave::GetInitialPbPlayer(), LocalGameSave::GetInitialPbPlayer());
}

TEST_F(SaveTest, AFullDiskGetsRoomBeforeASaveIsGivenUp) {
    // A directory with something in it stands where the file belongs, so the save can't be put in
    // place until makeRoom has removed it.
    const auto inTheWay = folder.path / "Game.bin/pictures";
    std::filesystem::create_directories(inTheWay);
    const auto preferences = std::make_shared<Preferences>(folder.path / "preferences.json");
    const auto makeRoom = [&] { std::filesystem::remove_all(inTheWay.parent_path()); };
    const auto save = std::make_shared<LocalGameSave>(disk, preferences, makeRoom);
    auto storing = save->StoreAsync(std::make_shared<std::string>(Bytes(3)), "anna");
    save->Finish();
    // The file is checked before the first frame is stepped. The loop below then lets the request
    // complete while the objects it refers to still exist.
    EXPECT_EQ(Load(), 3);
    while (!storing.IsDone()) base::Frame::Step(0);
}

TEST_F(SaveTest, GameBinIsTheRecordAndNothingElse) {
    support::ExpectError("HMAC mismatch");
    std::string tag = disk.Write(Bytes(1));
    // An MD5 has 16 bytes, which Base64 turns into 24 characters including the padding.
    EXPECT_EQ(tag.size(), 24u);
    EXPECT_EQ(base::ReadFile(folder.path / "Game.bin"), Bytes(1));
    // As another program or an older build leaves it: without copies, the tag elsewhere.
    std::filesystem::remove(Files("Game_")[0]);
    EXPECT_EQ(Load(tag), 1);
    // A tag that doesn't fit yields no player, yet Game.bin stays where it is and a second file
    // keeps the same content.
    EXPECT_EQ(Load("another"), 0);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Game.bin"));
    EXPECT_EQ(Files("Game_Damaged_").size(), 1u);
    disk.Delete();
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));
}

TEST_F(SaveTest, DamageCostsASaveOrTwoAtMost) {
    support::ExpectError("HMAC mismatch");
    // Five saves leave three copies, of 3, 4 and 5. With Game.bin and two copies damaged, 5 - 2 =
    // 3 is loaded; with the third damaged too, nothing is left and Load gives 0.
    for (size_t damagedCopies = 0; damagedCopies <= 3; damagedCopies++) {
        disk.Delete();
        for (int number = 1; number <= 5; number++) disk.Write(Bytes(number));
        auto copies = Files("Game_0");
        ASSERT_EQ(copies.size(), 3u);
        Flip(disk.GameFile(), 40);
        // Copies are listed oldest first, so 2 - i begins with the newest. That one and Game.bin
        // both hold number 5, and the offsets 50 and 40 keep their damaged contents different.
        for (size_t i = 0; i < damagedCopies; i++) Flip(copies[2 - i], 50 + i);
        const int expected = damagedCopies < 3 ? 5 - int(damagedCopies) : 0;
        EXPECT_EQ(Load(), expected);
        EXPECT_EQ(Files("Game_Damaged_").size(), damagedCopies + 1) << "all of it is kept";
        if (expected) {
            EXPECT_EQ(base::ReadFile(disk.GameFile()), Bytes(expected)) << "it is mended at once";
        }
    }
}

TEST_F(SaveTest, OnlyWithoutAnyGoodSaveANewPlayerStarts) {
    support::ExpectError("HMAC mismatch");
    support::ExpectError("Couldn't load local save");
    {
        Game game(folder.path);
        game.Start();
        game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
        game.manager->SaveSync();
    }
    // Game.bin and its copies are hit alike, so there is nothing to fall back on. The new player
    // shows in the amount: 1000 and not the 1001 that was saved.
    for (const auto& file : Files("Game")) Flip(file, 3);
    const auto damaged = base::ReadFile(disk.GameFile());
    Game game(folder.path);
    game.Start();
    EXPECT_EQ(game.Amount("regular"), 1000);
    // Starting a new player must not touch the damaged file; the next save moves in only after its
    // content has been set aside.
    EXPECT_EQ(base::ReadFile(disk.GameFile()), damaged);
    EXPECT_THAT(errors, testing::Contains(HasSubstr("HMAC mismatch")));
    game.manager->SaveSync();
    EXPECT_EQ(base::ReadFile(Files("Game_Damaged_").at(0)), damaged) << "it outlives the next save";
}

TEST_F(SaveTest, ThePreferencesKnowTagAndUserBeforeTheGameEnds) {
    support::ExpectError("UserId Miss-match");
    Game game(folder.path);
    game.Start();
    game.manager->SaveSync();  // and no frame after it
    // A fresh Preferences object reads the file again, so values that were merely held in the
    // game's memory would not be found.
    auto stored = std::make_shared<Preferences>(folder.path / "preferences.json");
    EXPECT_EQ(stored->GetString("SaveHMAC"), disk.Tag(*base::ReadFile(disk.GameFile())));
    EXPECT_EQ(stored->GetString("SaveUser"), game.account->UserId());

    EXPECT_EQ(game.save->Load("somebody else")->SaveTime, StartTime) << "the save of another user is loaded too";
    ASSERT_THAT(errors, testing::ElementsAre(HasSubstr("UserId Miss-match")));
    // The mismatch is reported without the user's id, which must not end up in an error text.
    EXPECT_THAT(errors[0], testing::Not(HasSubstr(game.account->UserId())));
}

TEST(SaveFolder, TagsAreKeyedMd5InBase64) {
    // The second test case of RFC 2202.
    EXPECT_EQ(SaveFolder("", "Jefe").Tag("what do ya want for nothing?"), "dQx4PmqwtQPqqG4xCl23OA==");
}

TEST_F(SaveTest, WhatPassesItsTagButIsNoPlayerCountsAsDamaged) {
    support::ExpectError("Couldn't load local save");
    disk.Write(Bytes(1));
    // The tag is right because SaveFolder wrote it, but the bytes do not decode, so loading goes
    // back to the save before.
    disk.Write("no record");
    EXPECT_EQ(Load(), 1);
    EXPECT_EQ(Files("Game_Damaged_").size(), 1u);
    // Loading again gives the same player and must not set the same damaged content aside a second
    // time.
    EXPECT_EQ(Load(), 1);
    EXPECT_EQ(Files("Game_Damaged_").size(), 1u);
    EXPECT_EQ(base::ReadFile(Files("Game_Damaged_")[0]), "no record");
}

TEST_F(SaveTest, ManyChangesMakeOneSave) {
    Game game(folder.path);
    game.Start();
    std::vector<base::Async<bool>> saves;
    // Ten requests within 0.05 seconds share one file and one upload, and each of them still gets
    // its own true. Earned is the initial 1000 plus ten times 1.
    for (int i = 0; i < 10; i++) {
        game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
        saves.push_back(game.manager->Save());
        base::Frame::Step(0.005);
    }
    for (auto& save : saves) EXPECT_TRUE(Wait(save));
    EXPECT_EQ(Files("Game_0").size(), 1u);
    EXPECT_EQ(game.account->uploads, 1);
    EXPECT_EQ(disk.Load("").player->Wallet->WalletCurrency["regular"].Earned, 1010);

    // One who is in a hurry does the work of one who waits.
    auto waiting = game.manager->Save();
    EXPECT_TRUE(Wait(game.manager->ForceSave()));
    EXPECT_TRUE(Wait(waiting));
    EXPECT_EQ(Files("Game_0").size(), 2u);

    game.manager->Save();
    game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
    game.manager->SaveSync();
    EXPECT_EQ(disk.Load("").player->Wallet->WalletCurrency["regular"].Earned, 1011)
        << "it is there when the call returns";
    // Enough time for the request made before SaveSync to fire if it were still pending. A file
    // with number 4 would mean that it had saved once more.
    Pass(0.3);
    game.save->Finish();
    EXPECT_EQ(Files("Game_000004").size(), 0u);
}

TEST_F(SaveTest, ARefusedSaveDoesNotBlockTheNext) {
    Game game(folder.path);
    game.Start();
    auto waiting = game.manager->Save();
    // Saving is switched off after the request was made, so the flag has to count when the save is
    // carried out. Both requests must end with false rather than hang.
    game.manager->DisableSave = true;
    EXPECT_FALSE(Wait(waiting));
    EXPECT_FALSE(Wait(game.manager->ForceSave()));
    EXPECT_THAT(Files("Game"), IsEmpty());
    game.manager->DisableSave = false;
    EXPECT_TRUE(Wait(game.manager->Save()));
}

TEST_F(SaveTest, ARecordThatCannotBeWrittenIsTriedOnceMore) {
    support::ExpectError("Sync: Failed to save game: Placeables: a list cannot hold");
    Game game(folder.path);
    game.Start();
    auto& placeables = game.Record().WorldCity->Placeables;
    // A null element can't be encoded. One request makes two attempts, hence two errors, and
    // nothing is uploaded.
    placeables.push_back(nullptr);
    EXPECT_FALSE(Wait(game.manager->Save()));
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_EQ(game.account->uploads, 0);

    auto save = game.manager->Save();
    Pass(0.3);
    // The first attempt has failed by now; with the list mended the second one succeeds, so the
    // same request ends with true.
    placeables.clear();
    EXPECT_TRUE(Wait(save));
    EXPECT_EQ(game.account->uploads, 1);
}

TEST_F(SaveTest, TheStateIsThatOfTheCall) {
    Game game(folder.path);
    game.Start();
    game.Record().SaveNumber = 1;
    auto save = game.manager->ForceSave();
    // The record changes after the request but before the wait. Finding 1 on disk shows that
    // ForceSave took the state when it was called.
    game.Record().SaveNumber = 2;
    EXPECT_TRUE(Wait(save));
    EXPECT_EQ(Load(), 1);
}

TEST_F(SaveTest, NobodyCanForceHalfATransactionOntoTheDisk) {
    Game game(folder.path);
    game.Start();
    base::Async<bool> save;
    // The listener runs in the middle of the transaction, when the bomb is there and the star is
    // not yet. The save it forces must still contain the star, and must be the one upload.
    game.Player().Inventory().OnAddedBoosterToInventoryEvent.Add(
        game.manager.get(), [&](const std::string&) { save = game.manager->ForceSave(); });
    game.wallet->MakeTransaction(Transaction().Spend("premium", 10).Earn("bomb", 1).Earn("star", 1).AddTag("IAP"));
    EXPECT_TRUE(Wait(save));
    EXPECT_EQ(game.account->uploads, 1);
    EXPECT_EQ(disk.Load("").player->Inventory->PlayerItems["star"], 1);
}

TEST_F(SaveTest, AGapInTheLevelsCostsNoProgress) {
    Game game(folder.path);
    game.Start();
    for (int stage : {1, 0, 2, 0}) game.Record().LevelStates.emplace_back(new PBGame::LevelState)->Stage = stage;
    game.Record().RemovedLevelStatesIdsList = {"gone"};
    game.manager->SaveSync();
    std::vector<int> stages;
    const auto saved = disk.Load("").player;
    for (const auto& state : saved->LevelStates) stages.push_back(state->Stage);
    // The second level has stage 0 although the third was played, so it is saved as 1. Stage 2 is
    // saved as 1 as well, and the last level, with nothing played after it, keeps 0.
    EXPECT_THAT(stages, testing::ElementsAre(1, 1, 1, 0));
    EXPECT_EQ(game.account->lastMaxLevel, 4);
}

TEST_F(SaveTest, AResetPlayerIsGone) {
    Game game(folder.path);
    auto reset = std::make_shared<ResetPlayer>(std::make_shared<Preferences>(folder.path / "reset.json"));
    // The service has to be registered before Start.
    game.context.AddServiceToRegister<ResetPlayer>(reset);
    game.Start();
    game.manager->ForceSave();
    game.manager->Save();
    // Two requests are open at this moment. Neither they nor the later SaveSync may bring the
    // player back onto the disk.
    reset->ResetLocalPlayer();
    Pass(0.5);
    game.manager->SaveSync();
    EXPECT_THAT(Files("Game"), IsEmpty());
    EXPECT_FALSE(game.preferences->HasKey("SaveUser"));
}

}  // namespace
