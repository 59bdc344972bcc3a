/*
 * Plays the game as a player would, by looking at the scene and tapping what can be reached. GoOn
 * is one step: it waits a little, sees what is shown and does the first thing that fits, be it a
 * demand of the tutorial, a window, a level or a construction. GoHome repeats such steps until the
 * home screen stays quiet. The counters of what is still to be won, lost or bought steer the
 * choice, and _taps, the count of attempts since the last progress, keeps the hand from trying the
 * same thing for ever.
 */
#include "support/game/PlayerHand.h"

#include "engine/app/App.h"
#include "engine/app/Application.h"
#include "engine/app/PlayScript.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touches.h"
#include "level/LevelHand.h"
#include "meta/episodes/screen/EpisodeScreenController.h"
#include "player/IPlayerManager.h"
#include "social/teams/window/TeamList.h"
#include "store/widgets/IapPriceButton.h"
#include "support/CalmFinger.h"
#include "tutorial/TutorialOverlay.h"
#include "ui/modals/ModalsController.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

namespace Zelk {

using engine::Button, engine::Scene, engine::SceneObject;

namespace {

constexpr int patience = 3;  // what has led nowhere so often is left alone

bool IsFinger(const SceneObject& object) { return object.IsActive() && object.Rect(); }

bool HasPrice(Button& button) {
    const auto* price = button.Owner().GetComponentInChildren<UIPriceComponent>();
    return (price && price->IsActive()) || button.GetComponent<IapPriceButton>();
}

}  // namespace

// A button may react and still lie under something else. The topmost graphic at its centre must
// belong to the button or to one of its children, or a tap there would go elsewhere.
bool PlayerHand::IsInReach(const Button& button) {
    if (!button.Reacts()) return false;
    std::vector<engine::Graphic*> hits;
    engine::Canvas::Hit(button.Owner().Rect()->WorldCentre().Xy(), hits);
    return !hits.empty() && hits[0]->Owner().IsInside(button.Owner());
}

// The walk does not stop at the first match: of several, the one visited last is taken.
Button* PlayerHand::Find(const std::function<bool(Button&)>& test) const {
    Button* found = nullptr;
    Scene::Current().Visit([&](SceneObject& object) {
        auto* button = IsFinger(object) ? object.GetComponent<Button>() : nullptr;
        if (button && button->Reacts() && test(*button) && IsInReach(*button)) found = button;
    });
    return found;
}

Button* PlayerHand::Find(std::string_view endOfPath) const {
    // The slashes make whole names match: "Level/Play" finds "Home/Level/Play" but not
    // "NewLevel/Play", and a full path finds itself.
    return Find([&](Button& button) { return ("/" + button.Owner().Path()).ends_with("/" + std::string(endOfPath)); });
}

// Takes null, so that the result of Find can be passed on unchecked. All that is noted about the
// button comes before TapAt, which runs frames in which the button may go away.
bool PlayerHand::Tap(Button* button) {
    if (!button) return false;
    const std::string path = button->Owner().Path();
    _taps[path]++;
    if (HasPrice(*button)) thingsToBuy--;
    Did(path);
    TapAt(button->Owner().Rect()->WorldCentre().Xy());
    return true;
}

void PlayerHand::TapAt(engine::Vec2 place) {
    support::LookFirst(place, [this] { Wait(0.05); });
    engine::Touches::Press(0, place);
    // One frame at 20 a second, so that press and release do not fall into the same frame.
    Wait(0.05);
    engine::Touches::Release(0, place);
    Wait(0.05);
}

// On a slow phone: with long frames a day passes in a third of the time.
void PlayerHand::Wait(double seconds) {
    constexpr int framesPerSecond = 20;
    // Rounds to whole frames, but runs at least one: 0.7 seconds are 14 frames, and 0 seconds
    // still 1.
    for (int frames = std::max(1, int(seconds * framesPerSecond + 0.5)); frames > 0; frames--) {
        _app.Step(1.0 / framesPerSecond);
    }
}

void PlayerHand::Did(std::string what) {
    constexpr size_t remembered = 25;
    if (getenv("MOSSGATE_STORY")) fmt::print(stderr, "  {}\n", what);
    _story.push_back(std::move(what));
    if (_story.size() > remembered) _story.pop_front();
}

std::string PlayerHand::Story() const {
    std::string story;
    for (const std::string& deed : _story) story += "\n  " + deed;
    return story;
}

// False: that was not to be done just then.
bool PlayerHand::Play(const std::string& steps) {
    Did(steps);
    try {
        engine::PlayScript::Run(_app, steps);
    } catch (const base::BadData& error) {
        Did(error.what());
        return false;
    }
    return true;
}

// --- What he sees ---

bool PlayerHand::IsAtRest() const {
    const AppController& game = _launcher->Game();
    // Asked before the screens are resolved, as the services are not to be used during a start or
    // restart.
    if (!game.HasStarted() || game.IsRestarting()) return false;
    const auto screens = Services().Resolve<IScreensManager>();
    return screens->ShownController() && !screens->IsTransitionInProgress();
}

EpisodeScreenController* PlayerHand::Home() const {
    return dynamic_cast<EpisodeScreenController*>(Services().Resolve<IScreensManager>()->ShownController());
}

bool PlayerHand::IsAtHome() const {
    return IsAtRest() && Home() && !Services().Resolve<IModalsManager>()->IsShowingAModal(true) &&
           (Find("Level/Play") || Find("Episode/Lounge"));
}

bool PlayerHand::IsAsked() const {
    const auto* overlay = Scene::Current().FindComponent<TutorialOverlay>();
    return overlay && overlay->Asked();
}

// There is one green button for what to do next; that of a hard level is red.
bool PlayerHand::IsNext(Button& button) {
    // A look-up of a path that was never tapped gives 0. Buttons with a price are left alone once
    // thingsToBuy is used up.
    if (_taps[button.Owner().Path()] >= patience || (HasPrice(button) && thingsToBuy <= 0)) return false;
    const bool startsLevel = button.Name() == "Play";
    if (startsLevel && Wanted() <= 0) return false;
    const auto* image = button.GetComponent<engine::Image>();
    return startsLevel || button.Name() == "Accept" ||  // on the sheet of the store
           (image && image->sprite && image->sprite.Name() == "button_green");
}

// One of several to pick from: an answer, a team.
bool PlayerHand::IsChoice(Button& button) {
    const SceneObject* list = button.Owner().Parent();
    const bool isAnswer = list && list->Name() == "Answers";
    return (isAnswer || button.GetComponent<TeamPublicInfoView>()) && _taps[button.Owner().Path()] < patience;
}

// Returns a reference, so that a win is taken off the same counter that allowed the start: levels
// on the episode and level screens, rounds on the others.
int& PlayerHand::Wanted() {
    const ScreenType screen = Services().Resolve<IScreensManager>()->ShownScreen();
    return screen == ScreenType::EpisodeScreen || screen == ScreenType::LevelScreen ? levelsToWin : roundsToWin;
}

// --- What he does ---

// Some things cost more than one star, so he comes back when he has more.
bool PlayerHand::Build() {
    EpisodeConstruction* construction = Home() ? Home()->Construction() : nullptr;
    if (!builds || !construction) return false;
    const auto players = Services().Resolve<IPlayerManager>();
    const int stars = players->StarCount();
    // If 2 stars were left and bought nothing, the construction is not opened again before there
    // are 3.
    if (!construction->IsOpen()) return stars > _starsThatBuyNothing && Tap("Story");
    // It cannot be hidden just now, so this step only waits.
    if (!construction->CanHideConstruction()) return true;
    Play("tap BuildAll; wait 2");
    Did(fmt::format("{} stars are left", players->StarCount()));
    // An unchanged count shows that nothing was affordable. Otherwise there was progress, and
    // buttons that had been given up get a new chance.
    if (players->StarCount() == stars) {
        _starsThatBuyNothing = stars;
    } else {
        _starsThatBuyNothing = 0;
        _taps.clear();
    }
    // Asked anew, since the steps above ran frames in which the screen or the construction may
    // have changed.
    if (Home() && Home()->Construction() && Home()->Construction()->IsOpen() &&
        Home()->Construction()->CanHideConstruction())
        Play("back");
    return true;
}

bool PlayerHand::GoOnInLevel() {
    const GameController* game = LevelHand::Game();
    if (!game) return false;
    // The level's own menu is open, or the picture of a sight.
    if (Tap(Find([this](Button& button) { return IsNext(button); }))) return true;
    if (game->GameEnded() || game->IsInputLocked()) return true;
    // Shares the map with the button paths, so that a win or a loss clears it as well. GoHome
    // gives up when it exceeds patience.
    _taps["a move"]++;
    const auto level = Services().Resolve<IPlayerManager>()->CurrentLevel();
    const bool isLost = levelsToLose > 0;
    Did((isLost ? "losing " : "winning ") + (level ? level->LevelUid() : "a level"));
    if (isLost) {
        levelsToLose--;
        _taps.clear();
        // The comma drops the result of Play: even a script that failed counts as a step taken.
        return Play("moves 1; waste 1"), true;
    }
    Play("done; play 1");
    // The level may be gone after the move, so the earlier pointer must not be used again.
    game = LevelHand::Game();
    if (game && game->HasWon()) {
        Wanted()--;
        levelsWon++;
        _taps.clear();
    }
    return true;
}

// True if something was done or is still moving, false if there is nothing left to do here or the
// last resort failed.
bool PlayerHand::GoOn() {
    // He said yes when he was asked whether to leave, and comes back.
    if (engine::Application::IsQuitting()) {
        engine::Application::Begin();
        return Play("restart; wait 1"), true;
    }
    Wait(0.7);
    if (!IsAtRest()) return true;
    if (IsAsked()) {
        obeyed++;
        return Play("obey"), true;
    }
    seen.emplace(base::ToText(Services().Resolve<IScreensManager>()->ShownScreen()));
    const auto modals = Services().Resolve<IModalsManager>();
    const ModalsController* modal = modals->CurrentActiveModal();
    if (modal) seen.emplace(base::ToText(modal->Type()));
    // Level and construction come first only when no window is open or on its way; the rest of the
    // method deals with windows.
    if (!modal && !modals->IsShowingAModal(true)) {
        if (GoOnInLevel() || Build()) return true;
        return Wanted() > 0 && Tap(Find([this](Button& button) { return IsNext(button); }));
    }
    // The order matters: going on is preferred to picking an answer, and closing comes last, so
    // that a window is not shut before its offer is taken.
    if (Tap(Find([this](Button& button) { return IsNext(button); }))) return true;
    if (Tap(Find([this](Button& button) { return IsChoice(button); }))) return true;
    const auto isWayOut = [this](Button& button) {
        return button.Name() == "Close" && _taps[button.Owner().Path()] < patience;
    };
    if (Tap(Find(isWayOut))) return true;
    // Looks 1 and 6 only wait, 2 to 4 tap the centre of the screen, 5 goes back, and so on in
    // rounds of five.
    const int looks = ++_taps["anywhere"];
    if (looks % 5 == 1) return true;          // it may still be coming in
    if (looks % 5 == 0) return Play("back");  // some windows want an answer that he does not have
    Did(modal ? fmt::format("a tap into the {}", base::ToText(modal->Type())) : "a tap while a window is coming");
    TapAt(engine::Screen::Area().Centre());
    return true;
}

// True once the home screen has been quiet for three looks in a row; false if the deeds run out or
// moves in a level lead neither to a win nor to a loss.
bool PlayerHand::GoHome() {
    constexpr int deeds = 120, looks = 3;
    _taps.clear();
    for (int left = deeds, quiet = 0, won = levelsWon; left > 0; left--) {
        // Each win gives the full number of deeds again, so that the limit is on steps without a
        // win and not on the length of the whole way.
        if (std::exchange(won, levelsWon) != levelsWon) left = deeds;
        if (_taps["a move"] > patience) return false;
        // Anything done or under way starts the count of quiet looks afresh, since a window may
        // still follow. Each look includes the 0.7 seconds that GoOn waits.
        if (GoOn()) {
            quiet = 0;
        } else if (!Home()) {
            quiet = 0;
            // Outside the home screen with nothing left to do, he leaves by a button if there is
            // one in reach, else by going back.
            if (!Tap("Home") && !Tap("Bar/Back")) Play("back");
        } else if (!IsAtHome()) {
            quiet = 0;
        } else if (++quiet == looks) {
            return true;
        }
    }
    return false;
}

}  // namespace Zelk
