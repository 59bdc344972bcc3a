#include "Game.h"

#include "base/File.h"
#include "base/Random.h"
#include "base/Record.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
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
        for (int i = 0; i < 50; i++) {
            player->LevelStates.push_back(std::make_shared<PBGame::LevelState>());
            player->LevelStates.back()->SourceUid = "level" + std::to_string(i * number);
        }
        return base::Encode(*player);
    }
    int Load(const std::string& tag = "") {
        auto player = disk.Load(tag);
        return player ? player->SaveNumber : 0;
    }
    std::vector<std::filesystem::path> Files(std::string_view start) {
        std::vector<std::filesystem::path> files;
        for (auto& entry : std::filesystem::directory_iterator(folder.path)) {
            if (entry.path().filename().string().starts_with(start)) files.push_back(entry);
        }
        std::sort(files.begin(), files.end());
        return files;
    }
    static void Flip(const std::filesystem::path& file, size_t at) {
        std::string bytes = *base::ReadFile(file);
        bytes[at % bytes.size()] ^= 0x10;
        std::ofstream(file, std::ios::binary) << bytes;
    }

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
    EXPECT_NE(LocalGameSave::GetInitialPbPlayer(), LocalGameSave::GetInitialPbPlayer());
}

TEST_F(SaveTest, GameBinIsTheRecordAndNothingElse) {
    std::string tag = disk.Write(Bytes(1));
    EXPECT_EQ(tag.size(), 24u);
    EXPECT_EQ(base::ReadFile(folder.path / "Game.bin"), Bytes(1));
    // As another program or an older build leaves it: without copies, the tag elsewhere.
    std::filesystem::remove(Files("Game_")[0]);
    EXPECT_EQ(Load(tag), 1);
    EXPECT_EQ(Load("another"), 0);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Game.bin"));
    EXPECT_EQ(Files("Game_Damaged_").size(), 1u);
    disk.Delete();
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));
}

TEST_F(SaveTest, DamageCostsASaveOrTwoAtMost) {
    base::Random random(5);
    for (int number = 1; number <= 12; number += 3) {
        for (int i = 0; i < 3; i++) disk.Write(Bytes(number + i));
        auto copies = Files("Game_0");
        ASSERT_EQ(copies.size(), 3u);
        Flip(folder.path / "Game.bin", random.Next());
        EXPECT_EQ(Load(), number + 2) << "its copy is whole";
        Flip(copies[2], random.Next());
        EXPECT_EQ(Load(), number + 1);
        Flip(copies[1], random.Next());
        EXPECT_EQ(Load(), number);
    }
}

TEST_F(SaveTest, WhatPassesItsTagButIsNoPlayerCountsAsDamaged) {
    disk.Write(Bytes(1));
    disk.Write("no record");
    EXPECT_EQ(Load(), 1);
    EXPECT_EQ(Files("Game_Damaged_").size(), 1u);
    Load();
    EXPECT_EQ(Files("Game_Damaged_").size(), 1u);
    EXPECT_EQ(base::ReadFile(Files("Game_Damaged_")[0]), "no record");
}

TEST_F(SaveTest, FullDiskKeepsTheLastSave) {
    Game game(folder.path);
    game.Start();
    game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
    EXPECT_TRUE(Wait(game.manager->ForceSave()));

    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    rlimit normal, full;
    ::getrlimit(RLIMIT_FSIZE, &normal);
    full = normal;
    bool saved = true;
    for (rlim_t size : {0, 10, 100}) {
        full.rlim_cur = size;
        game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
        auto save = game.manager->ForceSave();
        ::setrlimit(RLIMIT_FSIZE, &full);
        saved = Wait(save);
        ::setrlimit(RLIMIT_FSIZE, &normal);
        if (saved) break;  // it was faster than the limit
        EXPECT_EQ(disk.Load("")->Wallet->WalletCurrency["regular"].Earned, 1001);
    }
    std::signal(SIGXFSZ, handler);
    EXPECT_TRUE(Wait(game.manager->ForceSave()));
    EXPECT_EQ(disk.Load("")->Wallet->WalletCurrency["regular"].Earned, game.Amount("regular"));
}

TEST_F(SaveTest, ManyChangesMakeOneSave) {
    Game game(folder.path);
    game.Start();
    std::vector<base::Async<bool>> saves;
    for (int i = 0; i < 10; i++) {
        game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
        saves.push_back(game.manager->Save());
        base::Frame::Step(0.005);
    }
    for (auto& save : saves) EXPECT_TRUE(Wait(save));
    EXPECT_EQ(Files("Game_0").size(), 1u);
    EXPECT_EQ(disk.Load("")->Wallet->WalletCurrency["regular"].Earned, 1010);

    // One who is in a hurry does the work of one who waits.
    auto waiting = game.manager->Save();
    EXPECT_TRUE(Wait(game.manager->ForceSave()));
    EXPECT_TRUE(Wait(waiting));
    EXPECT_EQ(Files("Game_0").size(), 2u);

    game.manager->Save();
    game.wallet->MakeTransaction(Transaction().Earn("regular", 1).AddTag("Gift"));
    game.manager->SaveSync();
    EXPECT_EQ(disk.Load("")->Wallet->WalletCurrency["regular"].Earned, 1011) << "it is there when the call returns";
    Pass(0.3);
    game.save->Finish();
    EXPECT_EQ(Files("Game_000004").size(), 0u);

    game.manager->DisableSave = true;
    EXPECT_FALSE(Wait(game.manager->ForceSave()));
}

TEST_F(SaveTest, ARecordThatCannotBeWrittenDoesNotBlockTheNext) {
    Game game(folder.path);
    game.Start();
    game.Record().WorldCity->Placeables.push_back(nullptr);
    EXPECT_FALSE(Wait(game.manager->Save()));
    EXPECT_FALSE(errors.empty());
    game.Record().WorldCity->Placeables.clear();
    EXPECT_TRUE(Wait(game.manager->Save()));
}

TEST_F(SaveTest, AResetPlayerIsGone) {
    Game game(folder.path);
    auto reset = std::make_shared<ResetPlayer>(std::make_shared<Preferences>(folder.path / "reset.json"));
    game.context.AddServiceToRegister<ResetPlayer>(reset);
    game.Start();
    game.manager->ForceSave();
    game.manager->Save();
    reset->ResetLocalPlayer();
    Pass(0.5);
    game.manager->SaveSync();
    EXPECT_THAT(Files("Game"), IsEmpty());
}

// --- Kills ---

// Plays until somebody kills it. Each transaction gives one of three things, and each save that is done is told.
TEST(Kill, DISABLED_Play) {
    const char* folder = std::getenv("PLAY_IN");
    if (!folder) GTEST_SKIP();
    base::SetLogToConsole(false);
    Game game(folder);
    game.Start();
    auto& levels = game.Record().LevelStates;
    while (levels.size() < 500) {
        levels.push_back(std::make_shared<PBGame::LevelState>());
        levels.back()->SourceUid = "level" + std::to_string(levels.size());
    }
    base::Random random;
    while (true) {
        game.wallet->MakeTransaction(Transaction().Earn("regular", 1).Buy("travel", 1).Earn("star", 1).AddTag("Gift"));
        int64_t count = game.Amount("regular");
        auto save = random.Chance(0.5f) ? game.manager->ForceSave() : game.manager->Save();
        save.Then([count](const base::Async<bool>& done) {
            if (done.Get()) (void)!::write(3, &count, sizeof count);
        });
        for (int i = random.Range(0, 4); i > 0; i--) base::Frame::Step(0.04);
        ::usleep(useconds_t(random.Range(0, 300)));
    }
}

class KillTest : public SaveTest {
protected:
    // Lets the game play and kills it at some moment. Returns the count of the last save that it called done.
    int64_t PlayAndKill(base::Random& random) {
        int pipe[2];
        EXPECT_EQ(::pipe(pipe), 0);
        pid_t child = ::fork();
        if (child == 0) {
            ::close(pipe[0]);
            ::dup2(pipe[1], 3);
            ::setenv("PLAY_IN", folder.path.c_str(), 1);
            int nowhere = ::open("/dev/null", O_WRONLY);
            ::dup2(nowhere, 1);
            ::execl("/proc/self/exe", "play", "--gtest_filter=Kill.DISABLED_Play", "--gtest_also_run_disabled_tests",
                    nullptr);
            ::_exit(1);
        }
        ::close(pipe[1]);
        int64_t count = 0, last = 0;
        // Mostly while it saves, now and then while it starts.
        for (int saves = random.Range(0, 8); saves > 0 && ::read(pipe[0], &count, sizeof count) > 0; saves--)
            last = count;
        ::usleep(useconds_t(random.Range(0, 5000)));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        while (::read(pipe[0], &count, sizeof count) > 0) last = count;
        ::close(pipe[0]);
        return last;
    }
};

TEST_F(KillTest, LosesNothingThatWasSaved) {
    base::Random random(std::getenv("MOSSGATE_LONG") ? std::random_device()() : 3);
    int64_t done = 1000;
    for (int kills = std::getenv("MOSSGATE_LONG") ? 1000 : 30; kills > 0; kills--) {
        done = std::max(done, PlayAndKill(random));
        auto player = disk.Load("");
        if (!player) {
            ASSERT_EQ(done, 1000) << "a save is gone";
            continue;
        }
        int64_t count = player->Wallet->WalletCurrency["regular"].Earned;
        ASSERT_GE(count, done);
        ASSERT_EQ(player->Wallet->WalletResource["travel"].Exchanged, count - 1000) << "half a transaction";
        ASSERT_EQ(player->Inventory->PlayerItems["star"], count - 1000) << "half a transaction";
        ASSERT_EQ(player->LevelStates.size(), 500u);
        ASSERT_LE(Files("Game").size(), 4u) << "nothing is left lying about";
        done = count;
    }
    EXPECT_GT(done, 1020);
}

}  // namespace
