/*
 * Plays a reward flow once without a break while a watch records the disk after its changes, and
 * takes the resulting books as the measure. Then, for each recorded state, the game is shut down,
 * the files are put back, the clock is set to that moment and the game starts anew. Where the
 * reward is not yet marked as collected, the flow is played again before the books are compared.
 */
#include "support/game/PaidOnce.h"

#include "base/File.h"
#include "base/Frame.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "support/ExpectedErrors.h"
#include "support/game/Disk.h"

namespace Zelk {

namespace {

// Keeps what a kill would leave behind, whenever that has changed.
class DiskWatch : public base::Object {
public:
    // The time belongs to the files: a start from them must see the clock as it stood when they
    // were read, not as it stands at the end of the flow.
    struct Moment {
        base::Moment time;
        Disk disk;
    };

    DiskWatch(std::filesystem::path folder, std::vector<std::string> alsoWatched)
        : _folder(std::move(folder)), _alsoWatched(std::move(alsoWatched)) {
        Look();
        base::Frame::CleanUp.Add(this, &DiskWatch::Look);
    }

    std::vector<Moment> moments;

private:
    void Look() {
        std::string state = base::ReadFile(_folder / "Game.bin").value_or("");
        for (const std::string& file : _alsoWatched) state += base::ReadFile(_folder / file).value_or("");
        // Write times let a change count in files whose contents are not read above. The error
        // code keeps last_write_time from throwing if a file has just vanished.
        if (getenv("MOSSGATE_LONG")) {
            for (const auto& file : std::filesystem::recursive_directory_iterator(_folder)) {
                std::error_code gone;
                state += std::to_string(file.last_write_time(gone).time_since_epoch().count());
            }
        }
        // The exchange stores the new state in any case. Without the check for empty, a folder
        // that has none of the files yet would give no first moment, as both strings are empty,
        // and the test needs at least one for back().
        if (std::exchange(_state, state) != state || moments.empty())
            moments.push_back({base::Clock::Now(), ReadDisk(_folder)});
    }

    std::filesystem::path _folder;
    std::vector<std::string> _alsoWatched;
    std::string _state;
};

// Earned and bought count up, spent counts down: 100 earned, 50 bought and 30 spent make 120.
std::map<std::string, int64_t> Books(IContext& context, const RewardFlow& flow) {
    std::map<std::string, int64_t> books;
    const Balance balance = context.Resolve<IWalletManager>()->Balance().GetBalance();
    for (const auto& [id, amount] : balance.EarnedDictionary) books[id] += amount;
    for (const auto& [id, amount] : balance.BoughtDictionary) books[id] += amount;
    for (const auto& [id, amount] : balance.SpentDictionary) books[id] -= amount;
    const auto& record = context.Resolve<IPlayerManager>()->Player()->PlayerDO();
    books["wildcardtoken"] = record.WildCardTokenAmount;
    const auto& inventory = *record.Inventory;
    for (const auto& [id, count] : inventory.Boosters) books[id] += count;
    for (const auto& [id, count] : inventory.PlayerItems) books[id] += count;
    // Lines of zero go, so that an id that was used up equals one that was never there when two
    // maps are compared.
    std::erase_if(books,
                  [&](const auto& line) { return line.second == 0 || std::ranges::count(flow.unchecked, line.first); });
    return books;
}

}  // namespace

TEST_P(PaidOnce, WheneverTheGameIsKilled) {
    const RewardFlow& flow = GetParam();
    const auto context = [this]() -> IContext& { return launcher->Game().WidestContext(); };
    if (!flow.allowedError.empty()) support::AllowError(flow.allowedError);
    ASSERT_NO_FATAL_FAILURE(Start());
    ASSERT_NO_FATAL_FAILURE(Play(flow.setUp + "; wait 0.5"));
    ASSERT_FALSE(flow.isCollected(context()));
    const auto before = Books(context(), flow);

    if (getenv("MOSSGATE_LONG")) Network::Latency = 0.6;  // so there are moments between a server's deed and its answer
    std::optional<DiskWatch> watch(std::in_place, folder, flow.alsoWatched);
    ASSERT_NO_FATAL_FAILURE(Play(flow.steps + "; wait 0.5"));
    auto moments = std::move(watch->moments);
    watch.reset();
    // A save stands in two places, and a slow disk may have been read between them.
    moments.back().disk = ReadDisk(folder);
    ASSERT_TRUE(flow.isCollected(context()));
    const auto paid = Books(context(), flow);
    // If the flow changed nothing, the comparisons below would hold without proving anything.
    ASSERT_NE(paid, before) << "the flow pays nothing";

    for (size_t i = 0; i < moments.size(); i++) {
        SCOPED_TRACE(fmt::format("killed after save {} of {}", i, moments.size() - 1));
        launcher.reset();
        WriteDisk(folder, moments[i].disk);
        base::Clock::Simulate(moments[i].time);
        ASSERT_NO_FATAL_FAILURE(Start());
        Wait(3);  // for what the start still pays
        if (!flow.isCollected(context())) {
            // The last state is that of the finished flow, so it must hold the mark. With four
            // moments, i = 3 gives 4 < 4 and fails, while an earlier state may lack the mark and
            // has the flow played again.
            ASSERT_LT(i + 1, moments.size()) << "the mark was never saved";
            ASSERT_NO_FATAL_FAILURE(Play((flow.again.empty() ? flow.steps : flow.again) + "; wait 0.5"));
        }
        EXPECT_TRUE(flow.isCollected(context()));
        EXPECT_EQ(Books(context(), flow), paid);
    }
}
// Without this, GoogleTest reports a failure in a program that links this test but instantiates it
// with no flow.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(PaidOnce);

}  // namespace Zelk
