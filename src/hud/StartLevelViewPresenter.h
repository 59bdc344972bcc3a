/*
 * Declares the window shown before a level, which is filled in parts and reports clicks through
 * events. The nested LevelData carries what the texts depend on, while goals and boosters come as
 * lists of view data.
 */
#pragma once

#include "hud/BoosterButton.h"
#include "hud/GoalResourceItem.h"
#include "player/Location.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// The window before a level, and between two tries: what it asks for, and what may be taken along.
class StartLevelViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct LevelData {
        std::string Name;
        Stage PaletteStage = Stage::Good;
        bool IsRetry = false;
    };
    void SetupLevelData(const LevelData& level);
    void SetupGoals(const std::vector<GoalViewData>& goals);
    void SetupBoosters(const std::vector<BoosterViewData>& boosters);

    base::Event<> PlayButtonClicked;
    // Carries the data of the clicked button, so a listener needs no index.
    base::Event<const BoosterViewData&> BoosterClicked;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Label> _title, _difficulty, _playText, _message;
    base::Ref<engine::SceneObject> _panel, _difficultyPlate;
    // Panel heights that SetupBoosters picks from, with or without the booster part.
    float _heightWithBoosters = 1080, _heightWithout = 800;
    base::Ref<engine::SceneObject> _goals, _boosters, _boostersPart;
    base::Ref<GoalResourceItem> _goalTemplate;
    base::Ref<BoosterButton> _boosterTemplate;
    base::Ref<engine::Button> _play;
    // Kept in the order of the last booster list, and emptied whenever its length changes.
    std::vector<base::Ref<BoosterButton>> _boosterButtons;
};

}  // namespace Zelk
