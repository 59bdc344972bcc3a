#pragma once

#include "core/context/IContext.h"
#include "events/core/family/GameEventResourceManager.h"
#include "hud/competition/League.h"

namespace Zelk {

class GameEventReplaceableGo;

// The pictures of one competition. Badges, boxes and ribbons are the same for all, unless its pack brings its own.
class CompetitionArt {
public:
    CompetitionArt() = default;
    CompetitionArt(const IContext& context, std::string eventUid);

    engine::Asset<engine::Sprite> Sprite(const std::string& key) const;
    engine::Asset<GameEventSettings> Settings() const { return _resources->GetSettings(_eventUid); }
    // Puts that view of the pack into the place. Null if the pack has none.
    engine::SceneObject* Show(GameEventReplaceableGo& place, const std::string& name) const;
    // The same, with its figure in the colours of a league.
    engine::SceneObject* Show(GameEventReplaceableGo& place, const std::string& name, League league) const;
    // The id of the "TITLE" or "SUBTITLE" of a physical prize in the Fire league.
    std::string PlaceRewardText(int place, std::string_view part) const;

private:
    base::Ref<GameEventResourceManager> _resources;
    std::string _eventUid;
};

}  // namespace Zelk
