/*
 * Adds a scripted step that either raises the own score in a team event or opens the event,
 * depending on whether a positive number follows its uid.
 */
#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "events/team/TeamEventFlows.h"

#include <sstream>

namespace Zelk {

// For "mossgate --do": "teamevent roadtrip" opens that event, "teamevent roadtrip 30" adds so much to the own score.
static void AddTeamEventScriptStep(IContext& context) {
    engine::PlayScript::Add("teamevent",
                            [game = base::Ref<IContext>(&context)](engine::App&, const std::string& words) {
                                std::istringstream stream(words);
                                std::string uid;
                                // Stays 0 when no number follows, so "roadtrip" alone goes on to
                                // open the event, and so does a number below 1.
                                int score = 0;
                                stream >> uid >> score;
                                if (score > 0) return game->Resolve<TeamEventManager>()->IncrementScores(uid, score);
                                if (!game->Resolve<TeamEventFlows>()->TryToShowEvent(uid, true))
                                    throw base::BadData("it cannot be opened now");
                            });
}
GAME_HOOK(PlayerReady, Features, AddTeamEventScriptStep);

}  // namespace Zelk
