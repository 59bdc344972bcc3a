/*
 * Runs the whole game, from launch to its end, and looks at what is left on screen, in the wallet,
 * in the log and in the heap. The tests start it through Start() or StartFrom(), steer it with
 * scripts given to Play(), and reach its services through a component put into the running scene.
 * Restarts are asked of the game itself, followed by a step and by Arrive(), while resetting the
 * launcher ends the game altogether. Network flags are static and outlive a test, so whoever
 * changes them has to put them back.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "base/File.h"
#include "base/Frame.h"
#include "config/ConfigTable.h"
#include "config/IConfig.h"
#include "config/tables/System.h"
#include "engine/assets/LatePictures.h"
#include "engine/scene/Drawable.h"
#include "engine/ui/Image.h"
#include "player/Player.h"
#include "player/PlayerManager.h"
#include "player/database/DbManager.h"
#include "player/profile/CachedProfile.h"
#include "player/wallet/IWalletManager.h"
#include "server/Server.h"
#include "support/ExpectedErrors.h"
#include "support/HeapBytes.h"
#include "support/game/Playing.h"
#include "ui/audio/AudioProxy.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

namespace {

// Hands over the services of the player as any view gets them.
struct Asker : ContextedUiBehaviour {
    // Services() dereferences this as soon as AddComponent returns, so the component must have
    // been given its context by then.
    base::Ref<IContext> context;
    void InitWithContextInternal(IContext& given) override { context = &given; }
};

class GameTest : public Playing {
protected:
    // Puts another Asker into the scene at each call instead of keeping a context. A test that
    // restarts the game therefore asks the new game for its services, and must not hold on to
    // references from before.
    IContext& Services() { return *engine::SceneObject::Create("Asker").AddComponent<Asker>().context; }
    // An empty text means success. Tests compare it by ASSERT_EQ, so a failure prints the reason
    // and ends the test before it uses services that may not be there.
    std::string Start() {
        Launch();
        return Arrive() ? "" : "it does not arrive";
    }
    int64_t Coins() { return Services().Resolve<IWalletManager>()->Balance().GetCurrencyDelta("regular"); }
};

TEST_F(GameTest, ArrivesAtTheFirstScreen) {
    ASSERT_EQ(Start(), "");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EpisodeScreen);
    EXPECT_EQ(AudioProxy::CurrentMusicId(), "Main");
    EXPECT_TRUE(Services().Resolve<IPlayerManager>()->Player());
    EXPECT_TRUE(Services().Resolve<BrainCloudManager>()->IsAuthenticated());
    EXPECT_TRUE(base::Clock::KnowsServerTime());
    EXPECT_TRUE(Services().Resolve<DbManager>()->LoadData<ProfileDataModel>());
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(GameTest, ArrivesWithoutAServer) {
    Network::IsOnline = false;
    std::string problem = Start();
    // Comes before the assertion, because a failed ASSERT_EQ leaves the test at once and the next
    // one would start offline.
    Network::IsOnline = true;
    ASSERT_EQ(problem, "");
    EXPECT_TRUE(Services().Resolve<IPlayerManager>()->Player());
    EXPECT_FALSE(Services().Resolve<BrainCloudManager>()->IsAuthenticated());
    EXPECT_EQ(Services().Resolve<Preferences>()->GetInt("WaitForRPCCallFlag"), 0);
}

// As players see it: a picture that nobody has loaded ahead comes a few frames late, but it comes.
TEST_F(GameTest, NoPictureStaysAwayWhereverThePlayerGoes) {
    // Draws the game while the test plays it. It is made before StartFrom, so drawing covers the
    // start too, and its destructor takes back the static permission for late pictures even if the
    // test fails.
    struct Played : base::Object {
        engine::Renderer renderer;
        Played() {
            engine::LatePictures::AreAllowed = true;
            base::Frame::Draw.Add(this, [this] {
                // Drawing each tenth frame is enough to have pictures asked for, and costs far
                // less than drawing them all.
                if (base::Clock::Frame() % 10 != 0) return;
                engine::Drawing::Draw(renderer);
                renderer.Render({27, 48});
            });
        }
        ~Played() override { engine::LatePictures::AreAllowed = false; }
    } played;
    StartFrom(60);
    // Each script goes on from where the last one ended, which is why the later ones begin with
    // back.
    for (const char* place : {"wait 1", "push Coins/Body; wait 8", "back; wait 2; push Bar/Cards; wait 2",
                              "back; wait 2; push Bar/Journal; push Ways/Sights; wait 6"}) {
        Play(place);
        int pictures = 0;
        scene.Visit([&](engine::SceneObject& object) {
            const auto* image = object.IsActive() ? object.GetComponent<engine::Image>() : nullptr;
            if (!image || !image->Enabled() || !image->sprite) return;
            pictures++;
            EXPECT_TRUE(image->sprite->texture) << place << ": " << image->sprite.Name() << " at " << object.Path();
        });
        // Without this, a scene with hardly any images would pass, as the check above would have
        // nothing to look at.
        EXPECT_GT(pictures, 10) << place;
    }
}

// Whatever was opened, tapped while it moved, and closed: what stays at home keeps its size and its place.
TEST_F(GameTest, HomeLooksTheSameAfterALongSitting) {
    StartFrom(12);
    const auto look = [this] {
        // Much of it swings or pulses, so each is seen from its smallest to its largest.
        std::map<std::string, std::pair<float, float>> widths;
        for (int frame = 0; frame < 300; frame++) {
            Step();
            scene.Visit([&](engine::SceneObject& object) {
                if (!object.IsActive() || !object.Rect()) return;
                const float width = object.WorldScale().x;
                // The first sight of a path sets both ends to the current width. Later try_emplace
                // leaves the entry alone and returns it, so widths of 1.0, 0.9 and 1.1 end as 0.9
                // and 1.1.
                auto& [least, most] = widths.try_emplace(object.Path(), width, width).first->second;
                least = std::min(least, width);
                most = std::max(most, width);
            });
        }
        return widths;
    };
    Play("wait 3");
    const auto before = look();
    for (int i = 0; i < 12; i++) {
        Play("push Level/Play; wait 0.8; push Panel/Close; wait 0.3");
        Play("push Bar/Journal; wait 0.5; back; wait 0.4; push Coins/Body; wait 1; back; wait 0.4");
    }
    Play("wait 3");
    const auto after = look();
    int known = 0;
    for (const auto& [path, widths] : after) {
        const auto old = before.find(path);
        // Objects that came or went in between have nothing to be compared with. The count of
        // known paths at the end keeps the test from passing because nearly all were skipped.
        if (old == before.end()) continue;
        known++;
        EXPECT_NEAR(widths.first, old->second.first, 0.05f) << path;
        EXPECT_NEAR(widths.second, old->second.second, 0.05f) << path;
    }
    EXPECT_GT(known, 100);
}

// The table was published while the game was not running; what the server last sent also serves offline.
TEST_F(GameTest, TakesNewTablesFromTheServer) {
    // Writes into the server's database in the test's own folder before the game is launched, so
    // the first start already finds the new table.
    server::Server({folder / "server/Prod.db", engine::Folders::Data()})
        .Operate({"publish", "SystemConfig", R"({"default": {"MaxProgressionLevel": 77}})"}, base::Clock::Now());
    ASSERT_EQ(Start(), "");
    EXPECT_EQ(Services().Resolve<IConfig>()->GetDefault<SystemConfig>()->MaxProgressionLevel, 77);
    Network::IsOnline = false;
    launcher->Game().Restart();
    Step();
    // Expected rather than asserted, so that a failure still reaches the next line and the network
    // comes back.
    EXPECT_TRUE(Arrive());
    Network::IsOnline = true;
    EXPECT_EQ(Services().Resolve<IConfig>()->GetDefault<SystemConfig>()->MaxProgressionLevel, 77);
}

// Earns 5 coins before a restart and 5 more before the launcher is destroyed. The balance must be
// 5 and then 10 above the first, so neither way of ending may drop or repeat a transaction.
TEST_F(GameTest, NothingIsLostByARestartOrTheEnd) {
    support::ExpectError("Transaction tag is empty");
    ASSERT_EQ(Start(), "");
    const int64_t before = Coins();
    Services().Resolve<IWalletManager>()->MakeTransaction(Transaction().Earn("regular", 5));
    launcher->Game().Restart();
    Step();
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Coins(), before + 5);
    Services().Resolve<IWalletManager>()->MakeTransaction(Transaction().Earn("regular", 5));
    launcher.reset();
    ASSERT_EQ(Start(), "");
    EXPECT_EQ(Coins(), before + 10);
}

TEST_F(GameTest, EndsWhileTheRowsOfAListChangePlaces) {
    Play("date 2026-05-04T20:00");
    StartFrom(40);
    Play("team join Mossy Boots; wait 3; teamevent roadtrip 400; wait 1; push roadtrip_hud/Body; wait 2");
    // Ends the game in the middle of the list's movement. The errors are looked at afterwards, so
    // that what is logged while everything is torn down counts as well.
    launcher.reset();
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(GameTest, WhoeverWaitsForAWindowEndsWithTheGame) {
    StartFrom(22);
    Play("push Bar/Cards; push collection_set_1; until CollectionContentModal; wait 1; restart; wait 3");
    EXPECT_THAT(errors, testing::IsEmpty());
}

// At all moments of the start and after it. Whatever stayed behind each time would show in the heap.
TEST_F(GameTest, RestartsFiftyTimesWithoutATrace) {
    int starts = 0;
    // The listener holds a reference to the local counter, so it has to be removed before the test
    // returns.
    int listener =
        base::ListenToLog([&](const base::LogLine& line) { starts += line.text.starts_with("First picture"); });
    ASSERT_EQ(Start(), "");
    size_t warm = 0;
    // Counts the starts that were waited for: the first one and each fifth restart, 11 in the end.
    int whole = 1;
    for (int i = 0; i < 50; i++) {
        launcher->Game().Restart();
        Step();
        if (i % 5 == 4) {
            ASSERT_TRUE(Arrive()) << i;
            Step(30);
            whole++;
            // Measured after the tenth restart, when what is loaded once and kept has had time to
            // settle. The 40 restarts that follow may add 200,000 bytes together, about 5,000
            // each.
            if (i == 9) warm = support::HeapBytes();
        } else {
            // Lets the next restart fall into a different moment of the start: 0 frames for i = 0,
            // 7 for i = 1, and 42 % 40 = 2 for i = 6.
            Step(i * 7 % 40);
        }
    }
    base::StopListening(listener);
    EXPECT_LT(double(support::HeapBytes()), double(warm) + 200'000);
    // One launch and 50 restarts. Those that were cut short count as sessions too.
    EXPECT_EQ(Services().Resolve<Preferences>()->GetInt("user/sessionCount"), 51);
    // A start that is cut short may or may not get as far as its first picture, so the number has
    // a lower bound and no exact value.
    EXPECT_GE(starts, whole);
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace

}  // namespace Zelk
