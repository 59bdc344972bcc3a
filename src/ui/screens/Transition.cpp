/*
 * Decides which curtain hides a change of screens. CreateTransition makes a kind from its name,
 * the caller fills its Prefabs, and PickCurtain then names one of them or a curtain that the
 * player's city or event brings along.
 */
#include "ui/screens/Transition.h"

#include "config/tables/Map.h"
#include "core/collections/ListExtensions.h"
#include "ui/themes/IEventLooks.h"
#include "ui/views/IPlayerFacts.h"

#include <strings.h>

namespace Zelk {

// The registered key is the class name itself, so renaming a class also changes the name that the
// table must use.
TRANSITION(DefaultTransition);
TRANSITION(NoTransition);
TRANSITION(HintsTransition);
TRANSITION(CityTransition);
TRANSITION(EpisodeTransition);
TRANSITION(EventTransition);

std::shared_ptr<DefaultTransition> CreateTransition(const std::string& name) {
    for (const auto& kind : base::Registry<TransitionMaker>::All()) {
        if (strcasecmp(kind.key.c_str(), name.c_str()) == 0) return kind.entry.make();
    }
    return nullptr;
}

std::string DefaultTransition::PickCurtain(const IContext&) const {
    return Prefabs.empty() ? "" : *GetRandomItem(Prefabs);
}

std::string CityTransition::PickCurtain(const IContext& context) const {
    const auto player = context.Find<IPlayerFacts>();
    const auto city = player ? context.Resolve<IConfig>()->Get<LocationConfig>(player->CurrentLocationUid()) : nullptr;
    return city ? city->TransitionPrefab : "";
}

std::string EpisodeTransition::PickCurtain(const IContext& context) const {
    const auto player = context.Find<IPlayerFacts>();
    if (!player || Prefabs.size() < 2) return Prefabs.empty() ? "" : Prefabs[0];
    const auto opened = player->OpenedEpisodeScenes();
    const auto current = std::ranges::find(opened, player->CurrentEpisodeScene());
    // With scenes 3, 5 and 8 opened, 5 counts as visited because it is not the last. For 8, the
    // last, HasVisitedNewScene decides, and a scene that is not in the list counts as new.
    const bool isVisited = current != opened.end() && (current + 1 != opened.end() || player->HasVisitedNewScene());
    return Prefabs[isVisited ? 0 : 1];
}

std::string EventTransition::PickCurtain(const IContext& context) const {
    const auto events = context.Find<IEventLooks>();
    const auto event = events ? events->GetCurrentSideMapEvent() : std::nullopt;
    return event && !event->curtain.empty() ? event->curtain : DefaultTransition::PickCurtain(context);
}

}  // namespace Zelk
