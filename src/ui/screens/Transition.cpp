#include "ui/screens/Transition.h"

#include "config/tables/Map.h"
#include "core/ListExtensions.h"

#include <strings.h>

namespace Zelk {

namespace {

std::vector<std::pair<const char*, MakeTransition>>& Kinds() {
    static std::vector<std::pair<const char*, MakeTransition>> kinds;
    return kinds;
}

}  // namespace

TRANSITION(DefaultTransition);
TRANSITION(HintsTransition);
TRANSITION(CityTransition);

bool RegisterTransition(const char* name, MakeTransition make) {
    Kinds().emplace_back(name, make);
    return true;
}

std::shared_ptr<DefaultTransition> CreateTransition(const std::string& name) {
    for (const auto& [kind, make] : Kinds()) {
        if (strcasecmp(kind, name.c_str()) == 0) return make();
    }
    return nullptr;
}

std::string DefaultTransition::PickCurtain(const IConfig&, const std::string&) const {
    return Prefabs.empty() ? "" : *GetRandomItem(Prefabs);
}

std::string CityTransition::PickCurtain(const IConfig& config, const std::string& location) const {
    auto city = config.Get<LocationConfig>(location);
    return city ? city->TransitionPrefab : "";
}

}  // namespace Zelk
