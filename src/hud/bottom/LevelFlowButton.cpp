/*
 * Drives one HUD button that announces either the next level of the player's location or a text
 * its caller chose. Both routes pass through ShowText, which switches the button on and resets the
 * difficulty look; ShowNextLevel then decorates it again for the level it found. A tap does not
 * open the level itself but goes through the HUD's flow and sends LevelFlowRequestedEvent. Init
 * has to come first, since ShowNextLevel and the tap resolve from the context it stores.
 */
#include "hud/bottom/LevelFlowButton.h"

#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsManager.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(LevelFlowButton, BASE(engine::Component), FIELD(_button), FIELD(_levelText), FIELD(_difficultyText),
         FIELD(_difficultyPlate));

void LevelFlowButton::Init(IContext& context) {
    _context = &context;
    _button->Clicked.Add(this, &LevelFlowButton::OnTap);
}

void LevelFlowButton::ShowNextLevel() {
    const std::string uid =
        LevelSelectionHelper::GetHighestNonPassedLevel(*_context->Resolve<IPlayerManager>()->CurrentLocation());
    ShowText("LEVEL_FLOW_BUTTON_TITLE", _context->Resolve<ILevelsOrderingManager>()->GetLevelName(uid));
    const auto row = _context->Resolve<IConfig>()->Get<ProgressionLevelConfig>(uid);
    // Has to follow ShowText, which ends by resetting the look to 0. A level without a row in the
    // table counts as 0 too.
    Decorate(row ? row->Difficulty : 0);
}

void LevelFlowButton::ShowText(const std::string& textId, const std::string& argument) {
    Owner().SetActive(true);
    _levelText->SetTextId(textId, {argument});
    Decorate(0);
}

void LevelFlowButton::Decorate(int difficulty) {
    // Just 1 and 2 have a look of their own; 3 or -1 would be drawn like 0, without the plate.
    const bool isHard = difficulty == 1 || difficulty == 2;
    _difficultyPlate->SetActive(isHard);
    if (isHard) _difficultyText->SetTextId(difficulty == 1 ? "HUD_LEVEL_HARD" : "HUD_LEVEL_SUPER_HARD");
    StagePaletteApplier::ApplyDifficulty(Owner(), isHard ? difficulty : 0);
}

void LevelFlowButton::OnTap() {
    AudioProxy::PlaySound("GenericButtonTap");
    LogInteraction("tap_on_hud", "level");
    _context->Resolve<GenericHudManager>()->ThroughFlow(
        {this, [this] {
             // A second finger must not change the level under a window that is opening.
             if (_context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
             _context->Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{true});
         }});
}

}  // namespace Zelk
