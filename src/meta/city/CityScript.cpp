#include <sstream>

#include "core/context/GameHooks.h"
#include "engine/app/PlayScript.h"
#include "meta/city/PopupCity.h"
#include "meta/city/map/SpawnerPathInstantiator.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"

namespace Zelk {

// Without an event the city keeps its levels in the player's own record of it, from where an event takes them over.
static void VisitCity(IContext& context, const std::string& uid, int levelsPassed) {
    auto& record = context.Resolve<IPlayerManager>()->Player()->PlayerDO().Locations[uid];
    if (!record) record = std::make_shared<PBGame::PBLocation>();
    record->UId = uid;
    const auto city = context.Resolve<PopupCity>();
    const auto location = city->IsOpen() ? city->OpenLocation() : city->Open(record, {record, &record->LevelStates});
    for (const auto& level : location->GetLevelStates()) {
        if (levelsPassed-- > 0) location->SetLevelStateStage(*level, 1);
    }
    city->Enter();
}

// "city" enters Amsterdam as it was left, "city 5" with at least its first five levels passed, "city 5 istanbul"
// another city. After "paths" it shows the ways of its walkers.
static void AddCitySteps(IContext& game) {
    engine::PlayScript::Add("city", [context = base::Ref(&game)](engine::App&, const std::string& words) {
        std::istringstream in(words);
        int levelsPassed = 0;
        std::string uid;
        in >> levelsPassed >> uid;
        VisitCity(*context, uid.empty() ? "amsterdam" : uid, levelsPassed);
    });
    engine::PlayScript::Add("paths", [](auto&, auto&) { SpawnerPathInstantiator::ShowPathLinks = true; });
}
GAME_HOOK(PlayerReady, Features, AddCitySteps);

}  // namespace Zelk
