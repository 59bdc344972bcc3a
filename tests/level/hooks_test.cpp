/*
 * Plugs an event, extra buttons, videos and a store into a level and plays it to a win, a loss or
 * a retry. The hooks are registered once for the whole program and look into the global doubles,
 * which HooksTest fills when it is built and empties when it is destroyed. Contest and Outside
 * append a word to their heard string in many of their calls, so one comparison checks both which
 * calls came and in what order.
 */
#include "hud/frame/HudDoors.h"
#include "level/LevelFixture.h"
#include "level/hooks/LevelAdditions.h"
#include "level/modals/OutOfMovesBoosterOfferController.h"
#include "level/modals/StartLevelController.h"
#include "player/InventoryIds.h"
#include "support/ExpectedErrors.h"

namespace Zelk {
namespace {

// An event that takes part in all that a level offers.
struct Contest : base::Service, IGameEventMatch3Manager {
    std::string ActiveGameEventUid() const override { return "contest"; }
    GameEventGameplayType GetGameplayType() const override { return GameEventGameplayType::Competition; }
    void Setup(BoardSetup& board) override { board.state.remainingMoves += extraMoves; }
    std::string Title() const override { return "The contest"; }
    // Takes 0.2 seconds, so the level has to wait for an event before play begins.
    base::Async<> BeforePlay(bool isRetry) override {
        heard += isRetry ? "again " : "begin ";
        co_await base::Seconds(0.2);
    }
    std::vector<std::string> GiftBoosters() override { return gifts; }
    void ProcessOnFirstMove() override { heard += "first "; }
    void MakeScoresPenalizable() override { heard += "park "; }
    void AddLosses(std::vector<LevelLoss>& losses) const override {
        losses.push_back(LevelLoss::Streak(OutOfMovesContentTypes::CompetitionEvent, "icon_trophy", 3, "contest"));
    }
    void HandleDebugWin() override { heard += "debug "; }
    void RestorePenalizableScore() override { heard += "restore "; }
    // The score is 0 until this call, so the level has to make it before asking for WinScore.
    void FinalizeScore() override { score = 30; }
    int CollectedScores() const override { return score; }
    void ProcessOnLevelWin() override { heard += "win "; }
    void ProcessOnLevelLose() override { heard += "lose "; }
    std::optional<EventWinScore> WinScore() const override {
        return EventWinScore{"icon_trophy", score, true, "double"};
    }
    void SubmitScore(int more, bool) override { heard += fmt::format("+{} ", more); }
    std::optional<SuccessErrand> ErrandAfterWin() override {
        // Without an errand the success window keeps its usual button. With one, exactly one of
        // the two callbacks below should be heard.
        if (!hasErrand) return {};
        return SuccessErrand{"STEAL_MODAL_SEND_BUTTON_TITLE",
                             {},
                             {this, [this] { heard += "sent "; }},
                             {this, [this] { heard += "kept "; }}};
    }
    base::Async<> BeforeRetry() override {
        heard += "standings ";
        co_return;
    }

    std::string heard;
    std::vector<std::string> gifts;
    int extraMoves = 0, score = 0;
    bool hasErrand = false;
};

// Throws on a win, to show that one failing event does not keep the others from hearing of it. The
// -1 asks for a place ahead of managers with a higher order.
struct Broken : IGameEventMatch3Manager {
    int SortOrder() const override { return -1; }
    void ProcessOnLevelWin() override { throw base::BadCall("a broken event"); }
};

// Registries are the program's: these do something only while a test of this file has set them.
struct Doubles {
    std::vector<std::shared_ptr<IGameEventMatch3Manager>> managers;
    // Left empty, the slots are not filled at all.
    std::function<bool(LevelSlot, const LevelSlotVisit&)> fill;
};
Doubles doubles;

void JoinDoubles(IContext&, ScreenType, GameEventMatch3ManagersCollection& managers) {
    for (const auto& manager : doubles.managers) managers.AddManager(manager);
}
LEVEL_HOOK("doubles", JoinDoubles);

// A hook is told only the visit, not the slot, so the slot is built into the function and each
// registration below gets an instance of its own.
template <LevelSlot slot>
bool FillWithDouble(const LevelSlotVisit& visit) {
    return doubles.fill && doubles.fill(slot, visit);
}
LEVEL_ADDITION(StartPanel, -1, FillWithDouble<LevelSlot::StartPanel>);
LEVEL_ADDITION(StartRewards, -1, FillWithDouble<LevelSlot::StartRewards>);
LEVEL_ADDITION(Hud, -1, FillWithDouble<LevelSlot::Hud>);
LEVEL_ADDITION(SuccessFriends, -1, FillWithDouble<LevelSlot::SuccessFriends>);
LEVEL_ADDITION(SuccessBadges, -1, FillWithDouble<LevelSlot::SuccessBadges>);
LEVEL_ADDITION(OutOfMovesBanner, -1, FillWithDouble<LevelSlot::OutOfMovesBanner>);

// Videos, ad reward and store in one object, so that a single string shows the order in which the
// level turned to them.
struct Outside : base::Service, IRewardedVideos, IStartLevelAdReward, IStoreOpener {
    // Refuses one placement, so that the start window has to fall back on its alternative.
    bool IsAdAvailable(const std::string& placement, bool) override { return placement != "level_booster"; }
    // The strings are taken by value, since a coroutine may go on after its caller's arguments are
    // gone.
    base::Async<bool> TryToPlayVideoAd(std::string placement, std::string) override {
        heard += placement + " ";
        co_return isWatched;
    }
    base::Async<bool> ShowAdReward(Stage) override { co_return true; }
    void StartPurchasePath(const std::string& origin) override { heard += origin + " "; }
    void AppendToPurchasePath(const std::string& step) override { heard += step + " "; }
    base::Async<> OpenStore(StoreVisit) override {
        heard += "store ";
        co_return;
    }
    std::string heard;
    bool isWatched = true;
};

class HooksTest : public LevelFixture {
protected:
    HooksTest() {
        doubles.managers = {contest};
        StartFrom(2);
    }
    // The hooks stay registered after this test, and emptying doubles makes them do nothing for
    // the next ones.
    ~HooksTest() override { doubles = {}; }

    static void LastMove(ProgressionLevelConfig& row) { row.GoodTurns = 1; }
    static void ThreeRed(ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}; }
    // The cast holds only while the level is the shown screen.
    LevelController& Controller() { return *static_cast<LevelController*>(Screens().ShownController()); }
    // Each slot gets a button of its name, which does that.
    void AddButtons(std::function<void(const LevelSlotVisit::Detour&)> onTap = {}) {
        // onTap is copied into the function, which is called long after AddButtons has returned.
        doubles.fill = [this, onTap](LevelSlot slot, const LevelSlotVisit& visit) {
            auto& object = engine::Asset<engine::Template>("widgets/Button")->Instantiate(&visit.holder);
            // Named after its slot, so that a test can find it by a path such as
            // Banner/OutOfMovesBanner.
            object.SetName(base::ToText(slot));
            if (onTap)
                object.GetComponent<engine::Button>()->Clicked.Add(contest.get(),
                                                                   [onTap, way = visit.detour] { onTap(way); });
            return true;
        };
    }
    // Puts the three services in front of the game's own context, which still answers for the
    // rest. Windows and widgets are both pointed at the new context, so this comes before the
    // level or window that is to use it.
    void ProvideOutside() {
        _outside.AddServiceToRegister<IRewardedVideos>(outside);
        _outside.AddServiceToRegister<IStartLevelAdReward>(outside);
        _outside.AddServiceToRegister<IStoreOpener>(outside);
        _outside.RegisterContext(&LevelHand::Services());
        scene.FindComponent<ModalsManager>()->InitializeByContext(_outside);
        ContextedUiBehaviour::SetupRootContext(&_outside);
    }
    // Ends the game while _outside and the doubles still exist. Members of this class are
    // destroyed before those of its base, so the game would otherwise outlive a context it points
    // to.
    void TearDown() override { launcher.reset(); }

    std::shared_ptr<Contest> contest = std::make_shared<Contest>();
    std::shared_ptr<Outside> outside = std::make_shared<Outside>();

private:
    RigwellContext _outside;
};

TEST_F(HooksTest, AnEventTakesPartFromTheBoardToTheRetry) {
    contest->extraMoves = 1;
    contest->gifts = {"bomb_butler"};
    AddButtons();
    GoToBoard(Plain);
    // The usual 20 moves and the extra one from Setup.
    EXPECT_EQ(Game()->RemainingMoves(), 21);
    EXPECT_EQ(CountSpecials(), 1);
    EXPECT_EQ(TextOf("Wonder/Text"), "The contest");
    EXPECT_TRUE(IsShown("Additions/Hud"));
    // Only after a move is there something to lose, and leaving then lists the losses, the event's
    // 3x among them.
    ASSERT_TRUE(hand.Move(LevelHand::Aim::Waste) && Rest());

    ASSERT_TRUE(Tap("Bottom/Menu") && Tap("Content/Leave"));
    Wait(0.6);
    EXPECT_EQ(TextOf("Losses/List/Reward/Amount"), "3x");
    ASSERT_TRUE(Tap("Content/Stay"));
    Wait(0.5);
    Controller().ForceLose();
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelOutOfMoves); }) && DeclineUntil());
    ASSERT_TRUE(Tap("Content/Play"));
    ASSERT_TRUE(WaitUntil([&] { return IsOpen(); }));
    // The whole course in order: the board opens, the first move sets the score at risk, the loss
    // is booked, the standings come before the retry, and the last word is the second start, with
    // isRetry set.
    EXPECT_EQ(contest->heard, "begin first park restore lose standings again ");
}

TEST_F(HooksTest, AGiftIsNeverGivenBackAndLeavingBeforeAMoveAsksNothing) {
    contest->gifts = {"bomb"};
    const int bombs = Things().GetBoosterAmount("bomb");
    GoToBoard(Plain);
    ASSERT_TRUE(Tap("Bottom/Menu") && Tap("Content/Leave") && WaitUntil([&] { return IsOnMap(); }));
    // The gift came from the event and not from the stock, so returning it on leaving would make a
    // bomb out of nothing.
    EXPECT_EQ(Things().GetBoosterAmount("bomb"), bombs);
}

TEST_F(HooksTest, AWinShowsTheEventsScoreAndAVideoDoublesItOnce) {
    ProvideOutside();
    AddButtons();
    support::ExpectError("a broken event");
    // Added before the board opens, because the hook copies the managers when the level collects
    // them.
    doubles.managers.push_back(std::make_shared<Broken>());
    GoToBoard(Plain, ThreeRed);
    hand.Swipe({2, 1}, {2, 0});
    ASSERT_TRUE(WaitUntil([&] { return Game()->HasWon(); }));
    Controller().ForceWin();  // books nothing again
    // A video that was not watched to the end changes nothing: the window stays, and the offer
    // still stands at twice 30.
    outside->isWatched = false;
    ASSERT_TRUE(Tap("Go/Ad"));
    EXPECT_EQ(TextOf("Next/Text"), "Next");
    EXPECT_EQ(TextOf("Ad/Text"), "Claim 60");
    EXPECT_TRUE(IsShown("Badges/SuccessBadges"));
    EXPECT_FALSE(IsShown("Ranks/SuccessFriends")) << "the leaderboards are still locked";
    outside->isWatched = true;
    ASSERT_TRUE(Tap("Go/Ad"));
    EXPECT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }));
    // The win is heard once in spite of ForceWin, and the watched video submits the 30 that
    // doubling adds, not the full 60.
    EXPECT_EQ(contest->heard, "begin first park restore win +30 ");
}

TEST_F(HooksTest, AnErrandTakesTheButtonAndMayBeDeclined) {
    contest->hasErrand = true;
    AddButtons();
    // Far enough along the road for the leaderboards, so the friends' slot is filled here.
    PassLevelsBefore(25);
    for (const auto& [button, answer] : {std::pair("Go/Next", "sent "), {"Go/NoThanks", "kept "}}) {
        // The same contest serves both rounds, so its record has to start empty.
        contest->heard.clear();
        GoToBoard(Plain);
        Controller().ForceWin();
        Wait(3);
        EXPECT_EQ(TextOf("Next/Text"), "Send");
        EXPECT_TRUE(IsShown("Ranks/SuccessFriends"));
        ASSERT_TRUE(Tap(button) && WaitUntil([&] { return IsOnMap(); }));
        // The win was forced without a move, so "first" and "park" are missing and "debug" takes
        // their place.
        EXPECT_EQ(contest->heard, std::string("begin debug restore win ") + answer);
    }
}

TEST_F(HooksTest, ABannerLeadsAwayAndBackUnlessItBringsMoves) {
    ProvideOutside();
    int prize = 0;
    const auto messages = Service<MessageDispatcher>();
    // Captures nothing on purpose: a coroutine keeps its parameters, but captures would vanish
    // with the lambda object.
    static constexpr auto spin = [](base::Ref<MessageDispatcher> bus, int moves) -> base::Async<> {
        co_await base::Seconds(0.5);
        if (moves > 0) bus->TriggerEvent(MovesWonEvent{moves});
    };
    // The detour receives a function that starts the spin, so that the level can close its window
    // first and await the end.
    AddButtons([&](const auto& detour) { detour([&] { return spin(messages, prize); }); });
    SetCoins(0);
    GoToBoard(Plain, LastMove);
    MatchTheRedOnes();
    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_EQ(outside->heard, "out_of_moves store ");
    ASSERT_TRUE(Tap("Banner/OutOfMovesBanner"));
    // The window gives way to the detour and returns afterwards, because a prize of 0 sent no
    // moves.
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelOutOfMoves));
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelOutOfMoves); }, 3));
    prize = 3;
    ASSERT_TRUE(Tap("Banner/OutOfMovesBanner") && WaitUntil([&] { return IsOpen(); }, 3));
    // Gives the window time to come back, which it must not do now that 3 moves were won.
    Wait(1);
    EXPECT_EQ(Game()->RemainingMoves(), 3);
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelOutOfMoves));
    // Neither "restore" nor "lose" is heard: the level was rescued and not lost.
    EXPECT_EQ(contest->heard, "begin first park ");
}

TEST_F(HooksTest, TheStartWindowTakesPanelsAndAVideoLeadsIntoTheLevel) {
    ProvideOutside();
    AddButtons();
    Service<IModalsBuilder>()->Open<StartLevelController>([](auto& start) { start.SetupAsStartLevel("level2"); });
    ASSERT_TRUE(WaitUntil([&] { return IsShown("EventPanel/StartPanel"); }, 3));
    EXPECT_TRUE(IsShown("OtherRewards/StartRewards"));
    // An addition that fills the rewards slot replaces the window's own row of rewards.
    EXPECT_FALSE(IsShown("Content/Rewards"));
    ASSERT_TRUE(Tap("Content/Video") && WaitUntil([&] { return IsOpen(); }));
    // level_booster was refused as unavailable, so the video was played for the alternative
    // placement.
    EXPECT_EQ(outside->heard, "level_booster_alternative ");
}

TEST_F(HooksTest, ABoosterWithMovesLeadsThroughTheStore) {
    ProvideOutside();
    SetCoins(0);
    // The last value adds 5 moves to the booster. It shows up in the window as +5 and in the name
    // of the purchase step.
    const auto offer = OfferBooster(LevelHand::Services(), {"shovel", Stage::Good, "level_hud", 5});
    ASSERT_TRUE(Tap("Content/Buy"));
    EXPECT_EQ(TextOf("Moves/Count"), "+5");
    EXPECT_EQ(outside->heard, "level_hud shovel_with_plus5_moves store ");
    // A visit to the store does not settle the offer: its caller still waits for an answer.
    EXPECT_FALSE(offer.IsDone());
}

TEST_F(HooksTest, WithEndlessLivesLeavingStillAsks) {
    Play("give life_inf=30");
    ASSERT_TRUE(Service<ILivesManager>()->IsInfiniteLivesActive());
    GoToBoard(Plain);
    // One move is made, so that leaving has something to ask about. Endless lives change what the
    // window shows, not whether it opens.
    MatchTheRedOnes();
    ASSERT_TRUE(Tap("Bottom/Menu") && Tap("Content/Leave"));
    Wait(0.6);
    EXPECT_TRUE(IsShown("Whole/Endless"));
    ASSERT_TRUE(Tap("Content/Quit") && WaitUntil([&] { return IsOnMap(); }));
    // Quitting a level already begun takes no heart while lives are endless.
    EXPECT_EQ(Lives(), 5);
    EXPECT_EQ(Service<PlayerProfileLocal>()->GetLastLevelPlayedData().Location, Road()->Uid());
}

}  // namespace
}  // namespace Zelk
