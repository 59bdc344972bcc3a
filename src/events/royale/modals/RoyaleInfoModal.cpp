// The rules of a royale, over the window of its round.
#include "core/text/TextUtility.h"
#include "engine/ui/Label.h"
#include "events/royale/modals/RoyaleModalController.h"

namespace Zelk {

// Copies the figures of a royale into labels and keeps nothing between calls, so Refresh can run
// again at any time. The window needs no controller of its own and uses RoyaleModalController
// directly.
class RoyaleEventInfoPresenter : public RoyaleModalPresenter {
public:
    DESCRIBED;
    void Refresh(IContext&, const RoyaleEvent& royale) override {
        _eventNameText->text = royale.MainTitle();
        // The size of the whole round, not the number still in it.
        _playersCountText->text = TextOf("GameEvent_royal_info_players_count", {royale.TotalPlayers()});
        _challengeText->text = TextOf("GameEvent_royale_challenge_text");
        _prizePoolText->text = ToCurrency(royale.PrizePoolSize());
        // The prize goes in as a plain number here, whereas the label above gets it through
        // ToCurrency.
        _winDescriptionText->text = TextOf("GameEvent_royal_info_win_your_share", {royale.PrizePoolSize()});
    }

private:
    base::Ref<engine::Label> _eventNameText, _playersCountText, _challengeText, _prizePoolText, _winDescriptionText;
};
DESCRIBE(RoyaleEventInfoPresenter, BASE(RoyaleModalPresenter), FIELD(_eventNameText), FIELD(_playersCountText),
         FIELD(_challengeText), FIELD(_prizePoolText), FIELD(_winDescriptionText));

MODAL(RoyaleEventInfoModal, RoyaleModalController);

}  // namespace Zelk
