#pragma once

#include "store/pals/FurryPalsManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class LocalizedText;

class AnimalRewardModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Refresh(const FurryPal& pal, const std::string& levelName);  // without a level it does not say where it hides

protected:
    void OnContextInitialized(IContext& context) override;

private:
    base::Ref<engine::Button> _okayButton;
    base::Ref<LocalizedText> _animalNameText, _descText;
    base::Ref<engine::SceneObject> _animalHolder;
};

// The pal that has just arrived says hello.
class AnimalRewardModalController : public BaseModalsController<AnimalRewardModalViewPresenter> {
public:
    void Setup(const FurryPal& pal, std::string nextAnimalLevelUid);
    using ModalsController::Setup;
    int DisplayPriority() const override { return 1200; }

protected:
    void OnShow() override;
    void PlayOpeningSound() override;

private:
    std::optional<FurryPal> _pal;
    std::string _levelUid;
};

}  // namespace Zelk
