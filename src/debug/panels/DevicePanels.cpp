/*
 * Draws two debug panels for settings and hardware of the device: switches bound to the local
 * player profile, and a form that runs the vibration motor with typed values or an impact preset.
 * Both functions get their service from the panel, and the callbacks hold on to it for later
 * presses.
 */
#include "core/device/IVibrationsWrapper.h"
#include "debug/panels/DebugPanelController.h"
#include "player/PlayerProfileLocal.h"
#include "services/device/MMVibrationsWrapper.h"

namespace Zelk {

static void ShowTutorialPanel(DebugPanelController& panel) {
    const auto profile = panel.Service<PlayerProfileLocal>();
    panel.Row("Tutorial").Switch(profile->IsTutorialEnabled(), [profile](bool on) { profile->SetTutorialEnabled(on); });
    panel.Row("Narrative").Switch(profile->IsNarrativeEnabled(), [profile](bool on) {
        profile->SetNarrativeEnabled(on);
    });
}
DEBUG_PANEL("tutorial", ShowTutorialPanel);

static void ShowVibrationsPanel(DebugPanelController& panel) {
    const auto motor = panel.Service<MMVibrationsWrapper>();
    const TypedText duration = panel.Row("Milliseconds").Field("200"), amplitude = panel.Row("Amplitude").Field("128");
    panel.Row().Button("Vibrate", [motor, duration, amplitude] {
        // What is tested is whether a number could be read, so a typed 0 still reaches the motor,
        // while other text does nothing.
        if (duration.Number() && amplitude.Number()) motor->Vibrate(*duration.Number(), *amplitude.Number());
    });
    DebugRow impacts = panel.Row();
    for (const ImpactPreset preset :
         {ImpactPreset::LightImpact, ImpactPreset::MediumImpact, ImpactPreset::HeavyImpact}) {
        impacts.Button(base::ToText(preset), [motor, preset] { motor->PlayHaptic(preset); });
    }
}
DEBUG_PANEL("vibrations", ShowVibrationsPanel);

}  // namespace Zelk
