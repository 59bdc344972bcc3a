/*
 * Puts a button on the level's screen that opens a panel of developer actions. Toggle finds or
 * makes the one menu under that screen, flips its panel and lets Init bind it to the level. Each
 * button made by AddButton then acts on the level that Init bound last.
 */
#include "level/debug/LevelControllerDebugMenu.h"

#include "core/device/GameFacts.h"
#include "level/LevelController.h"
#include "level/hooks/LevelAdditions.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

DESCRIBE(LevelControllerDebugMenu, BASE(engine::Component), FIELD(_panel), FIELD(_buttons), FIELD(_buttonTemplate),
         FIELD(_randomSeed), FIELD(_customMoves), FIELD(_assist));

// Players' builds have no way into the menu.
static bool AddDebugMenuButton(const LevelSlotVisit& visit) {
    if (!visit.services.Resolve<GameFacts>()->flags.ZelkDebug) return false;
    engine::SceneObject& button = engine::Asset<engine::Template>("level/DebugMenuButton")->Instantiate(&visit.holder);
    button.GetComponent<engine::Button>()->Clicked.Add([screens = visit.services.Resolve<IScreensManager>()] {
        // The shown controller is looked up at the click, and if it is no level the click does
        // nothing.
        if (auto* level = dynamic_cast<LevelController*>(screens->ShownController())) {
            LevelControllerDebugMenu::Toggle(*level);
        }
    });
    return true;
}
LEVEL_ADDITION(Hud, 1000, AddDebugMenuButton);

void LevelControllerDebugMenu::Toggle(LevelController& level) {
    // Init dereferences the context, so a level without one gets no menu.
    if (!level.LevelContext()) return;
    engine::SceneObject& screen = level.GetView()->Owner();
    auto* menu = screen.GetComponentInChildren<LevelControllerDebugMenu>();
    if (!menu) {
        menu = engine::Asset<engine::Template>("level/DebugMenu")
                   ->Instantiate(&screen)
                   .GetComponent<LevelControllerDebugMenu>();
    }
    menu->_panel->SetActive(!menu->_panel->Active());
    // The menu is kept between openings, so the level, the seed and the buttons are read anew.
    menu->Init(level);
}

void LevelControllerDebugMenu::Init(LevelController& level) {
    _levelController = &level;
    _assist->InitializeByContext(*level.LevelContext());
    _randomSeed->text =
        fmt::format("Seed {}", level.LevelContext()->Resolve<GameController>()->Player().Level().random.Seed());
    // Text that does not begin with a number arrives as 0, since atoi reports no error.
    _customMoves->Submitted.Add(
        this, [this](const std::string& moves) { _levelController->SetCustomMoves(std::atoi(moves.c_str())); });

    // Without this, each toggle would add a second set of buttons. The template has to lie outside
    // _buttons, or it would be destroyed here before AddButton can clone it.
    _buttons->DestroyChildren();
    AddButton("Win", &IForceWinLosable::ForceWin);
    AddButton("Lose", &IForceWinLosable::ForceLose);
    AddButton("Collect goals", &IForceWinLosable::CollectGoals);
    AddButton("One move", &IForceWinLosable::SetOneMove);
    AddButton("Out of moves", &IForceWinLosable::ShowOutOfMoves);
    AddButton("Copy replay", &IForceWinLosable::GetReplayData);
    AddButton("Let it fall", &IForceWinLosable::DebugPlayFallGridAnimation);
    AddButton("Two-colour bombs", [](auto& running) { running.SetSuperDiscoBallValue(2); });
    for (const std::string& booster : level.GetEligibleBoosters()) {
        // The name is captured by copy, because the list it comes from is gone once the loop ends.
        AddButton("+3 " + booster, [booster](auto& running) { running.SetCustomBoosterAmount(booster, 3); });
    }
    AddButton("Assist", [this](auto&) { _assist->LoggerToggleButtonHandler(); });
    // The action is empty because AddButton's handler already hides the panel.
    AddButton("Close", [](auto&) {});
}

// Each one closes the panel, so that its effect is seen.
void LevelControllerDebugMenu::AddButton(const std::string& name, std::function<void(IForceWinLosable&)> action) {
    engine::SceneObject& button = _buttonTemplate->Clone(_buttons.Get());
    button.SetName(name);
    button.SetActive(true);
    button.GetComponentInChildren<engine::Label>()->text = name;
    button.GetComponent<engine::Button>()->Clicked.Add(this, [this, action] {
        _panel->SetActive(false);
        action(*_levelController);
    });
}

}  // namespace Zelk
