#pragma once

#include "engine/ui/Image.h"
#include "hud/dialogs/CustomMessageManager.h"
#include "hud/dialogs/Dialog.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// Plays a dialog phrase by phrase, and closes itself. A tap anywhere hurries a phrase or goes on to the next; the close
// button skips the rest.
class DialogModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void SetupDialog(const DialogModalSetupParams& params, std::vector<PBConfig::Phrase> phrases);

protected:
    void OnCreate() override;
    void OnContextInitialized(IContext& context) override { _services = &context; }

private:
    void Click() { _clicked = true; }
    void RefreshHeader(const DialogModalSetupParams& params);
    base::Async<> Play(DialogModalSetupParams params, std::vector<PBConfig::Phrase> phrases);
    engine::SceneObject* Character(const std::string& viewName);  // null, and logged, if there is no such view

    base::Ref<CustomMessageManager> _messageManager;
    base::Ref<engine::Button> _okButton;
    base::Ref<engine::SceneObject> _dialogHeader;
    base::Ref<engine::Image> _headerPicture;
    base::Ref<LocalizedText> _headerTitle, _headerSubTitle;
    // So that the second tap of a hasty player does not take away a phrase that he has not read.
    float _timeOfNonSkippableRangeWithoutSkippingIntro = 0.3f, _timeOfNonSkippableRangeWithSkippingIntro = 0.7f;

    base::Ref<IContext> _services;
    base::OrderedMap<std::string, base::Ref<engine::SceneObject>> _characters;  // by their views
    bool _clicked = false;
};

}  // namespace Zelk
