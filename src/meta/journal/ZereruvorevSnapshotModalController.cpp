/*
 * Shows one scene's photograph, with its texts or with a view button, depending on the mode. The
 * controller's Setup stores the config and the mode, and OnShow hands them to the view, so Setup
 * has to come first. The view button only notes the wish for a replay and hides the window.
 */
#include "meta/journal/ZereruvorevSnapshotModalController.h"

#include "config/tables/Map.h"

namespace Zelk {

MODAL(ZereruvorevSnapshotModal, ZereruvorevSnapshotModalController);
DESCRIBE(ZereruvorevSnapshotModalViewPresenter, BASE(ModalsViewPresenter), FIELD(ViewButton), FIELD(_snapshotImage),
         FIELD(_title), FIELD(_subTitle), FIELD(_info));

void ZereruvorevSnapshotModalViewPresenter::Setup(const ScenesConfig& scene, SnapshotMode mode) {
    _title->Owner().SetActive(mode == SnapshotMode::Default);
    _info->Owner().Parent()->SetActive(mode == SnapshotMode::Default);
    ViewButton->Owner().SetActive(mode == SnapshotMode::Snapshot);
    const std::string name = Localization->getLocalizedText(scene.Name),
                      country = Localization->getLocalizedText(scene.CountryName);
    // Without a country the name stands alone, since the pattern needs both.
    _title->text = country.empty() ? name : Localization->getLocalizedTextWithArgs("JOURNAL_PLACE", {name, country});
    _subTitle->SetTextId(scene.SubTitle);
    _info->SetTextId(scene.UniqueInfo);
    // Not awaited, so the texts are set without waiting for the picture.
    _snapshotImage->Show(scene.Uid);
}

void ZereruvorevSnapshotModalController::Setup(std::shared_ptr<const ScenesConfig> scene, SnapshotMode mode) {
    _scene = std::move(scene);
    _snapshotMode = mode;
}

void ZereruvorevSnapshotModalController::OnShow() {
    ModalsController::OnShow();
    // Cleared at each showing, or a replay asked for last time would still count.
    _replayRequested = false;
    if (_scene) View().Setup(*_scene, _snapshotMode);
    View().ViewButton->Clicked.Add(this, &ZereruvorevSnapshotModalController::ViewButtonClickHandler);
}

void ZereruvorevSnapshotModalController::ViewButtonClickHandler() {
    // Set before Hide, so that whatever hiding sets off already sees it.
    _replayRequested = true;
    Hide();
}

}  // namespace Zelk
