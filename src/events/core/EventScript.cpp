#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "events/core/GameEventManager.h"
#include "events/core/flows/GameEventFlows.h"

#include <sstream>

namespace Zelk {

// For "mossgate --do": "event koalas" opens that event, "event koalas 30" adds so much to its score.
static void AddEventScriptStep(IContext& context) {
    engine::PlayScript::Add("event", [game = base::Ref<IContext>(&context)](engine::App&, const std::string& words) {
        std::istringstream stream(words);
        std::string uid;
        int score = 0;
        stream >> uid >> score;
        if (score > 0) return game->Resolve<IGameEventDebugging>()->IncrementScores(uid, score);
        game->Resolve<GameEventFlows>()->ShowEvent(uid, ShowMode::Delayed);
    });
}
GAME_HOOK(PlayerReady, Features, AddEventScriptStep);

}  // namespace Zelk
