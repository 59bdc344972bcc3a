/*
 * Takes a new player from level 1 to New York in a single run of play, with restarts, a lost
 * connection and an emptied file on the way. Winning and building alternate: WinUpTo gathers
 * stars, BuildTheRestOfTheScene spends them, and ComesTo waits for the scene that follows. The
 * level counter belongs to the fixture and not to the game, so it carries on over each restart.
 */
#include "base/File.h"
#include "engine/assets/Bundles.h"
#include "meta/episodes/HomeFixture.h"
#include "support/ExpectedErrors.h"

namespace Zelk {

// A new player on a new device, who wins his stars and builds by taps. The long run plays every level.
class PlayingOn : public HomeFixture {
protected:
    using Bundles = engine::Bundles;
    PlayingOn() { engine::Assets::Open(engine::Folders::Data()); }

    // Only the last level is played, while each one before it just adds a star, unless
    // MOSSGATE_LONG is set. WinUpTo(8) at the start thus adds seven stars and plays level 8. A
    // number below _next does nothing.
    void WinUpTo(int last) {
        for (; _next <= last; _next++) {
            if (_next < last && !std::getenv("MOSSGATE_LONG")) {
                SetStars(Stars() + 1);
                continue;
            }
            Play("level " + std::to_string(_next) + "; board; moves 2; done; play 1");
            // Some levels end with the sight that they have uncovered.
            const std::string won = "Go/Next", uncovered = "Buttons/Next";
            ASSERT_TRUE(WaitUntil([&] { return IsShown(won) || IsShown(uncovered); })) << "level " << _next;
            ASSERT_TRUE(Tap(IsShown(won) ? won : uncovered));
            ASSERT_TRUE(WaitUntil([&] { return IsOnMap(); }));
        }
    }
    void BuildTheRestOfTheScene() {
        Wait(4);
        // Events may have prizes to give first, and these take the tap.
        for (int tries = 0; tries < 10 && !Home().Construction()->IsOpen(); tries++) {
            // Clears away whatever would take the tap on the story button, then tries again, up to
            // ten times.
            Service<IModalsManager>()->HideAllModals();
            Tap("Story");
            WaitUntil([&] { return Home().Construction()->IsOpen(); }, 3);
        }
        ASSERT_TRUE(OffersTasks());
        TouchOn("BuildAll");
        ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::SnapshotTaskModal); }));
        ASSERT_TRUE(WaitUntil([&] { return !IsModalOpen(ModalsType::SnapshotTaskModal); }));
        ASSERT_TRUE(Tap("Foot/Next"));
    }
    bool ComesTo(const std::string& sceneUid) {
        return WaitUntil([&] { return IsShown("Scene/" + sceneUid + "_scene") && IsOnMap(); }, 20);
    }
    // Destroys the running game and steps one frame before the assets are opened anew and the next
    // game starts.
    void QuitAndStart() {
        launcher.reset();
        Step();
        engine::Assets::Open(engine::Folders::Data());
        Start();
    }

    const std::string mountains = "downloadable/mountains/scene", newyork = "downloadable/newyork/scene";

private:
    int _next = 1;
};

TEST_F(PlayingOn, ReachesTheMountainsAndNewYorkThroughAKillAnOfflineSpellAndADamagedFile) {
    Start();
    WinUpTo(8);
    BuildTheRestOfTheScene();
    ASSERT_TRUE(ComesTo("coast"));

    WinUpTo(14);
    Network::Faulty.dropsReply = 1;  // the download that the next win begins is still under way at the kill
    support::AllowError("the server has not answered in time");
    WinUpTo(15);
    // Proves that the kill comes before the mountains have been downloaded.
    ASSERT_FALSE(Bundles::IsPresent(mountains));
    // Replies must get through again before the restart, so that the download can succeed.
    Network::Faulty.dropsReply = 0;
    QuitAndStart();
    WinUpTo(22);
    BuildTheRestOfTheScene();
    ASSERT_TRUE(ComesTo("mountains"));

    // Empties one view of a scene that is already downloaded. The next start has to reach the
    // mountains all the same.
    base::WriteFile(Bundles::FolderOf(mountains) / "views/places/mountains_scene.json", "");
    QuitAndStart();
    ASSERT_TRUE(ComesTo("mountains"));
    WinUpTo(39);
    BuildTheRestOfTheScene();
    ASSERT_TRUE(ComesTo("paris"));

    Play("offline");
    WinUpTo(58);
    BuildTheRestOfTheScene();
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }, 10));
    ASSERT_TRUE(Tap("NoConnectionModal/Panel/Close"));
    Wait(1);
    WinUpTo(59);
    // Without New York's files the player stays in paris, though its tasks are done, and can still
    // play levels.
    ASSERT_TRUE(ComesTo("paris"));
    Play("online");
    // The download resumes once the network is back, with no tap to ask for it. The next win then
    // leads on.
    ASSERT_TRUE(WaitUntil([&] { return Bundles::IsPresent(newyork); }, 20));
    WinUpTo(60);
    EXPECT_TRUE(ComesTo("newyork"));
}

}  // namespace Zelk
