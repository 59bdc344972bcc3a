/*
 * Fills the widgets of one demo page with sample values when it starts. It finds them by type
 * among its children and uses them without a check, so each must be in the page.
 */
#include "ui/popups/GenericPopupController.h"
#include "ui/widgets/lines/TestLineAnimator.h"
#include "ui/widgets/navigation/BulletsController.h"
#include "ui/widgets/navigation/NavigationBar.h"

namespace Zelk {

// The page of "widgets/Book" with moving letters, the ways through the world, and a pop-up.
class LettersDemo : public engine::Component {
public:
    DESCRIBED;

private:
    void OnStart() override {
        GetComponentInChildren<UiNavigationBarControllerIconAndText>()->Setup(
            {{"World", "icon_map"}, {"France"}, {"Paris", "icon_trophy"}});
        GetComponentInChildren<BulletsController>()->SetBullets({true, true, false, true, false}, 1);
        GetComponentInChildren<TestLineAnimator>()->GenerateLine({-100, -20, 40}, {80, 70, 30});

        auto& popup = *GetComponentInChildren<GenericPopupController>();
        auto& row = PopupButtonController::CreatePay(popup.ButtonsAnchor(), "GENERIC_OK", {{"regular", 50}}, {});
        // Follows CreatePay, which was given a text id, so that this plain word stands there
        // instead.
        row.GetComponentInChildren<LocalizedText>()->SetRawText("Buy");
    }
};
DESCRIBE(LettersDemo, BASE(engine::Component));

}  // namespace Zelk
