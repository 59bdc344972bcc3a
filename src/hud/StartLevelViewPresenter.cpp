/*
 * Fills the window shown before a level from three separate calls: texts, goals and boosters. Each
 * call replaces what it showed before, so they can be repeated on an open window. Clicks are
 * passed on as PlayButtonClicked and BoosterClicked, and the window does not act on them itself.
 */
#include "hud/StartLevelViewPresenter.h"

#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(StartLevelViewPresenter, BASE(ModalsViewPresenter), FIELD(_panel), FIELD(_heightWithBoosters),
         FIELD(_heightWithout), FIELD(_title), FIELD(_difficulty), FIELD(_difficultyPlate), FIELD(_playText),
         FIELD(_message), FIELD(_goals), FIELD(_boosters), FIELD(_boostersPart), FIELD(_goalTemplate),
         FIELD(_boosterTemplate), FIELD(_play));

void StartLevelViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _play->Clicked.Add(this, [this] { PlayButtonClicked(); });
}

void StartLevelViewPresenter::SetupLevelData(const LevelData& level) {
    const auto text = [this](const char* id) { return Localization->getLocalizedText(id); };
    _title->text = Localization->getLocalizedTextWithArgs("START_LEVEL_TITLE", {level.Name});
    _difficultyPlate->SetActive(level.PaletteStage != Stage::Good);
    // Best reads as hard and the other stages as very hard. For Good the text is written too, but
    // the plate was just hidden.
    _difficulty->text = text(level.PaletteStage == Stage::Best ? "LEVEL_HARD" : "LEVEL_VERY_HARD");
    _playText->text = text(level.IsRetry ? "BETTER_TRY_NEXT_TIME" : "START_LEVEL_AD_REWARD_BUTTON_TITLE");
    _message->text = text(level.IsRetry ? "LEVEL_RETRY_MESSAGE" : "LEVEL_GOALS_TITLE");
}

void StartLevelViewPresenter::SetupGoals(const std::vector<GoalViewData>& goals) {
    _goals->DestroyChildren();
    for (const auto& goal : goals) engine::Clone(*_goalTemplate, _goals.Get()).Init(goal);
}

void StartLevelViewPresenter::SetupBoosters(const std::vector<BoosterViewData>& boosters) {
    _boostersPart->SetActive(!boosters.empty());
    // The width is kept; just the height follows whether there are boosters to show.
    _panel->Rect()->SetSizeDelta(
        {_panel->Rect()->SizeDelta().x, boosters.empty() ? _heightWithout : _heightWithBoosters});
    // With an unchanged number the buttons are reused along with their click handlers, and the
    // loop at the end merely gives them new data. Another number rebuilds them all.
    if (_boosterButtons.size() != boosters.size()) {
        _boosters->DestroyChildren();
        _boosterButtons.clear();
        for (size_t i = 0; i < boosters.size(); i++) {
            auto& button = engine::Clone(*_boosterTemplate, _boosters.Get());
            button.Clicked.Add(this, [this](const BoosterViewData& booster) { BoosterClicked(booster); });
            _boosterButtons.emplace_back(&button);
        }
    }
    // By now there is one button for each booster, so the same index fits both lists.
    for (size_t i = 0; i < boosters.size(); i++) _boosterButtons[i]->Show(boosters[i]);
}

}  // namespace Zelk
