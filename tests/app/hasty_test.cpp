// Somebody who taps or swipes on until the next thing comes gets on, and buys nothing.
#include "engine/app/Application.h"
#include "engine/ui/Button.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/game/Playing.h"
#include "ui/audio/UserSettings.h"
#include "ui/modals/IModalsManager.h"

#include <fmt/format.h>

namespace Zelk {

namespace {

// How long a finger stays down before it moves. It is also part of the time that one tap takes
// when taps are counted out below.
constexpr double secondsOfFinger = 0.05;

// A way of touching, where way leads from the press to the release. The same place is thus tried
// with a still finger, one that slips by 20 and one that swipes by 130.
struct Finger {
    const char* what;
    engine::Vec2 way;
} constexpr fingers[] = {{"still", {}}, {"slips", {20, 0}}, {"swipes", {130, 0}}};

class Hasty : public Playing {
protected:
    void Begin(int level, const std::string& steps = "") {
        StartFrom(level);
        Play("seed 3; " + steps);
    }
    // Without looking first.
    void TouchAtOnce(engine::Vec2 place, const Finger& finger = fingers[0]) {
        // Goes half of the way, lets a frame pass and lifts the finger at the end, so the game
        // sees a movement and not a jump. A swipe from x = 470 is seen at 535 and let go at 600.
        // Nothing checks whether a button is there or reacts, unlike a script's push, which names
        // its button.
        engine::Touches::Press(0, place);
        Wait(secondsOfFinger);
        engine::Touches::Move(0, place + finger.way / 2);
        Step();
        engine::Touches::Release(0, place + finger.way);
        Step();
    }
    // From the upper left, as scripts count.
    static engine::Vec2 At(float x, float y) { return {x, engine::Screen::Size().y - y}; }

    // The middles of all buttons on display that decide something.
    std::vector<engine::Vec2> Decisions() {
        std::vector<engine::Vec2> places;
        scene.Visit([&](engine::SceneObject& object) {
            const auto* button = object.IsActive() ? object.GetComponent<engine::Button>() : nullptr;
            // Buttons that do not react at this moment are left out, so this has to be asked when
            // the window has come to rest.
            if (button && button->decides && button->Reacts()) places.push_back(object.Rect()->WorldCentre().Xy());
        });
        return places;
    }
    // All that he could lose.
    std::string Belongings() {
        // Put into one text, so that a single comparison covers coins, lives and items, and a
        // failure shows which of them changed.
        const PBGame::PBPlayer& player = Service<IPlayerManager>()->Player()->PlayerDO();
        std::string things = fmt::format("{} coins, {} lives", Coins(), Lives());
        for (const auto& [uid, count] : player.Inventory->PlayerItems) things += fmt::format(", {} {}", count, uid);
        return things;
    }
};

TEST_F(Hasty, NobodyBuysByPlayingOnOnTheBoard) {
    for (const auto& [finger, pause] : {std::pair(fingers[0], 0.2),
                                        {fingers[0], 0.45},
                                        {fingers[1], 0.33},
                                        {fingers[2], 0.33},
                                        {fingers[2], 0.6}}) {  // one for each of his hearts
        SCOPED_TRACE(fmt::format("a finger that {}, each {} s", finger.what, pause));
        // Each kind of finger gets a game of its own, so that what one round did to the board
        // cannot help or hinder the next.
        launcher.reset();
        Begin(12, "push Level/Play; push Content/Play; board; moves 1; waste 1; wait 0.8");
        const std::string before = Belongings();
        for (int touches = 1; touches <= 10; touches++) {
            // Odd touches go to 1160 and even ones to 1316, counted from the top, so two places of
            // the window are tried in turn.
            TouchAtOnce(At(470, touches % 2 ? 1160 : 1316), finger);
            Wait(pause);
            EXPECT_EQ(Belongings(), before) << touches;
        }
        // Ten touches must not give the level up either: the offer has to be still open, with
        // nothing bought.
        EXPECT_TRUE(IsModalOpen(ModalsType::LevelOutOfMoves)) << "given up";
    }
}

TEST_F(Hasty, NoWindowSellsAnythingWhileItComes) {
    StartFrom(30);
    Play("wait 1; give shovel=-3");
    const auto goBack = [&] {
        while (Service<IModalsManager>()->IsShowingAModal(true)) Play("back; wait 1");
    };
    for (const char* opened : {"push Coins/Body", "push Lives/Body", "push Menu; push Links/Reset"}) {
        goBack();
        Play(std::string(opened) + "; wait 2");
        // The places are noted while the window is at rest. It is then closed and opened again for
        // each try, and the finger comes down where a deciding button is going to be, perhaps
        // before it has arrived.
        const auto places = Decisions();
        EXPECT_FALSE(places.empty()) << opened;
        for (const engine::Vec2 place : places) {
            for (const auto& [finger, pause] : {std::pair(fingers[0], 0.02),
                                                {fingers[0], 0.45},
                                                {fingers[1], 0.2},
                                                {fingers[2], 0.45},
                                                {fingers[2], 1.5}}) {
                goBack();
                // Read after going back and before opening, so the comparison covers the opening
                // as well as the touch.
                const std::string before = Belongings();
                Play(opened);
                Wait(pause);
                TouchAtOnce(place, finger);
                Wait(1);
                EXPECT_EQ(Belongings(), before) << opened << ", and " << pause << " s later a finger that "
                                                << finger.what << " at " << place.x << ", " << place.y;
            }
        }
    }
}

TEST_F(Hasty, WhoeverTapsOnAfterAWinGetsOn) {
    for (const auto& [finger, pause] :
         {std::pair(fingers[0], 0.2), {fingers[0], 0.33}, {fingers[0], 0.45}, {fingers[1], 0.33}}) {
        SCOPED_TRACE(fmt::format("a finger that {}, each {} s", finger.what, pause));
        launcher.reset();
        Begin(13, "push Level/Play; push Content/Play; board; done; play 1");
        bool isThere = false;
        // Gives him about 14 seconds, whatever his pace: a pause of 0.45 makes 14 / 0.5 = 28 taps,
        // and one of 0.33 makes 36.
        for (int taps = int(14 / (pause + secondsOfFinger)); taps > 0 && !isThere; taps--) {
            TouchAtOnce(At(540, 1500), finger);
            Wait(pause);
            // Ends the loop as soon as he is there, since a further tap could open something on
            // the map.
            isThere = Screens().ShownScreen() == ScreenType::EpisodeScreen;
        }
        EXPECT_TRUE(isThere);
    }
}

// What lies beneath a window is not seen before that has gone.
TEST_F(Hasty, WhoeverClosesAWindowTwiceOpensNothing) {
    StartFrom(30);
    for (const double pause : {0.1, 0.2, 0.28, 0.35}) {
        Play("push Level/Play; until StartLevelModal/Panel/Close; wait 1");
        for (int taps = 0; taps < 2; taps++) {
            // Both taps hit the place of the close button. The second may come while the window is
            // still leaving, and must not reach what lies beneath.
            TouchAtOnce(At(965, 325));
            Wait(pause);
        }
        Wait(1);
        EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true)) << pause;
    }
    // The same place once more, with no window above it. That something opens now proves that the
    // taps before could have opened it.
    Play("tap 965,325; wait 1");
    EXPECT_TRUE(Service<IModalsManager>()->IsShowingAModal(true)) << "now it is meant";
}

TEST_F(Hasty, TheBackKeyClosesOneWindowAfterTheOther) {
    StartFrom(30);
    Play("push Menu; push Me/Edit; until ChangeNameModal/Panel/Close; wait 1");
    // Four presses follow two pushes, a quarter of a second apart. The spare ones must not end the
    // game, which is checked below.
    Play("back; wait 0.25; back; wait 0.25; back; wait 0.25; back; wait 1");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    EXPECT_FALSE(engine::Application::IsQuitting());
}

TEST_F(Hasty, ASwitchTakesADoubleTapForOne) {
    StartFrom(30);
    Play("push Menu; until Switches/Music; wait 1");
    const auto music = [&] { return Service<UserSettings>()->MusicOn(); };
    const bool before = music();
    // Taps 0.15 s apart count as one, so the music changes once. Those 0.4 s apart in the next
    // script count as two and cancel each other, which leaves it as it was after this one.
    Play("tap Switches/Music; wait 0.15; tap Switches/Music; wait 1");
    EXPECT_NE(music(), before);
    Play("tap Switches/Music; wait 0.4; tap Switches/Music; wait 1");
    EXPECT_NE(music(), before) << "there and back";
}

}  // namespace

}  // namespace Zelk
