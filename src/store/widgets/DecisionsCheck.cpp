#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "logic/check/GameCheck.h"
#include "store/widgets/IapPriceButton.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

namespace Zelk {

// The player sees which buttons have consequences: there is a price on them or the sign of a film, which takes half a
// minute, or they are red. No hasty tap may reach those.
static void CheckButtonsThatDecide(const IConfig&, std::vector<std::string>& mistakes) {
    if (!engine::Assets::IsOpen()) return;
    for (const std::string& name : engine::Assets::Names<engine::Template>()) {
        engine::Asset<engine::Template>(name)->Model().Visit([&](engine::SceneObject& object) {
            const auto* image = object.GetComponent<engine::Image>();
            const auto shows = [image](const char* sprite) {
                return image && image->sprite && image->sprite.Name() == sprite;
            };
            const bool hasPrice = object.GetComponent<UIPriceComponent>() || object.GetComponent<IapPriceButton>();
            const auto* button = hasPrice || shows("icon_video") ? object.GetComponentInParent<engine::Button>()
                                 : shows("button_red")           ? object.GetComponent<engine::Button>()
                                                                 : nullptr;
            if (button && !button->decides)
                mistakes.push_back(fmt::format("{}: {} costs or ends something, so its Button needs \"decides\"", name,
                                               button->Owner().Path()));
        });
    }
}
GAME_CHECK(CheckButtonsThatDecide);

}  // namespace Zelk
