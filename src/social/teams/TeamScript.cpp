/*
 * Adds the "team" step to play scripts, which drives SocialManager and the chat without the
 * window. The first word picks the action and the rest is its argument.
 */
#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "social/chat/ChatActions.h"
#include "social/teams/SocialManager.h"

namespace Zelk {

static base::Async<> JoinFirstTeamFound(SocialManager& social, std::string name) {
    const FoundTeams found = co_await social.SearchTeams(name);
    // A search without an answer also ends here, as its list is empty too.
    if (found.teams.empty()) throw base::BadData("no team is called " + name);
    co_await social.JoinTeam(found.teams.front().Id);
}

// Steps for play scripts, each of which takes a moment: "team join Mossy Boots", "team found Night Owls", "team ask",
// "team say Hello".
static void AddTeamSteps(IContext& game) {
    engine::PlayScript::Add("team", [context = base::Ref(&game)](engine::App&, const std::string& words) {
        // "join Mossy Boots" splits into "join" and "Mossy Boots", so names may hold blanks. "ask"
        // has no blank: the whole of it is the verb and the rest is empty.
        const size_t blank = words.find(' ');
        const std::string verb = words.substr(0, blank),
                          rest = blank == std::string::npos ? "" : words.substr(blank + 1);
        SocialManager& social = *context->Resolve<SocialManager>();
        if (verb == "join") {
            // Started but not awaited, so the step returns before the player is in the team.
            JoinFirstTeamFound(social, rest);
        } else if (verb == "found") {
            social.CreateTeam({.Name = rest, .Icon = "logo_1"});
        } else if (verb == "ask") {
            social.AskForLives();
        } else if (verb == "say") {
            context->Resolve<ChatActions>()->SendText(rest);
        } else {
            throw base::BadData("one can join, found, ask and say");
        }
    });
}
GAME_HOOK(PlayerReady, Features, AddTeamSteps);

}  // namespace Zelk
