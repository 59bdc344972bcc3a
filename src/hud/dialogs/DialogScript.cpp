#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "hud/dialogs/Dialog.h"
#include "ui/popups/InteractableDialog.h"

namespace Zelk {

// Steps for play scripts: "dialog gate" plays that dialog, "ask TEXT_ID" puts a question.
static void AddDialogSteps(IContext& game) {
    const base::Ref context = &game;
    engine::PlayScript::Add("dialog", [context](engine::App&, const std::string& uid) {
        DialogUtility::Show(*context, DialogModalSetupParams(uid), ShowMode::Immediate);
    });
    engine::PlayScript::Add("ask", [context](engine::App&, const std::string& textId) {
        AskPlayer(*context, {.text = textId, .header = "SUBMIT_DIALOG_HEADER_LOC", .highlightsAccept = true});
    });
}
GAME_HOOK(PlayerReady, Features, AddDialogSteps);

}  // namespace Zelk
