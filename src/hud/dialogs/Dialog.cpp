/*
 * Turns a dialog's uid into a modal window that plays its phrases. DialogUtility::Show checks the
 * uid against the config, sorts a copy of the phrases and opens the modal; the controller holds
 * them until OnShow hands them to the view. The ShowDialog action goes the same way, with its tag
 * and mode read from the action's parameters.
 */
#include "hud/dialogs/Dialog.h"

#include "config/IConfig.h"
#include "config/tables/Dialogs.h"
#include "hud/dialogs/DialogModalViewPresenter.h"
#include "logic/actions/SimpleAction.h"
#include "ui/modals/IModalsBuilder.h"

#include <algorithm>

namespace Zelk {

namespace {

class DialogModalController : public BaseModalsController<DialogModalViewPresenter> {
public:
    void SetupDialog(DialogModalSetupParams params, std::vector<PBConfig::Phrase> phrases) {
        _params = std::move(params);
        _phrases = std::move(phrases);
    }
    int DisplayPriority() const override { return -200; }

private:
    void OnShow() override {
        ModalsController::OnShow();
        View().SetupDialog(_params, std::exchange(_phrases, {}));
    }

    DialogModalSetupParams _params{""};
    std::vector<PBConfig::Phrase> _phrases;
};
MODAL(DialogModal, DialogModalController);

base::Async<> ShowDialogAction(IContext& context, ActionParams params) {
    const std::string tag = params.Or("tag").empty() ? ModalsTags::Quest : params.Or("tag");
    const ShowMode mode = params.IsImmediate() ? ShowMode::Immediate : ShowMode::Delayed;
    const auto dialog = DialogUtility::Show(context, DialogModalSetupParams(params.Or("dialogUid")), mode, tag);
    co_await dialog;
}
NAMED_ACTION("ShowDialog", ShowDialogAction);

}  // namespace

bool DialogModalSetupParams::Equals(const ModalSetupParamsBase& other) const {
    // Only the uid counts: two requests for one dialog with different events or leagues are still
    // equal. Params of another kind make the cast null, and so unequal.
    const auto* dialog = dynamic_cast<const DialogModalSetupParams*>(&other);
    return dialog && dialog->DialogUid == DialogUid;
}

bool DialogUtility::IsValid(const IConfig& config, std::string_view dialogUid) {
    const auto row = config.Get<NarrativeDialogConfig>(dialogUid);
    return row && !row->Dialog.empty();
}

base::Async<ModalEnd> DialogUtility::Show(IContext& context, DialogModalSetupParams params, ShowMode mode,
                                          std::string tag) {
    const auto config = context.Resolve<IConfig>();
    // Without this check the lookup below could dereference a missing row.
    if (!IsValid(*config, params.DialogUid)) co_return ModalEnd::Dropped;
    auto phrases = config->Get<NarrativeDialogConfig>(params.DialogUid)->Dialog;
    // Phrases with equal Order keep their config order. The sort works on a copy, so the config
    // stays as it was.
    std::ranges::stable_sort(phrases, {}, &PBConfig::Phrase::Order);
    const auto shown = context.Resolve<IModalsBuilder>()->Open<DialogModalController>(
        [params, phrases](auto& modal) { modal.SetupDialog(params, phrases); },
        {.mode = mode, .tag = tag, .params = std::make_shared<DialogModalSetupParams>(params)});
    co_return co_await shown;
}

}  // namespace Zelk
