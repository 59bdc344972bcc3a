/*
 * Compares the hud templates with the rows of HudConfig and reports each template whose SlotUid
 * stands in no PriorityList.
 */
#include "config/IConfig.h"
#include "config/tables/Hud.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "hud/elements/GenericHudDrivenHudComponent.h"
#include "hud/elements/PriorityList.h"
#include "logic/check/GameCheck.h"

#include <set>

namespace Zelk {

// An element that no slot names would never show.
static void CheckSlotsOfHudViews(const IConfig& tables, std::vector<std::string>& mistakes) {
    if (!engine::Assets::IsOpen()) return;
    // The empty uid counts as listed from the start, so an element with an empty SlotUid is not
    // reported.
    std::set<std::string> listed{""};
    for (const auto& [uid, slot] : tables.Get<HudConfig>()) {
        for (const std::string& element : SplitPriorityList(slot->PriorityList)) listed.insert(element);
    }
    for (const std::string& name : engine::Assets::Names<engine::Template>()) {
        if (!name.starts_with("hud/")) continue;
        const auto* element =
            engine::Asset<engine::Template>(name)->Model().GetComponent<GenericHudDrivenHudComponent>();
        // With the lists "a, b" and "c", an element whose SlotUid is "d" is reported. Templates
        // without the component are passed over.
        if (element && !listed.contains(element->SlotUid)) {
            mistakes.push_back(fmt::format("{}: no PriorityList of HudConfig names \"{}\"", name, element->SlotUid));
        }
    }
}
GAME_CHECK(CheckSlotsOfHudViews);

}  // namespace Zelk
