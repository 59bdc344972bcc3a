/*
 * Puts a small debug overlay on the HUD once the player is ready, provided the ZelkDebug flag is
 * set. The hook adds the view to the HUD frame and calls Init, which wires the buttons to opening
 * and closing, the debug screen, the console and a test reward. SetOpen keeps the panel and the
 * button that opens it in opposite states. Everything the buttons need is resolved from the
 * context that Init stored.
 */
#include "core/context/GameHooks.h"
#include "core/device/GameFacts.h"
#include "core/formats/RewardsUtility.h"
#include "core/messages/MessageDispatcher.h"
#include "debug/console/InputConsole.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextInput.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/wallet/TransactionTag.h"
#include "ui/screens/IScreensBuilder.h"

namespace Zelk {

// The testers' way in, on the map's HUD: a small button that opens the rest.
class DebugHudPanel : public engine::Component {
public:
    DESCRIBED;

    void Init(IContext& context) {
        _context = &context;
        // Follows the HUD by switching only the outer area; whether the panel inside was open is
        // left as it was.
        context.Resolve<GenericHudManager>()->HudShown.Add(this, [this](bool isShown) { _area->SetActive(isShown); });
        _toggleArea->Clicked.Add(this, [this] { SetOpen(true); });
        _closebutton->Clicked.Add(this, [this] { SetOpen(false); });
        _debugButton->Clicked.Add(this, [this] {
            // Closes the panel first, so that it is not still open when the tester comes back from
            // the debug screen.
            SetOpen(false);
            _context->Resolve<IScreensBuilder>()->ShowScreen(ScreenType::DebugScreen);
        });
        _openConsoleButton->Clicked.Add(
            this, [this] { _context->Resolve<MessageDispatcher>()->TriggerEvent(OpenConsoleClicked{}); });
        _testRewardButton->Clicked.Add(this, &DebugHudPanel::TestReward);
    }

private:
    void SetOpen(bool isOpen) {
        _panel->SetActive(isOpen);
        _toggleArea->Owner().SetActive(!isOpen);
    }

    void TestReward() {
        const auto reward = RewardsUtility::RewardStringToDict(_testRewardString->Text());
        // Text that cannot be read as a reward, or that holds none, ends here without a
        // transaction.
        if (!reward || reward->empty()) return;
        // The presenter below shows what Grant returned, not what was typed, so the grant has to
        // come first. The tag and the debug mark set it apart from ordinary earnings.
        const Granted granted = _context->Resolve<Rewards>()->Grant(
            Transaction().Earn(*reward).AddTag(TransactionTag::Debug).SetDebug(true));
        _context->Resolve<IRewardPresenter>()->Show(granted);
    }

    base::Ref<IContext> _context;
    base::Ref<engine::SceneObject> _area, _panel;
    base::Ref<engine::Button> _toggleArea, _closebutton, _debugButton, _openConsoleButton, _testRewardButton;
    base::Ref<engine::TextInput> _testRewardString;
};
DESCRIBE(DebugHudPanel, BASE(engine::Component), FIELD(_area), FIELD(_panel), FIELD(_toggleArea), FIELD(_closebutton),
         FIELD(_debugButton), FIELD(_openConsoleButton), FIELD(_testRewardButton), FIELD(_testRewardString));

static void AddDebugHudPanel(IContext& context) {
    // Without the flag nothing is instantiated, so the HUD carries no hidden copy of the panel.
    if (!context.Resolve<GameFacts>()->flags.ZelkDebug) return;
    engine::SceneObject& panel = context.Resolve<GenericHudManager>()->AddToFrame("debug/HudPanel");
    panel.MoveToFront();
    panel.GetComponent<DebugHudPanel>()->Init(context);
}
GAME_HOOK(PlayerReady, Last, AddDebugHudPanel);

}  // namespace Zelk
