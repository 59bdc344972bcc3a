#include "ui/screens/Transition.h"

#include "config/tables/Map.h"
#include "core/ListExtensions.h"
#include "ui/core/IPlayerFacts.h"
#include "ui/core/KeyedFactory.h"
#include "ui/themes/IEventLooks.h"

namespace Zelk {

namespace {

auto& Kinds() {
    static KeyedFactory<std::string, std::shared_ptr<DefaultTransition>> kinds;
    return kinds;
}

std::string InLowerCase(std::string name) {
    for (char& letter : name) letter = char(std::tolower(static_cast<unsigned char>(letter)));
    return name;
}

}  // namespace

TRANSITION(DefaultTransition);
TRANSITION(NoTransition);
TRANSITION(HintsTransition);
TRANSITION(CityTransition);
TRANSITION(EpisodeTransition);
TRANSITION(EventTransition);

bool RegisterTransition(const char* name, MakeTransition make) {
    Kinds().Register(InLowerCase(name), make);
    return true;
}

std::shared_ptr<DefaultTransition> CreateTransition(const std::string& name) {
    return Kinds().Create(InLowerCase(name));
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
    const bool isVisited = current != opened.end() && (current + 1 != opened.end() || player->HasVisitedNewScene());
    return Prefabs[isVisited ? 0 : 1];
}

std::string EventTransition::PickCurtain(const IContext& context) const {
    const auto events = context.Find<IEventLooks>();
    const auto event = events ? events->GetCurrentSideMapEvent() : std::nullopt;
    return event && !event->curtain.empty() ? event->curtain : DefaultTransition::PickCurtain(context);
}

}  // namespace Zelk
