#include "core/context/GameHooks.h"
#include "debug/panels/DebugPanelController.h"
#include "engine/app/PlayScript.h"
#include "engine/ui/Label.h"
#include "ui/themes/ThemeablePlacement.h"

// A theme for testers: it marks all places that a theme can dress, each with its name.
namespace Zelk {

class ThemeMark : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnCreate() override {
        if (const auto* place = GetComponentInParent<ThemeablePlacement>())
            GetComponent<engine::Label>()->text = base::ToText(place->Place());
    }
};
DESCRIBE(ThemeMark, BASE(engine::Component));

static void MarkPlaces(bool on) {
    ThemeDefinition::OnTrial =
        on ? engine::Asset<ThemeDefinition>("testers_theme_definition") : engine::Asset<ThemeDefinition>();
    ThemeablePlacement::Themes->OnThemeUnlocked();
}

static void ShowThemesPanel(DebugPanelController& panel) {
    panel.Row("Mark what a theme can dress").Switch(bool(ThemeDefinition::OnTrial), MarkPlaces);
}
DEBUG_PANEL("themes", ShowThemesPanel);

// The script step "themeplaces on", or "off". It outlives a restart.
static void AddThemeStep(IContext&) {
    engine::PlayScript::Add("themeplaces", [](engine::App&, const std::string& word) { MarkPlaces(word != "off"); });
}
GAME_HOOK(PlayerReady, Features, AddThemeStep);

}  // namespace Zelk
