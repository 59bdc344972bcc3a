/*
 * Builds a row of buttons with splitters between them from a list of tabs. Setup first clears the
 * former row; _parts holds buttons and splitters alike, so Clear removes both.
 */
#include "ui/widgets/navigation/NavigationBar.h"

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

DESCRIBE(UiNavigationBarControllerIconAndText, BASE(engine::Component), FIELD(_navigationBarElement), FIELD(_splitter));

void UiNavigationBarControllerIconAndText::Setup(const std::vector<NavigationTabParams>& tabs) {
    Clear();
    for (const NavigationTabParams& tab : tabs) {
        // Only the first tab finds _parts empty, so three tabs get two splitters.
        if (!_parts.empty()) CreateElement(*_splitter);
        engine::SceneObject& element = CreateElement(*_navigationBarElement);
        engine::SceneObject& icon = *element.Find("Icon");
        icon.SetActive(!tab.IconImageName.empty());
        icon.GetComponent<engine::Image>()->sprite = engine::Asset<engine::Sprite>(tab.IconImageName);
        element.Find("Text")->GetComponent<engine::Label>()->SetLiteral(tab.Name);
        // The action is copied into the handler, as the caller's list may be gone by the time of a
        // click.
        element.GetComponent<engine::Button>()->Clicked.Add(this, [press = tab.PressAction] { press(); });
    }
}

engine::SceneObject& UiNavigationBarControllerIconAndText::CreateElement(const engine::SceneObject& original) {
    engine::SceneObject& part = original.Clone(&Owner());
    part.SetActive(true);
    return *_parts.emplace_back(&part);
}

// Not at once: the tab that was tapped may be among them.
void UiNavigationBarControllerIconAndText::Clear() {
    for (const auto& part : std::exchange(_parts, {})) {
        // Hidden right away, so that old parts don't show beside new ones until they are
        // destroyed.
        part->SetActive(false);
        part->Destroy();
    }
}

}  // namespace Zelk
