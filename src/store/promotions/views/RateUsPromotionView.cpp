/*
 * Sorts players by their answer. The review flow is requested as soon as the window is set up, and
 * _hasTicket keeps the outcome until the positive button uses it. That button starts a coroutine
 * which launches the review or opens the store page, then hides the window. The other two share
 * Complain, which logs, marks and hides before the help desk takes over.
 */
#include "core/analytics/Analytics.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/device/IUrlOpener.h"
#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "services/store/InAppReview.h"
#include "store/promotions/views/PromotionView.h"

namespace Zelk {

// Asks whether the player likes the game, and leads to the store's review, to the help centre, or to a ticket.
class RateUsPromotionView : public PromotionView {
public:
    DESCRIBED;

protected:
    bool OnSetup() override {
        _positiveButton->Clicked.Add(this, &RateUsPromotionView::PositiveButtonHandler);
        _neutralButton->Clicked.Add(this, [this] { Complain("confused").ShowHelpCenter(); });
        _negativeButton->Clicked.Add(this, [this] { Complain("not_happy").CreateTicket(); });
        RequestReviewFlow();
        return true;
    }

private:
    // Now, so that the ticket is there when the player answers.
    base::Async<> RequestReviewFlow() {
        const ReviewErrorCode error = co_await InAppReview::RequestReviewFlow();
        _hasTicket = error == ReviewErrorCode::NoError;
        // A failed request is logged and the window stays usable: Review then takes the store page
        // instead.
        if (!_hasTicket) BDebug::LogError(LogCat::General, "{}", base::ToText(error));
    }

    void PositiveButtonHandler() {
        // A tap while a review is still under way is ignored, so neither the event nor the review
        // happens twice.
        if (!_reviewing.IsDone()) return;
        Analytics::LogEvent(PositiveRateEvent());
        LogTapEvent();
        // Marked before the review begins, so the answer counts whatever comes of the review.
        MarkAsInteracted();
        _reviewing = Review();
    }

    base::Async<> Review() {
        // The ticket is good for one launch. Without one, or if the launch fails, the store page
        // opens.
        if (std::exchange(_hasTicket, false)) {
            const ReviewErrorCode error = co_await InAppReview::LaunchReviewFlow(*_services);
            if (error != ReviewErrorCode::NoError) OpenStorePage(base::ToText(error));
        } else {
            OpenStorePage("Couldn't load review flow, invoking fallback behaviour via direct link");
        }
        co_await base::NextFrame();
        Hide();
    }

    void OpenStorePage(const std::string& reason) const {
        BDebug::LogError(LogCat::General, "{}", reason);
        // The id is appended as it is, so _storePage has to end exactly where the id begins.
        _services->Resolve<IUrlOpener>()->OpenUrl(_storePage + PlatformUtil::Facts().appIdentifier);
    }

    // Hides the window before it returns the help desk, so the caller opens the help centre or the
    // ticket after the window was told to close.
    HelpDeskManager& Complain(std::string_view rate) {
        Analytics::LogEvent(NegativeRateEvent(rate));
        MarkAsInteracted();
        Hide();
        return *_services->Resolve<HelpDeskManager>();
    }

    base::Ref<engine::Button> _positiveButton, _neutralButton, _negativeButton;
    std::string _storePage;  // the app's id follows
    bool _hasTicket = false;
    base::Async<> _reviewing;
};
DESCRIBE(RateUsPromotionView, BASE(PromotionView), FIELD(_positiveButton), FIELD(_neutralButton),
         FIELD(_negativeButton), FIELD(_storePage));

}  // namespace Zelk
