// Somebody who taps on one spot until the next thing comes gets on, and buys nothing.
#include "engine/ui/Button.h"
#include "player/IPlayerManager.h"
#include "support/game/Playing.h"
#include "ui/audio/UserSettings.h"
#include "ui/modals/IModalsManager.h"

#include <fmt/format.h>

namespace Zelk {

namespace {

constexpr double secondsOfFinger = 0.05;

class Hasty : public Playing {
protected:
    void Begin(int level, const std::string& steps = "") {
        StartFrom(level);
        Play("seed 3; " + steps);
    }
    // Without looking first.
    void TapAtOnce(engine::Vec2 place) {
        engine::Touches::Press(0, place);
        Wait(secondsOfFinger);
        engine::Touches::Release(0, place);
        Step();
    }
    void TapOn(engine::Vec2 place, double pause, int taps) {
        for (; taps > 0; taps--) {
            TapAtOnce(place);
            Wait(pause);
        }
    }
    // From the upper left, as scripts count.
    static engine::Vec2 At(float x, float y) { return {x, engine::Screen::Size().y - y}; }

    // The middles of all buttons on display that decide something.
    std::vector<engine::Vec2> Decisions() {
        std::vector<engine::Vec2> places;
        scene.Visit([&](engine::SceneObject& object) {
            const auto* button = object.IsActive() ? object.GetComponent<engine::Button>() : nullptr;
            if (button && button->decides && button->Reacts()) places.push_back(object.Rect()->WorldCentre().Xy());
        });
        return places;
    }
    // All that he could lose.
    std::string Belongings() {
        const PBGame::PBPlayer& player = Service<IPlayerManager>()->Player()->PlayerDO();
        std::string things = fmt::format("{} coins, {} lives", Coins(), Lives());
        for (const auto& [uid, count] : player.Inventory->PlayerItems) things += fmt::format(", {} {}", count, uid);
        return things;
    }
};

TEST_F(Hasty, NobodyBuysByTappingOnTheBoard) {
    for (const double pause : {0.2, 0.33, 0.45}) {
        launcher.reset();
        Begin(12, "push Level/Play; push Content/Play; board; moves 1; waste 1; wait 0.8");
        const std::string before = Belongings();
        for (int taps = 1; taps <= 10; taps++) {
            TapOn(At(540, taps % 2 ? 1160 : 1316), pause, 1);
            EXPECT_EQ(Belongings(), before) << taps << " taps, each after " << pause;
        }
        EXPECT_TRUE(IsModalOpen(ModalsType::LevelOutOfMoves)) << "given up after taps each " << pause;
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
        const auto places = Decisions();
        EXPECT_FALSE(places.empty()) << opened;
        for (const engine::Vec2 place : places) {
            for (const double pause : {0.02, 0.2, 0.45}) {
                goBack();
                const std::string before = Belongings();
                Play(opened);
                Wait(pause);
                TapAtOnce(place);
                Wait(1);
                EXPECT_EQ(Belongings(), before)
                    << opened << ", and " << pause << " s later at " << place.x << ", " << place.y;
            }
        }
    }
}

TEST_F(Hasty, WhoeverTapsOnGetsOn) {
    struct Way {
        const char *steps, *until;
        engine::Vec2 place;
        int taps;
    };
    for (const double pause : {0.2, 0.33, 0.45}) {
        for (const Way& way : {
                 Way{"push Level/Play; push Content/Play; board; done; play 1", "Level/Play", At(540, 1500),
                     int(14 / (pause + 0.05))},
             }) {
            launcher.reset();
            Begin(13, way.steps);
            bool isThere = false;
            for (int taps = 0; taps < way.taps && !isThere; taps++) {
                TapOn(way.place, pause, 1);
                isThere = Screens().ShownScreen() == ScreenType::EpisodeScreen;
            }
            EXPECT_TRUE(isThere) << way.steps << ", each " << pause;
        }
    }
}

TEST_F(Hasty, TheBackKeyClosesOneWindowAfterTheOther) {
    StartFrom(30);
    Play("push Menu; push Me/Edit; until ChangeNameModal/Panel/Close; wait 1");
    Play("back; wait 0.25; back; wait 0.25; back; wait 0.25; back; wait 1");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    EXPECT_FALSE(engine::Application::IsQuitting());
}

TEST_F(Hasty, ASwitchTakesADoubleTapForOne) {
    StartFrom(30);
    Play("push Menu; until Switches/Music; wait 1");
    const auto music = [&] { return Service<UserSettings>()->MusicOn(); };
    const bool before = music();
    Play("tap Switches/Music; wait 0.15; tap Switches/Music; wait 1");
    EXPECT_NE(music(), before);
    Play("tap Switches/Music; wait 0.4; tap Switches/Music; wait 1");
    EXPECT_NE(music(), before) << "there and back";
}

}  // namespace

}  // namespace Zelk
