/*
 * Shows the player the result of a weekly event in a modal window. ShowWeeklyEventCongrats opens
 * it and hands the result to the controller through SetResult; the controller keeps it until
 * OnShow, which passes it on to the view's Setup. The result has to be there before OnShow, or the
 * window would tell of the defaults: no reward and no place.
 */
#include "social/ranks/windows/WeeklyEventCongrats.h"

#include "core/text/TextUtility.h"
#include "hud/widgets/RankBadgePosition.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class WeeklyEventCongratsViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    void Setup(bool rewarded, int place) {
        // The two groups are switched in opposite ways, so a player sees either the texts for a
        // reward or those for none.
        for (const auto& object : _rewarded) object->SetActive(rewarded);
        for (const auto& object : _nonRewarded) object->SetActive(!rewarded);
        _missingPlaceText->SetActive(place < 1);
        // Places count from 1. At 0 or below, the text for a missing place stands here instead,
        // and the badge hides.
        _placeText->Owner().SetActive(place > 0);
        // Only English writes "2nd". The texts tell, since English also stands in for languages that we lack.
        const bool isEnglish = Localization->getLocalizedText("RANKS_LANGUAGE_OF_PLACES") == "EN";
        _placeText->SetTextId("WEEKLY_EVENT_PLACE_GLOBAL", {isEnglish ? ToOrdinal(place) : std::to_string(place)});
        place > 0 ? _badge->SetPosition(place) : _badge->HideAll();
        for (const auto& button : {_actionButton, _bgButton})
            button->Clicked.Add(this, &WeeklyEventCongratsViewPresenter::HideFromCloseButton);
    }

private:
    std::vector<base::Ref<engine::SceneObject>> _rewarded, _nonRewarded;
    base::Ref<LocalizedText> _placeText;
    base::Ref<engine::SceneObject> _missingPlaceText;
    base::Ref<RankBadgePosition> _badge;
    base::Ref<engine::Button> _actionButton, _bgButton;
};
DESCRIBE(WeeklyEventCongratsViewPresenter, BASE(ModalsViewPresenter), FIELD(_rewarded), FIELD(_nonRewarded),
         FIELD(_placeText), FIELD(_missingPlaceText), FIELD(_badge), FIELD(_actionButton), FIELD(_bgButton));

class WeeklyEventCongratsController : public BaseModalsController<WeeklyEventCongratsViewPresenter> {
public:
    void SetResult(bool rewarded, int place) {
        _rewarded = rewarded;
        _place = place;
    }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        View().Setup(_rewarded, _place);
    }

private:
    bool _rewarded = false;
    int _place = 0;
};
MODAL(WeeklyEventCongrats, WeeklyEventCongratsController);

base::Async<ModalEnd> ShowWeeklyEventCongrats(IContext& context, bool rewarded, int place) {
    // This concerns the next modal with the tag, so it has to come before Open.
    context.Resolve<IModalsManager>()->PrioritizeNextModalWithTag(ModalsTags::Social);
    // Both values are copied into the callback, since a delayed window may ask for them after this
    // function has returned.
    return context.Resolve<IModalsBuilder>()->Open<WeeklyEventCongratsController>(
        [=](auto& modal) { modal.SetResult(rewarded, place); }, {.mode = ShowMode::Delayed, .tag = ModalsTags::Social});
}

}  // namespace Zelk
