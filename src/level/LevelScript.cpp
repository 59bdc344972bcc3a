#include "base/Random.h"
#include "core/device/Unasked.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"
#include "level/LevelController.h"
#include "level/LevelHand.h"
#include "level/debug/LevelCheats.h"
#include "level/debug/LevelControllerDebugMenu.h"
#include "player/IPlayerManager.h"
#include "player/Journey.h"
#include "player/Location.h"
#include "ui/screens/ScreensManager.h"

// Steps for "mossgate --do": "level 7" passes all levels before the seventh and starts it ("level 7:2" at its second
// stage), "play 5" makes five good moves, "waste 5" poor ones; after "seed 3" it is the same each time. "moves 2"
// leaves so many, "done" reaches all goals, "give shovel=-3, life=-5" changes what the player has; "board" waits until
// the board takes a move. After "level" nobody tells a story, and "board", "play" and "waste" skip one that is told.
// "cheats" opens the level's debug menu, "holdcell 3,4" keeps a finger on that cell.
namespace Zelk {

namespace {

GameController& Game() {
    if (auto* game = LevelHand::Game()) return *game;
    throw base::BadData("no level is played");
}

void PassLevelsBefore(IContext& context, int nextLevel) {
    LevelCheats::PassLevels(*context.Resolve<IPlayerManager>()->CurrentLocation(), nextLevel - 1);
}
JOURNEY(0, PassLevelsBefore);

void GoToLevel(const std::string& name) {
    IContext& context = LevelHand::Services();
    const auto location = context.Resolve<IPlayerManager>()->CurrentLocation();
    const LevelCheats::Target level = LevelCheats::FindLevel(context, *location, name);
    LevelCheats::PassLevels(*location, level.position);
    context.Resolve<Unasked>()->stories = false;
    LevelCheats::StartLevel(context, level);
}

// The board of a level that is being left would still take a move.
bool TakesMoves() {
    const auto* screens = engine::Scene::Current().FindComponent<ScreensManager>();
    const bool isLeaving = screens && screens->IsTransitionInProgress();
    return !isLeaving && LevelHand::Game() && !Game().IsInputLocked();
}

void WaitForBoard(engine::App& app) {
    for (int frames = 60 * 60; !TakesMoves(); frames--) {
        if (frames == 0) throw base::BadData("no board takes a move");
        LevelHand::SkipDialog();
        app.Step(1 / 60.0);
    }
}

void ToggleDebugMenu() {
    auto* level = dynamic_cast<LevelController*>(LevelHand::Services().Resolve<IScreensManager>()->ShownController());
    if (!level) throw base::BadData("no level is played");
    LevelControllerDebugMenu::Toggle(*level);
}

void HoldCell(engine::App& app, const std::string& cell) {
    int x = 0, y = 0;
    if (std::sscanf(cell.c_str(), "%d,%d", &x, &y) != 2) throw base::BadData("a cell is written as 3,4");
    const engine::Vec2 place = Game().GetComponent<GridController>()->ToWorldPosition({float(x), float(y)});
    engine::Touches::Press(0, place);
    for (int frames = 70; frames > 0; frames--) app.Step(1 / 60.0);
    engine::Touches::Release(0, place);
}

void Give(const std::string& things) {
    const auto amounts = RewardsUtility::RewardStringToDict(things);
    if (!amounts) throw base::BadData("these are no things to give");
    LevelCheats::Give(LevelHand::Services(), *amounts);
}

void PlayMoves(engine::App& app, const std::string& count, LevelHand::Aim aim) {
    LevelHand hand([&app] { app.Step(1 / 60.0); });
    for (int left = std::atoi(count.c_str()); left > 0 && hand.Move(aim); left--) {
    }
}

const bool steps = [] {
    using engine::PlayScript;
    PlayScript::Add("seed", [](auto&, auto& seed) { base::Random::Shared() = base::Random(std::atoi(seed.c_str())); });
    PlayScript::Add("level", [](auto&, auto& name) { GoToLevel(name); });
    PlayScript::Add("board", [](auto& app, auto&) { WaitForBoard(app); });
    PlayScript::Add("cheats", [](auto&, auto&) { ToggleDebugMenu(); });
    PlayScript::Add("holdcell", [](auto& app, auto& cell) { HoldCell(app, cell); });
    PlayScript::Add("give", [](auto&, auto& things) { Give(things); });
    PlayScript::Add("moves", [](auto&, auto& count) { Game().DebugSetMovesLeft(std::atoi(count.c_str())); });
    PlayScript::Add("done", [](auto&, auto&) { Game().DebugCompleteGoals(); });
    PlayScript::Add("play", [](auto& app, auto& count) { PlayMoves(app, count, LevelHand::Aim::Win); });
    PlayScript::Add("waste", [](auto& app, auto& count) { PlayMoves(app, count, LevelHand::Aim::Waste); });
    return true;
}();

}  // namespace

}  // namespace Zelk
