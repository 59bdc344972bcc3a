#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "logic/check/GameCheck.h"
#include "store/widgets/IapPriceButton.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

namespace Zelk {

// The player sees which buttons have consequences: there is a price on them, or they are red. No hasty tap may reach
// those.
static void CheckButtonsThatDecide(const IConfig&, std::vector<std::string>& mistakes) {
    if (!engine::Assets::IsOpen()) return;
    for (const std::string& name : engine::Assets::Names<engine::Template>()) {
        engine::Asset<engine::Template>(name)->Model().Visit([&](engine::SceneObject& object) {
            const auto* image = object.GetComponent<engine::Image>();
            const bool isRed = image && image->sprite && image->sprite.Name() == "button_red";
            const bool hasPrice = object.GetComponent<UIPriceComponent>() || object.GetComponent<IapPriceButton>();
            const auto* button = hasPrice ? object.GetComponentInParent<engine::Button>()
                                 : isRed  ? object.GetComponent<engine::Button>()
                                          : nullptr;
            if (button && !button->decides)
                mistakes.push_back(fmt::format("{}: {} costs or ends something, so its Button needs \"decides\"", name,
                                               button->Owner().Path()));
        });
    }
}
GAME_CHECK(CheckButtonsThatDecide);

}  // namespace Zelk
