#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "social/stealing/StealingManager.h"

namespace Zelk {

// "vizo full" fills his bar in a level. "vizo loaded" is as after a win with it, and "vizo offer" then opens his
// window.
static void AddStealingSteps(IContext& game) {
    engine::PlayScript::Add("vizo", [context = base::Ref(&game)](engine::App&, const std::string& what) {
        const auto stealing = context->Resolve<StealingManager>();
        const auto playerManager = context->Resolve<IPlayerManager>();
        if (what == "full") return stealing->AddScore(stealing->ScoreTarget(), true);
        if (what == "offer") return void(stealing->TryShowSendVizoModal());
        if (what != "loaded") throw base::BadData("it is full, loaded or offer");
        auto& state = *playerManager->Player()->PlayerDO().StealState;
        state.Activated = state.StealDialogueShown = true;
        state.LastWonAmount = 50;
        playerManager->ForceSave();
    });
}
GAME_HOOK(PlayerReady, Features, AddStealingSteps);

}  // namespace Zelk
