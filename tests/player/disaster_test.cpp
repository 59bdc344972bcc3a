// Nothing is lost. A child process plays and saves; this one kills it, takes its disk space away and damages its files,
// and looks after each blow at the player that the next start would find.
//
// The disk is never really filled. A limit on the size of the child's files makes its writes fail in the same way: at
// once, or after a part of the bytes.

#include "Game.h"

#include "base/File.h"
#include "base/Random.h"
#include "support/ExpectedErrors.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>

namespace {

using namespace Zelk;

constexpr int ReportPipe = 3;
constexpr size_t Levels = 500;  // so that a save takes more than one block

// What the child tells of a save that has ended.
struct Report {
    int transactions;  // that were made when it was asked for
    bool isDone;
    bool isForced;  // then it was a store of its own, with exactly that state
};

// Each transaction gives one of four things, which lie in four parts of the save.
int TransactionsOf(const Game& game) { return game.manager->StarCount(); }

TEST(Child, DISABLED_PlaysUntilItIsKilled) {
    const char* folder = std::getenv("PLAY_IN");
    if (!folder) GTEST_SKIP();
    base::SetLogToConsole(false);
    Game game(folder);
    game.Start();
    auto& levels = game.Record().LevelStates;
    while (levels.size() < Levels) {
        levels.emplace_back(new PBGame::LevelState)->SourceUid = "level" + std::to_string(levels.size());
    }
    base::Random random;
    for (int unfinished = 0;;) {
        base::Frame::Step(0.04);
        ::usleep(useconds_t(random.Range(0, 300)));
        if (unfinished > 3) continue;
        game.wallet->MakeTransaction(
            Transaction().Earn("regular", 1).Buy("travel", 1).Earn("bomb", 1).Earn("star", 1).AddTag("Gift"));
        Report report{.transactions = TransactionsOf(game), .isDone = false, .isForced = random.Chance(0.6f)};
        unfinished++;
        auto save = report.isForced ? game.manager->ForceSave() : game.manager->Save();
        save.Then([report, &unfinished](const base::Async<bool>& ended) mutable {
            unfinished--;
            report.isDone = ended.Get();
            if (::write(ReportPipe, &report, sizeof report) < 0) ::_exit(1);
        });
    }
}

class Child {
public:
    explicit Child(const std::filesystem::path& folder) {
        std::string variable = "PLAY_IN=" + folder.string();
        char* environment[] = {variable.data(), nullptr};
        int pipe[2];
        if (::pipe(pipe) != 0 || (_id = ::fork()) < 0) throw std::runtime_error("no child process");
        if (_id == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            std::signal(SIGXFSZ, SIG_IGN);
            ::close(pipe[0]);
            ::dup2(pipe[1], ReportPipe);
            ::dup2(::open("/dev/null", O_WRONLY), STDOUT_FILENO);
            ::execle("/proc/self/exe", "child", "--gtest_filter=Child.*", "--gtest_also_run_disabled_tests", nullptr,
                     environment);
            ::_exit(1);
        }
        ::close(pipe[1]);
        _reports = pipe[0];
    }
    Child(const Child&) = delete;
    ~Child() {
        Kill();
        ::close(_reports);
    }

    // Nothing once it is dead and all was read, or if it hangs.
    std::optional<Report> NextReport() {
        Report report;
        pollfd wanted{_reports, POLLIN, 0};
        if (::poll(&wanted, 1, 60'000) <= 0 || ::read(_reports, &report, sizeof report) <= 0) return std::nullopt;
        return report;
    }
    void LimitFiles(rlim_t bytes) {
        rlimit limit;
        ::getrlimit(RLIMIT_FSIZE, &limit);
        limit.rlim_cur = std::min(bytes, limit.rlim_max);
        ASSERT_EQ(::prlimit(_id, RLIMIT_FSIZE, &limit, nullptr), 0);
    }
    void Kill() {
        if (_id <= 0) return;
        int status = 0;
        ::kill(_id, SIGKILL);
        ::waitpid(std::exchange(_id, 0), &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "it had ended by itself";
    }

private:
    pid_t _id = 0;
    int _reports = -1;
};

class DisasterTest : public GameTest {
protected:
    // Takes note of what the child tells next.
    std::optional<Report> Listen(Child& child) {
        auto report = child.NextReport();
        if (report && report->isDone) {
            safe = std::max(safe, report->transactions);
            if (report->isForced) stores.push_back(report->transactions);
        }
        return report;
    }
    // Until a save ends that way. Those that are under way may still end the other way.
    void WaitForSave(Child& child, bool isDone) {
        for (int i = 0; i < 10'000; i++) {
            auto report = Listen(child);
            ASSERT_TRUE(report) << "it has stopped saving";
            if (report->isDone == isDone) return;
        }
        FAIL() << (isDone ? "it does not recover" : "saves are called done on a full disk");
    }

    void PlayAndKill(bool fillsDisk) {
        Child child(folder.path);
        for (int saves = random.Range(0, 8); saves > 0; saves--) WaitForSave(child, true);  // none: while it starts
        if (fillsDisk) {
            child.LimitFiles(random.Chance(0.3f) ? 0 : rlim_t(random.Range(1, 5000)));
            for (int saves = random.Range(1, 6); saves > 0; saves--) WaitForSave(child, false);
            if (random.Chance(0.5f)) {
                child.LimitFiles(RLIM_INFINITY);
                WaitForSave(child, true);
            }
        }
        ::usleep(useconds_t(random.Range(0, 5000)));
        child.Kill();
        while (Listen(child)) {
        }
    }

    void Damage(const std::filesystem::path& file) {
        std::string bytes = base::ReadFile(file).value_or("");
        if (bytes.empty() || random.Chance(0.1f)) return void(std::filesystem::remove(file));
        const auto place = size_t(random.Range(0, int(bytes.size()) - 1));
        if (random.Chance(0.2f)) {
            bytes.resize(place);
        } else {
            bytes[place] ^= char(1 << random.Range(0, 8));
        }
        std::ofstream(file, std::ios::binary) << bytes;
    }

    // Game.bin and up to two of the newest copies, and now and then the preferences. Each copy may cost one store.
    void DamageFiles() {
        auto copies = folder.Files("Game_0");
        std::erase_if(copies, [](const auto& file) { return file.extension() != ".bin"; });
        if (copies.empty()) return;
        const size_t lost = std::min(size_t(random.Range(0, 3)), std::min<size_t>(copies.size() - 1, 2));
        Damage(folder.path / "Game.bin");
        for (size_t i = 1; i <= lost; i++) Damage(copies[copies.size() - i]);
        if (random.Chance(0.2f)) Damage(folder.path / "preferences.json");
        if (lost > 0) safe = stores.size() > lost ? stores[stores.size() - 1 - lost] : 1;
        stores.clear();  // the next start tidies up, so they no longer say what lies there
    }

    // Starts the game on a copy of the folder, so that the next child has to deal with all that lies there.
    void CheckThePlayer() {
        TestFolder copy;
        std::filesystem::copy(folder.path, copy.path);
        Game game(copy.path);
        game.Start();
        const int transactions = TransactionsOf(game);
        ASSERT_GE(transactions, safe) << "a save that was called done is gone";
        ASSERT_EQ(game.Amount("regular"), 1000 + transactions) << "half a transaction";
        ASSERT_EQ(game.Amount("travel"), transactions) << "half a transaction";
        ASSERT_EQ(game.manager->PlayerInventory().GetBoosterAmount("bomb"), transactions) << "half a transaction";
        ASSERT_EQ(game.Record().LevelStates.size(), transactions > 0 ? Levels : 0);
    }

    // Damage upon damage, with no start of the game between them, could leave nothing.
    void LetTheGameMend() {
        Game game(folder.path);
        game.Start();
        for (const auto& file : folder.Files("Game_Damaged_")) std::filesystem::remove(file);
    }

    const bool isLong = std::getenv("MOSSGATE_LONG");
    const uint32_t seed = isLong ? std::random_device()() : 3;
    base::Random random{seed};
    int safe = 0;             // transactions that must not be lost
    std::vector<int> stores;  // … and how many there were in each forced save
};

TEST_F(DisasterTest, NothingIsLost) {
    support::AllowError("HMAC mismatch");
    support::AllowError("the preferences cannot be read");
    support::AllowError("UserId Miss-match");  // they can be read, but a letter of an id is another one
    const int kills = isLong ? 1000 : 36;
    for (int kill = 0; kill < kills; kill++) {
        SCOPED_TRACE(testing::Message() << "kill " << kill << " of seed " << seed);
        ASSERT_NO_FATAL_FAILURE(PlayAndKill(kill % 3 == 1));
        ASSERT_NO_FATAL_FAILURE(CheckThePlayer());
        if (kill % 4 != 3) continue;
        DamageFiles();
        ASSERT_NO_FATAL_FAILURE(CheckThePlayer());
        LetTheGameMend();
    }
    ASSERT_NO_FATAL_FAILURE(PlayAndKill(false));
    Game game(folder.path);
    game.Start();
    EXPECT_GT(TransactionsOf(game), kills) << "it has really played";
    game.manager->SaveSync();
    EXPECT_EQ(folder.Files("Game").size(), 4u) << "nothing is left lying about";
}

}  // namespace
