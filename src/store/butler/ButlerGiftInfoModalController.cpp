/*
 * Shows what each length of a streak brings and marks the tier the player has reached. When the
 * window opens, the controller hands the manager to the presenter, which fills its fixed set of
 * tier views from the gift table. Each tier makes as many gift views as it has gifts, using the
 * same view as the globe in the level.
 */
#include "store/butler/ButlerGiftGlobeController.h"
#include "store/butler/ButlerGiftManager.h"
#include "ui/components/Instances.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// What so many wins in a row bring. The player's own tier wears a ribbon.
class ButlerTierView : public engine::Component {
public:
    DESCRIBED;

    void Setup(int streak, const RewardDict& gifts, bool isReached) {
        _globe->sprite = engine::Asset<engine::Sprite>(ButlerGlobeSprite(streak));
        _wins->SetTextId(streak == 1 ? "RUVEDUS_PERKS_ONE_WIN" : "RUVEDUS_PERKS_WINS", {streak});
        _ribbon->SetActive(isReached);
        // This has to come before the loop, which moves through _gifts without checking for its
        // end and relies on one view for each gift.
        SetListItemInstancesExactCount(_gifts, int(gifts.size()), *_giftTemplate, *_giftsRoot);
        auto view = _gifts.begin();
        for (const auto& [gift, amount] : gifts) (*view++)->Setup(gift, amount);
    }

private:
    base::Ref<engine::Image> _globe;
    base::Ref<LocalizedText> _wins;
    base::Ref<engine::SceneObject> _ribbon, _giftsRoot;
    base::Ref<ButlerGiftView> _giftTemplate;
    std::vector<base::Ref<ButlerGiftView>> _gifts;
};
// _gifts is not described as a field, because its views are made from the template while the game
// runs.
DESCRIBE(ButlerTierView, BASE(engine::Component), FIELD(_globe), FIELD(_wins), FIELD(_ribbon), FIELD(_giftsRoot),
         FIELD(_giftTemplate));

class ButlerGiftInfoViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    // A streak beyond the last tier that there is room for lights that one.
    void Refresh(const ButlerGiftManager& butler) {
        const int count = std::min(butler.MaxStreak(), int(_tiers.size()));
        // With five views, seven tiers and a streak of 6, both count and reached are 5, so the
        // fifth tier wears the ribbon. A streak of 0 matches no tier, and no ribbon shows.
        const int reached = std::min(butler.CurrentStreak(), count);
        for (int streak = 1; streak <= std::ssize(_tiers); streak++) {
            // Streaks count from 1 and the views from 0. Views beyond count are switched off and
            // not set up, as the table has no row for them.
            ButlerTierView& tier = *_tiers[size_t(streak - 1)];
            tier.Owner().SetActive(streak <= count);
            if (streak <= count) tier.Setup(streak, butler.GiftsOf(streak), streak == reached);
        }
    }

protected:
    void OnContextInitialized(IContext&) override {
        _startButton->Clicked.Add(this, &ButlerGiftInfoViewPresenter::HideFromCloseButton);
    }

private:
    base::Ref<engine::Button> _startButton;
    std::vector<base::Ref<ButlerTierView>> _tiers;
};
DESCRIBE(ButlerGiftInfoViewPresenter, BASE(ModalsViewPresenter), FIELD(_startButton), FIELD(_tiers));

class ButlerGiftInfoModalController : public BaseModalsController<ButlerGiftInfoViewPresenter> {
protected:
    void OnShow() override {
        ModalsController::OnShow();
        // Filled again at each showing, so the ribbon follows a streak that has changed since the
        // last one.
        View().Refresh(*_services->Resolve<ButlerGiftManager>());
    }
};
MODAL(ButlerGiftInfoModal, ButlerGiftInfoModalController);

}  // namespace Zelk
