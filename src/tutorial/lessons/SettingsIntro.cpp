#include "engine/scene/Scene.h"
#include "level/LevelScreenView.h"
#include "tutorial/lessons/Match3Tutorial.h"

namespace Zelk {

// In the middle of a level: where the music can be turned off.
static base::Async<> SettingsIntroTutorial(TutorialStep& step) {
    co_await BoardAtRest(step);
    const base::Hold alone = step.HoldBack(TutorialHold::Map);
    co_await step.Say("TUTORIAL_SETTINGS");
    engine::Scene::Current().FindComponent<LevelScreenView>()->MenuClicked();
    const auto hand = step.PointAt(
        {.element = "level_sound", .text = "TUTORIAL_SETTINGS_SOUND", .alsoLifted = {"level_music"}, .delay = 0.7f});
    co_await hand;
}
TUTORIAL_STEP("SettingsIntro", SettingsIntroTutorial);

}  // namespace Zelk
