/*
 * Lets a test run the services around the player on a scratch folder with a simulated clock.
 * TestConfig stands in for the config tables, Game connects the services through one context and
 * loads a player in Start, and GameTest supplies the folder, the clock and a list of logged
 * errors. Time moves when a test steps frames, through Pass or Wait. What a Game has saved stays
 * in the folder when it is destroyed, so a second Game there finds it.
 */
#pragma once

#include "base/Clock.h"
#include "base/Frame.h"
#include "config/IConfig.h"
#include "core/context/IncrementalContext.h"
#include "core/time/Rx.h"
#include "player/BoostersManager.h"
#include "player/LivesManager.h"
#include "player/Player.h"
#include "player/PlayerManager.h"
#include "player/wallet/WalletManager.h"
#include "support/player/TestAccount.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace Zelk {

// Tables that a test fills row by row.
class TestConfig : public base::Service, public IConfig {
public:
    template <class T>
    void Set(std::string uid, T row) {
        // The row type is the key, so the cast below to that type's Rows fits whatever lies in the
        // slot.
        auto& table = _tables[std::type_index(typeid(T))];
        using Rows = typename ConfigDict<T>::Rows;
        if (!table) table = std::make_shared<Rows>();
        (*std::static_pointer_cast<Rows>(table))[uid] = std::make_shared<const T>(std::move(row));
    }
    std::string GetHash(std::string_view) const override { return ""; }
    bool Loaded() const override { return true; }
    void TriggerOnConfigUpdated() override {}

protected:
    // Answers by row type alone and ignores the table name. A type without rows gives null.
    std::shared_ptr<const void> Find(const std::type_info& row, std::string_view) const override {
        const auto* table = _tables.Find(std::type_index(row));
        return table ? *table : nullptr;
    }
    std::string NameOf(const std::type_info&) const override { return ""; }

private:
    base::OrderedMap<std::type_index, std::shared_ptr<void>> _tables;
};

// A folder of its own for each test, gone afterwards.
struct TestFolder {
    TestFolder() {
        // mkdtemp writes the real name over the six X's, so it needs a string of its own that can
        // be changed.
        std::string name = std::filesystem::temp_directory_path() / "player-XXXXXX";
        path = ::mkdtemp(name.data());
    }
    // A copy would delete the folder while the first object still uses it.
    TestFolder(const TestFolder&) = delete;
    ~TestFolder() { std::filesystem::remove_all(path); }

    // Those whose names start that way, in order.
    std::vector<std::filesystem::path> Files(std::string_view start) const {
        std::vector<std::filesystem::path> files;
        for (auto& entry : std::filesystem::directory_iterator(path)) {
            if (entry.path().filename().string().starts_with(start)) files.push_back(entry);
        }
        // The directory iterator promises no order, and callers pick files by their place in the
        // list.
        std::sort(files.begin(), files.end());
        return files;
    }

    std::filesystem::path path;
};

// The services around the player, put together as the game does it. Making another one over the same folder is the next
// start of the game.
class Game {
public:
    explicit Game(const std::filesystem::path& folder, std::shared_ptr<TestConfig> config = nullptr)
        : config(config ? config : std::make_shared<TestConfig>()) {
        preferences = std::make_shared<Preferences>(folder / "preferences.json");
        save = std::make_shared<LocalGameSave>(SaveFolder(folder, "test key"), preferences);
        account = std::make_shared<TestAccount>(save, std::make_shared<MultiDevice>(preferences));
        manager = std::make_shared<PlayerManager>(save);
        // The parameter of the same name may be null; the member has been filled by then.
        context.AddServiceToRegister<IConfig>(this->config);
        context.AddServiceToRegister<IPlayerKeeper>(account);
        context.AddServiceToRegister<MessageDispatcher>(messages);
        context.AddServiceToRegister<IPlayerManager>(manager);
        context.AddServiceToRegister<IWalletManager>(wallet);
        context.AddServiceToRegister<ILivesManager>(lives);
        context.AddServiceToRegister<IBoosterManager>(boosters);
    }

    // As if the process had ended: what was not saved is lost.
    ~Game() {
        // This runs before any member is destroyed, so whoever is woken by the step still finds
        // the services.
        save->Finish();
        base::Frame::Step(0);  // tells those who wait for it
        base::Frame::Reset();
    }

    // The constructor only builds and registers. The account loads first, and the wallet is
    // initialised before the manager receives it.
    void Start() {
        context.RegisterContext();
        account->Load();
        wallet->Init();
        manager->Init(*wallet);
        boosters->Init();
        lives->Init();
    }

    Zelk::Player& Player() const { return *account->LocalPlayer(); }
    PBGame::PBPlayer& Record() const { return Player().PlayerDO(); }
    int64_t Amount(std::string_view id) const { return wallet->Balance().GetCurrencyDelta(id); }

    std::shared_ptr<TestConfig> config;
    std::shared_ptr<LocalGameSave> save;
    std::shared_ptr<Preferences> preferences;
    std::shared_ptr<TestAccount> account;
    std::shared_ptr<PlayerManager> manager;
    std::shared_ptr<WalletManager> wallet = std::make_shared<WalletManager>();
    std::shared_ptr<LivesManager> lives = std::make_shared<LivesManager>();
    std::shared_ptr<BoostersManager> boosters = std::make_shared<BoostersManager>();
    std::shared_ptr<MessageDispatcher> messages = std::make_shared<MessageDispatcher>();
    IncrementalContext context;
};

class GameTest : public testing::Test {
protected:
    // Members of a derived fixture are built after this and destroyed before the destructor below,
    // so a Game among them has the simulated clock all its life.
    GameTest() {
        base::Clock::Simulate(base::Moment(std::chrono::seconds(StartTime)));
        _listener = base::ListenToLog([this](const base::LogLine& line) {
            if (line.level == base::LogLevel::Error) errors.emplace_back(line.text);
        });
        base::SetLogToConsole(false);
    }
    ~GameTest() override {
        base::StopListening(_listener);
        base::SetLogToConsole(true);
        base::Frame::Reset();
        Rx::Reset();
        base::Clock::Reset();
    }

    // Frames until that much time has passed.
    static void Pass(double seconds, double step = 0.05) {
        // The last step is cut to what is left: 0.12 gives 0.05, 0.05 and 0.02. The small bound
        // keeps a rounding remainder from costing one more frame.
        for (; seconds > 1e-9; seconds -= step) base::Frame::Step(std::min(seconds, step));
    }
    // The disk takes real time.
    template <class T>
    static T Wait(base::Async<T> async) {
        // Each round gives the simulated game 0.01 seconds and the real disk 200 microseconds.
        while (!async.IsDone()) {
            base::Frame::Step(0.01);
            ::usleep(200);
        }
        return async.Take();
    }

    static constexpr int64_t StartTime = 1'800'000'000;
    TestFolder folder;
    std::vector<std::string> errors;

private:
    int _listener;
};

}  // namespace Zelk
