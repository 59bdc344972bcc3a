#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "hud/dialogs/LevelNarrativeController.h"
#include "hud/flow/FlowController.h"
#include "hud/popups/AutoPopupManager.h"
#include "meta/episodes/HomeFixture.h"
#include "tutorial/TutorialPlaybackController.h"

namespace Zelk {

// Somebody who has never played such a game. He does what the tutorial points at; where it is silent he taps the green
// button, and builds when he has a star. Only the levels are won for him. With a number above 0 he is clumsy as well.
class JourneyTest : public HomeFixture, public testing::WithParamInterface<int> {
protected:
    int Won() {
        const auto states = Service<IPlayerManager>()->CurrentLocation()->GetLevelStates();
        return int(std::ranges::count_if(states, [](const auto& state) { return state->Stage > 0; }));
    }
    bool IsAsked() {
        auto* overlay = scene.FindComponent<TutorialOverlay>();
        return overlay && overlay->Asked();
    }
    bool IsFirstSceneBuilt() { return Service<IEpisodeTaskManager>()->IsSceneCompleted("airport"); }
    bool IsAtRest() { return Screens().GetCurrentController() && !Screens().IsTransitionInProgress(); }

    // In front of everything at its own middle, so that a finger would meet it.
    static bool IsInReach(const engine::Button& button) {
        std::vector<engine::Graphic*> hits;
        engine::Canvas::Hit(button.Owner().Rect()->WorldCentre().Xy(), hits);
        return !hits.empty() && hits[0]->Owner().IsInside(button.Owner());
    }
    engine::Button* Find(const std::function<bool(engine::Button&)>& test) {
        engine::Button* found = nullptr;
        scene.Visit([&](engine::SceneObject& object) {
            auto* button = object.IsActive() ? object.GetComponent<engine::Button>() : nullptr;
            if (button && button->Reacts() && test(*button) && IsInReach(*button)) found = button;
        });
        return found;
    }
    bool TapOn(engine::Button* button) {
        if (!button) return false;
        doing = button->Owner().Path();
        taps[doing]++;
        Touch(button->Owner().Rect()->WorldCentre().Xy());
        return true;
    }

    bool Build() {
        if (IsFirstSceneBuilt() || !IsOnMap() || !Home().Construction()) return false;
        if (Home().Construction()->IsOpen()) {
            if (!OffersTasks()) return false;
            doing = "building";
            TouchOn("BuildAll");
            Wait(2);
            if (IsOnMap() && OffersTasks()) Play("back");
            return true;
        }
        return Stars() > 0 && TapOn(Find([](auto& button) { return button.Name() == "Story"; }));
    }

    void Act() {
        Wait(0.7);
        if (!IsAtRest()) return;
        if (IsAsked()) {
            doing = "what it asks for";
            obeyed++;
            return Play("obey");
        }
        if (!Service<IModalsManager>()->IsShowingAModal(true) && Build()) return;
        const auto isNext = [this](engine::Button& button) {
            if (taps[button.Owner().Path()] > 2) return false;  // it has led nowhere
            const auto* image = button.GetComponent<engine::Image>();
            const bool isGreen = image && image->sprite && image->sprite.Name() == "button_green";
            return isGreen || button.Name() == "Play";  // that of a hard level is red
        };
        if (TapOn(Find(isNext))) return;
        if (Game() && IsOpen() && !Game()->GameEnded() && !Service<IModalsManager>()->IsShowingAModal()) {
            doing = "winning";
            return Play("done; play 1");
        }
        if (TapOn(Find([](auto& button) { return button.Name() == "Close"; }))) return;
        doing = "a tap in the middle";
        Touch(engine::Screen::Area().Centre());
    }

    // Touches anywhere, at any moment.
    void Fumble() {
        for (int touches = dice.Range(0, 4); touches > 0; touches--) {
            const engine::Vec2 screen = engine::Screen::Size();
            Touch(engine::Vec2{float(dice.Range(0, int(screen.x))), float(dice.Range(0, int(screen.y)))});
            Wait(0.1 * dice.Range(0, 10));
        }
        ASSERT_TRUE(Arrive());
    }

    base::Random dice{uint64_t(GetParam())};
    std::string doing;
    int obeyed = 0;
    std::map<std::string, int> taps;  // since the last success
};

TEST_P(JourneyTest, ANewPlayerGetsThroughFifteenLevelsAndTheFirstSceneByWhatTheScreenPointsAt) {
    LevelNarrativeController::IsMuted = false;
    AutoPopupManager::IsMuted = false;
    PlayerProfileLocal::IsTutorialOnByDefault = true;
    StartNew(GetParam() + 1);
    const char* disturbances[] = {"back", "pause; resume", "restart; wait 1", "offline; wait 1; online"};
    int asked = 0, idle = 0, progress = 0;
    while (Won() < 15 || !IsFirstSceneBuilt()) {
        if (IsAsked() && ++asked % 3 == 0) {
            Play(disturbances[asked / 3 % 4]);
            ASSERT_TRUE(Arrive());
        }
        if (GetParam() > 0) Fumble();
        idle % 10 == 9 ? Play("back") : Act();  // some windows want an answer that he does not have
        const int now = Won() + int(Built("airport").size());
        idle = std::exchange(progress, now) == now ? idle + 1 : 0;
        if (idle == 0) taps.clear();
        ASSERT_LT(idle, 100) << "stuck after level " << Won() << " at " << doing;
    }
    EXPECT_GT(obeyed, 15);
    EXPECT_GE(asked, 12) << "each disturbance has come";
    ASSERT_TRUE(WaitUntil([&] { return !scene.FindComponent<TutorialOverlay>(); }, 20));
    EXPECT_FALSE(Service<FlowController>()->IsBlockedByTutorial());
}

INSTANTIATE_TEST_SUITE_P(Players, JourneyTest, testing::Range(0, getenv("MOSSGATE_LONG") ? 6 : 1));

}  // namespace Zelk
