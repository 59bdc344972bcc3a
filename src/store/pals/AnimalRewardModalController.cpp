/*
 * Greets a pal with its figure, its name and, if one is known, the level where it hides next.
 * Setup has to come before the window is shown, because OnShow reads the pal and the level it
 * stored and passes them to the presenter.
 */
#include "store/pals/AnimalRewardModalController.h"

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "level/LevelsOrderingManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(AnimalRewardModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_okayButton), FIELD(_animalNameText),
         FIELD(_descText), FIELD(_animalHolder));
MODAL(AnimalRewardModal, AnimalRewardModalController);

void AnimalRewardModalViewPresenter::OnContextInitialized(IContext&) {
    _okayButton->Clicked.Add(this, &AnimalRewardModalViewPresenter::HideFromCloseButton);
}

void AnimalRewardModalViewPresenter::Refresh(const FurryPal& pal, const std::string& levelName) {
    _animalNameText->SetTextId(pal.Config->LocalizedNameKey);
    // An empty level name hides the whole line, so the text set below is not seen.
    _descText->Owner().SetActive(!levelName.empty());
    _descText->FormatSetArgs({Localization->getLocalizedTextWithArgs("START_LEVEL_TITLE", {levelName})});
    // The figure of an earlier showing is removed first, or two would stand in the holder.
    _animalHolder->DestroyChildren();
    auto& figure = engine::Asset<engine::Template>(pal.GetPrefabName())->Instantiate(_animalHolder.Get());
    engine::Tween::Play(figure, "pals/arrive");
}

void AnimalRewardModalController::Setup(const FurryPal& pal, std::string nextAnimalLevelUid) {
    _pal = pal;
    _levelUid = std::move(nextAnimalLevelUid);
}

void AnimalRewardModalController::OnShow() {
    ModalsController::OnShow();
    // Shown without a Setup that names a pal, the window has nothing to present and closes at
    // once.
    if (!_pal) return Hide();
    View().Refresh(*_pal,
                   _levelUid.empty() ? "" : _services->Resolve<LevelsOrderingManager>()->GetLevelName(_levelUid));
}

void AnimalRewardModalController::PlayOpeningSound() {
    AudioProxy::PlaySound("AnimalRewardPopupAppearing");
    engine::Tween::Wait(0.5f).SetOwner(this).OnComplete([] { AudioProxy::PlaySound("PalGreeting"); });
}

}  // namespace Zelk
