/*
 * Switches the narrative preference in the player's profile from a button that is wired up and
 * hidden when the context arrives.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "player/PlayerProfileLocal.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// For developers: flips the preference "NarrativeEnabled". It stays hidden until somebody switches it on.
class NarrativeEnableButton : public ContextedUiBehaviour {
public:
    DESCRIBED;

private:
    void InitWithContextInternal(IContext& context) override {
        _profile = context.Resolve<PlayerProfileLocal>();
        _button->Clicked.Add(this, &NarrativeEnableButton::SwitchButtonState);
        _button->Owner().SetActive(false);
        UpdateText();
    }
    void SwitchButtonState() {
        _profile->SetNarrativeEnabled(!_profile->IsNarrativeEnabled());
        UpdateText();
    }
    // The label names what a tap will do, not the present state: while narrative is enabled it
    // offers to disable it. It is read back from the profile, so the two agree after each flip.
    void UpdateText() { _buttonText->text = _profile->IsNarrativeEnabled() ? "Disable Narrative" : "Enable Narrative"; }

    base::Ref<engine::Button> _button;
    base::Ref<engine::Label> _buttonText;
    base::Ref<PlayerProfileLocal> _profile;
};
DESCRIBE(NarrativeEnableButton, BASE(ContextedUiBehaviour), FIELD(_button), FIELD(_buttonText));

}  // namespace Zelk
