/*
 * Opens a modal about one sight and fills it in one of two states, locked or finished.
 * ShowMapPoiPopup passes the sight and the level uid to the controller through the builder's
 * callback, and OnShow relies on them: it binds the two action buttons, fills the common parts and
 * then picks the state from IsLocked. The wonder is looked up by level uid at that moment, so a
 * level that has none still gets its modal, just without a gift. Either action button closes the
 * modal and leads on, one to the sight and the other into the level flow.
 */
#include "meta/city/wonders/MapPoiPopupController.h"

#include "core/messages/MessageDispatcher.h"
#include "engine/ui/Image.h"
#include "hud/flow/FlowMessages.h"
#include "hud/widgets/InfoBubble.h"
#include "logic/locks/ILockManager.h"
#include "meta/city/wonders/WondersManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class EntityStatusModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _lockedButton, _poiButton;

    // A wonder that is still to come shows its gift in place of its picture.
    void SetupCommon(const CitySight& sight, const std::optional<Wonder>& wonder) {
        const bool hasGift = wonder && wonder->IsDue();
        _poiNameText->text = sight.Name;
        _poiImageHolder->SetActive(!hasGift);
        _giftboxHolder->SetActive(hasGift);
        _poiImage->sprite = engine::Asset<engine::Sprite>(sight.IconName);
        _reward = hasGift ? wonder->Reward : RewardDict();
        // ToggleReward flips the bubble, so it is called only when the bubble is not yet as
        // wanted: a gift with a closed bubble opens it, and no gift with an open one closes it.
        // _reward has to be set before this, because the toggle hands it to the bubble.
        if (hasGift != _speechBubble->IsShown()) ToggleReward();
    }
    void SetupLocked(const std::string& lockingLevel) {
        _descriptionText->SetTextId("LEVEL_REACH", {lockingLevel});
        ShowParts(true, false, false);
    }
    void SetupFinished(bool leadsToSight, bool congrats) {
        // The text is cleared when there is no way to the sight, or words from an earlier setup
        // would stay on the view.
        leadsToSight ? _descriptionText->SetTextId("ZERERUVOREV_QUEST_FLOW") : _descriptionText->ClearText();
        ShowParts(false, leadsToSight, congrats);
        if (congrats) AudioProxy::PlaySound("EntityStatusModal_Congratulations");
    }

private:
    void OnCreate() override {
        ModalsViewPresenter::OnCreate();
        _rewardButton->Clicked.Add(this, &EntityStatusModalViewPresenter::ToggleReward);
        for (const auto& button : _otherCloseButtons) button->Clicked.Add(this, [this] { HideFromCloseButton(); });
    }
    void ToggleReward() { _speechBubble->ShowHideRewardButtonPressed(_reward, _bubbleTip->Position()); }
    void ShowParts(bool lockedButton, bool poiButton, bool congrats) {
        _lockedButton->Owner().SetActive(lockedButton);
        _poiButton->Owner().SetActive(poiButton);
        // No caller asks for both action buttons, so one button is seen at a time: the locked one,
        // the one to the sight, or OK when neither applies.
        _okButtonHolder->SetActive(!lockedButton && !poiButton);
        _congratsTopBar->SetActive(congrats);
    }

    base::Ref<engine::SceneObject> _poiImageHolder, _giftboxHolder, _congratsTopBar, _okButtonHolder, _bubbleTip;
    base::Ref<engine::Button> _rewardButton;
    std::vector<base::Ref<engine::Button>> _otherCloseButtons;
    base::Ref<InfoBubble> _speechBubble;
    base::Ref<engine::Image> _poiImage;
    base::Ref<engine::Label> _poiNameText;
    base::Ref<LocalizedText> _descriptionText;

    RewardDict _reward;
};
DESCRIBE(EntityStatusModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_lockedButton), FIELD(_poiButton),
         FIELD(_poiImageHolder), FIELD(_giftboxHolder), FIELD(_congratsTopBar), FIELD(_okButtonHolder),
         FIELD(_rewardButton), FIELD(_otherCloseButtons), FIELD(_bubbleTip), FIELD(_speechBubble), FIELD(_poiImage),
         FIELD(_poiNameText), FIELD(_descriptionText));

class MapPoiPopupController : public BaseModalsController<EntityStatusModalViewPresenter> {
public:
    void SetupSight(CitySight sight, std::string levelUid) {
        _sight = std::move(sight);
        _levelUid = std::move(levelUid);
    }
    int DisplayPriority() const override { return 800; }

protected:
    void OnShow() override;

private:
    void GoToPOI();
    void ContinueLevelFlow();

    CitySight _sight;
    std::string _levelUid;
};
MODAL(EntityStatusModal, MapPoiPopupController);

void MapPoiPopupController::OnShow() {
    ModalsController::OnShow();
    View()._lockedButton->Clicked.Add(this, &MapPoiPopupController::ContinueLevelFlow);
    View()._poiButton->Clicked.Add(this, &MapPoiPopupController::GoToPOI);
    View().SetupCommon(_sight, _services->Resolve<WondersManager>()->WonderByLevelUid(_levelUid));
    if (_sight.IsLocked) {
        const auto locks = _services->Resolve<ILockManager>();
        return View().SetupLocked(locks->LockedReasonText(_sight.Uid, LockItemType::POI, LockReasonTextType::Short));
    }
    // Find may come back empty, and then the modal simply ends with OK. GoToPOI can use Resolve
    // because its button is shown only when the service was found here.
    const auto sights = _services->Find<ICitySights>();
    // The top bar and the sound go with a sight that is open but has not been visited.
    View().SetupFinished(sights && sights->IsPOIScreenMetaEnabled(), !_sight.WasVisited);
}

void MapPoiPopupController::GoToPOI() {
    Hide();
    _services->Resolve<ICitySights>()->ShowSight(_sight.Uid);
}

void MapPoiPopupController::ContinueLevelFlow() {
    _services->Resolve<MessageDispatcher>()->TriggerEvent(LevelFlowRequestedEvent{});
    Hide();
}

base::Async<ModalEnd> ShowMapPoiPopup(IContext& context, CitySight sight, std::string levelUid) {
    // Both values are captured by copy, so the setup does not depend on this function's parameters
    // still being alive when it runs.
    return context.Resolve<IModalsBuilder>()->Open<MapPoiPopupController>(
        [sight, levelUid](auto& modal) { modal.SetupSight(sight, levelUid); });
}

}  // namespace Zelk
