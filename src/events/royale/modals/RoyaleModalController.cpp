/*
 * Opens the windows of a royale and gives them a common start. The opener's callback hands over
 * the uid; when the window shows, its main button is wired and its view is filled from the royale
 * which that uid finds.
 */
#include "events/royale/modals/RoyaleModalController.h"

#include "core/text/ILocalizationManager.h"
#include "events/royale/modals/RoyaleModals.h"
#include "ui/modals/ModalSequences.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

DESCRIBE(RoyaleModalPresenter, BASE(ModalsViewPresenter), FIELD(_mainButton));

base::Async<ModalEnd> OpenRoyaleWindow(IContext& context, ModalsType type, const std::string& uid, ShowMode mode) {
    return context.Resolve<IModalsBuilder>()->Open<RoyaleModalController>(
        [uid](RoyaleModalController& modal) { modal.SetEventUid(uid); },
        {mode, ModalsTags::RoyaleEvent, About(uid), type});
}

std::string RoyaleModalPresenter::TextOf(const std::string& textId,
                                         const std::vector<base::FormatArgument>& arguments) const {
    return Localization->getLocalizedTextWithArgs(textId, arguments);
}

void RoyaleModalController::OnShow() {
    ModalsController::OnShow();
    View().MainButton().Clicked.Add(this, &RoyaleModalController::OnMainButton);
    // A subclass may say yes without a royale, as the win window does, so the pointer is still
    // tested before Refresh.
    if (!HasSomethingToShow()) {
        // Hiding is posted so that the OnShow under way, overrides included, can finish first.
        base::Post([self = base::Ref(this)] {
            if (self) self->Hide();
        });
    } else if (const RoyaleEvent* royale = Royale()) {
        View().Refresh(*_services, *royale);
    }
}

}  // namespace Zelk
