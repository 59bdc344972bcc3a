#include "config/tables/Boosters.h"
#include "config/tables/Map.h"
#include "core/text/TextUtility.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/MonkeyHand.h"
#include "player/IEpisodes.h"
#include "player/ILivesManager.h"

namespace Zelk {

using engine::Application;

// Notices what the monkey buys, finds or is given outside the levels: those have their own tests.
struct WindfallWatch : base::Object, IWalletTransactionObserver {
    bool hasSeenOne = false;

    void TransactionMade(const Transaction& transaction) override {
        using Tag = TransactionTag;
        const std::set<std::string> audited{"",         Tag::LevelReward, Tag::SceneComplete, Tag::OutOfMoves,
                                            Tag::Lives, Tag::NoMoreLives};
        hasSeenOne |= !audited.contains(transaction.Tag) || transaction.Category == "wheel";  // a spin that he buys
    }
    bool IgnoreVisualTransactions() const override { return true; }
};

// Plays levels, and builds with their stars. Whatever he does, nothing is logged, the board shows what the rules say,
// nothing is taken from him without a reason, and he can find back home and into a level.
class LevelMonkeyTest : public MonkeyHand, public testing::WithParamInterface<int> {
protected:
    LevelMonkeyTest() : MonkeyHand(GetParam()) {}

    void DoSomething();
    bool FindHome();
    bool StartLevel();
    bool TapIfThere(std::string_view path);
    bool Build();
    void Pass(int frames) override;
    void Give(const std::string& things);

private:
    // What the player has, and what may explain a change of it.
    struct Books {
        int64_t coins = 0;
        int lives = 0, boosters = 0, attempt = 0, extraMoves = 0;
        int scenes = 0, starsBeyondLevels = 0;  // those that he has and those that he has built with
        bool isStarted = false, hasWon = false;
    };
    Books Count();
    void Audit(const Books& before, const Books& now);

    void PlayOn();
    void HastenTheEnd();
    void Disturb();

    std::optional<Books> _books;
    base::Ref<IWalletManager> _watched;
    WindfallWatch _windfalls;
};

// --- The books ---

LevelMonkeyTest::Books LevelMonkeyTest::Count() {
    Books books{.coins = Coins(), .lives = Lives()};
    const Inventory& things = Things();
    for (const auto& [uid, row] : Service<IConfig>()->Get<BoosterConfig>()) {
        books.boosters += things.GetBoosterAmount(uid);
    }
    const auto tasks = Service<IEpisodeTaskManager>();
    books.scenes = tasks->GetCompletedScenesCount();
    books.starsBeyondLevels = Service<IPlayerManager>()->StarCount() - Road()->BronzeLevelsPassedNumber();
    for (const auto& [uid, task] : Service<IConfig>()->Get<SceneTaskConfig>()) {
        const auto built = tasks->GetProgressOf(std::string(SceneRules::SceneOf(uid)));
        books.starsBeyondLevels += task->StarCost * int(std::ranges::count(built, uid));
    }
    if (const GameController* game = Game()) {
        books.attempt = game->AttemptNumber();
        books.extraMoves = game->ExtraMovesAdded();
        books.isStarted = game->IsStarted();
        books.hasWon = game->HasWon();
    }
    return books;
}

void LevelMonkeyTest::Audit(const Books& before, const Books& now) {
    const bool starts = now.isStarted && !before.isStarted, wins = now.hasWon && !before.hasWon;
    if (now.coins < before.coins) {
        EXPECT_TRUE(now.extraMoves > before.extraMoves || now.boosters > before.boosters || now.lives > before.lives)
            << "coins went for nothing";
    }
    const bool isPaidBack = now.extraMoves < before.extraMoves;  // the game has ended before they were played
    EXPECT_EQ(now.coins > before.coins && !isPaidBack, wins || now.scenes > before.scenes)
        << "a win or a finished scene brings coins, and nothing else does";
    EXPECT_EQ(now.starsBeyondLevels, 0) << "each passed level is one star, in his hand or in a scene";
    if (now.coins >= before.coins && !Service<ILivesManager>()->IsInfiniteLivesActive()) {
        const int gained = now.lives - before.lives;  // films and team mates bring some, too
        EXPECT_TRUE(starts || wins ? gained == int(wins) - int(starts) : gained >= 0)
            << "a life goes with the first move, until the win";
    }
    EXPECT_GE(now.boosters, before.boosters - 1);
}

// The books stay open over a restart: what was in them must come back from the save.
void LevelMonkeyTest::Pass(int frames) {
    for (; frames > 0; frames--) {
        Step();
        if (!IsRunning()) continue;
        if (!_watched) (_watched = Service<IWalletManager>())->SubscribeToTransactions(&_windfalls);
        if (std::exchange(_windfalls.hasSeenOne, false)) _books.reset();
        const Books now = Count();
        if (_books) Audit(*_books, now);
        _books = now;
    }
}

void LevelMonkeyTest::Give(const std::string& things) {
    Service<IWalletManager>()->MakeTransaction(
        Transaction().Earn(*RewardsUtility::RewardStringToDict(things)).AddTag(TransactionTag::Debug));
    _books.reset();
}

// --- Fingers ---

bool LevelMonkeyTest::TapIfThere(std::string_view path) {
    for (const auto* button : Buttons(true)) {
        if (button->Owner().Path().ends_with(path)) return TapAt(PlaceOf(*button)), true;
    }
    return false;
}

bool LevelMonkeyTest::Build() {
    for (const auto* button : Buttons()) {
        if (button->Name() == "BuildAll") return TapAt(PlaceOf(*button)), true;
    }
    return TapIfThere("/Story");
}

void LevelMonkeyTest::PlayOn() {
    if (Game()) return SwipeSomeMatch();
    luck.Chance(0.5f) ? TapIfThere("/Play") : Build();
}

// --- What else happens ---

void LevelMonkeyTest::HastenTheEnd() {
    if (!IsAtRest()) return;
    luck.Chance(0.4f) ? Game()->DebugCompleteGoals() : Game()->DebugSetMovesLeft(1);
}

void LevelMonkeyTest::Disturb() {
    switch (luck.Range(0, 8)) {
    case 0:
        if (Game() && Game()->IsSwapping()) _books.reset();  // it may still count in this frame, which nobody sees
        return launcher->Game().Restart();
    case 1:
        return void(Launch());  // closed and opened again
    case 2:
        return Application::LowMemory.Guarded();
    case 3:
    case 4:
        Application::Paused.Guarded(true);
        return Application::Paused.Guarded(false);
    default:
        return TurnOrResize();
    }
}

void LevelMonkeyTest::DoSomething() {
    if (!IsRunning()) return TapAt(Anywhere());
    const int what = luck.Range(0, 100);
    if (what < 28) return TapSomeButton();
    if (what < 33) return TapTwoButtonsAtOnce();
    if (what < 43) return TapAt(Anywhere());
    if (what < 48) return SwipeAnywhere();
    if (what < 72) return PlayOn();
    if (what < 78) return void(TapIfThere("/Continue") || TapIfThere("/Play"));
    if (what < 83) return Application::BackPressed.Guarded();
    if (what < 87) return HastenTheEnd();
    if (what < 89) return Disturb();
    Pass(luck.Range(10, 90));
}

// By the back key, and by the buttons that it does not press.
bool LevelMonkeyTest::FindHome() {
    for (int tries = 0; tries < 100; tries++) {
        Pass(40);
        if (!IsRunning() || Screens().IsTransitionInProgress()) continue;
        if (!Game() && !Service<IModalsManager>()->IsShowingAModal(true)) {
            Pass(100);  // after a win the next level offers itself
            if (!Service<IModalsManager>()->IsShowingAModal(true) && IsShown("Level/Play")) return true;
        }
        constexpr const char* ways[] = {"/Quit",   "/Leave",    "/Go/Next", "/Content/Ok", "/StoreGacha/Panel/Stop",
                                        "/Refuse", "/Safe/Home"};
        if (std::ranges::none_of(ways, [this](const char* way) { return TapIfThere(way); }))
            Application::BackPressed.Guarded();
    }
    return false;
}

// An event may have something to say first.
bool LevelMonkeyTest::StartLevel() {
    for (int tries = 0; tries < 4; tries++) {
        TapIfThere("/Level/Play");
        Pass(120);
        if (TapIfThere("/Content/Play")) return true;
        if (!FindHome()) return false;
    }
    return false;
}

TEST_P(LevelMonkeyTest, BreaksNothing) {
    constexpr int levels[] = {9, 2, 23, 5, 9, 14};  // at 9 and 23 one star finishes a scene
    unasked->stories = true;
    unasked->popups = GetParam() % 2 != 0;
    StartFrom(levels[GetParam() % 6], GetParam());
    SetCoins(luck.Chance(0.3f) ? 0 : 20000);
    if (luck.Chance(0.5f)) Give("life=-4");
    Service<IUIWalletManager>()->TriggerTransactionsWithTag(TransactionTag::Debug);
    for (int bout = 0; bout < 3 && !HasFailure(); bout++) {
        for (int deeds = 200; deeds > 0 && !HasFailure(); deeds--) {
            DoSomething();
            Pass(luck.Range(0, 8));
            if (IsAtRest()) {
                EXPECT_EQ(Game()->Player().ShownGrid().FirstDifference(Board()), "");
            }
        }
        engine::Screen::SetPixels({270, 480});
        ASSERT_TRUE(FindHome());
        EXPECT_TRUE(WaitUntil([&] { return TextOf("Coins/Body/Number") == ToCurrency(Coins()); }, 10));
        if (Lives() == 0) Give("life=1");
        ASSERT_TRUE(StartLevel());
        for (int frames = 600; frames > 0 && !IsOpen(); frames--) {
            if (IsModalOpen(ModalsType::DialogModal)) Application::BackPressed.Guarded();
            Pass(1);
        }
        ASSERT_TRUE(IsOpen());
    }
    Pass(60);
    EXPECT_EQ(Difference(), "");
    EXPECT_TRUE(hand.Move(LevelHand::Aim::Win));
    EXPECT_THAT(errors, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Seeds, LevelMonkeyTest, testing::Range(0, std::getenv("MOSSGATE_LONG") ? 40 : 6));

}  // namespace Zelk
