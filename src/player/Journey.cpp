/*
 * Keeps a planned level until the player's services are made, then lets each registered step
 * prepare the save for it.
 */
#include "player/Journey.h"

#include "core/context/GameHooks.h"
#include "player/IPlayerManager.h"

namespace Zelk {

static int levelToGoOnFrom = 0;

void Journey::GoOnFrom(int nextLevel) { levelToGoOnFrom = nextLevel; }
bool Journey::IsPlanned() { return levelToGoOnFrom > 0; }

static void MakeTheJourney(IContext& context) {
    // Clearing the plan while reading it keeps the journey from being made again when the services
    // are next made.
    const int nextLevel = std::exchange(levelToGoOnFrom, 0);
    if (nextLevel == 0) return;
    const auto playerManager = context.Resolve<IPlayerManager>();
    const base::Hold oneSave = playerManager->HoldSaves();
    for (const auto& step : base::Registry<Journey>::All()) step.entry.prepare(context, nextLevel);
    playerManager->Save();
}
GAME_HOOK(PlayerServicesMade, Journey, MakeTheJourney);

}  // namespace Zelk
