// The window that shows the player's share, and with whom the pool is shared. The share is paid already.
#include "core/text/TextUtility.h"
#include "engine/ui/Label.h"
#include "events/royale/RoyaleDraw.h"
#include "events/royale/modals/AvatarCrowd.h"
#include "events/royale/modals/RoyaleModalController.h"
#include "events/royale/modals/RoyaleModals.h"
#include "player/IAccountManager.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

class RoyaleEventWinPresenter : public RoyaleModalPresenter {
public:
    DESCRIBED;
    static constexpr int MaxVisualWinnersCount = 12;

    void ShowWin(IContext& context, const RoyaleEventWinViewModel& win) {
        // The count includes the player: with 5 winners the share is worked out for 5, while the
        // text and the crowd speak of the 4 others.
        const int share = RoyaleDraw::PrizePerWinner(win.PrizePoolSize, win.LastRoundWinnersCount);
        const int others = win.LastRoundWinnersCount - 1;
        _prizePoolSize->text = ToCurrency(win.PrizePoolSize);
        _winSize->text = ToCurrency(share) + " <sprite name=icon_coin>";
        _playerAvatar->SetupAvatar(context.Resolve<IAccountManager>()->Profile().Avatar());
        // A sole winner has 0 others, which hides the section.
        _otherPlayersSection->SetActive(others > 0);
        _rewardSharingText->text = TextOf("GameEvent_royal_win_modal_reward_sharing_text", {others});
        // The crowd is capped while the text keeps the full number: 30 winners give 29 in the text
        // and 12 avatars.
        _otherPlayers->Show(context, std::min(others, MaxVisualWinnersCount), 0.6f);
    }

private:
    base::Ref<engine::Label> _prizePoolSize, _winSize, _rewardSharingText;
    base::Ref<engine::SceneObject> _otherPlayersSection;
    base::Ref<AsyncAvatar> _playerAvatar;
    base::Ref<AvatarCrowd> _otherPlayers;
};
DESCRIBE(RoyaleEventWinPresenter, BASE(RoyaleModalPresenter), FIELD(_prizePoolSize), FIELD(_winSize),
         FIELD(_rewardSharingText), FIELD(_otherPlayersSection), FIELD(_playerAvatar), FIELD(_otherPlayers));

class RoyaleEventWinController : public RoyaleModalController {
public:
    // Has to run before the window shows, since OnShow reads the copy kept here.
    void SetWin(const RoyaleEventWinViewModel& win) {
        _win = win;
        SetEventUid(win.Uid);
    }

protected:
    // The view model alone fills this window, so it stays open when the royale is no longer found;
    // the base then merely skips Refresh.
    bool HasSomethingToShow() const override { return true; }
    void OnShow() override {
        RoyaleModalController::OnShow();
        // The static cast checks nothing: the view of this controller must be a
        // RoyaleEventWinPresenter.
        static_cast<RoyaleEventWinPresenter&>(View()).ShowWin(*_services, _win);
    }

private:
    RoyaleEventWinViewModel _win;
};
MODAL(RoyaleEventWinModal, RoyaleEventWinController);

base::Async<ModalEnd> OpenRoyaleWin(IContext& context, const RoyaleEventWinViewModel& win) {
    // The callback holds its own copy of the view model, because a delayed window may be set up
    // after the caller's has gone.
    return context.Resolve<IModalsBuilder>()->Open<RoyaleEventWinController>(
        [win](RoyaleEventWinController& modal) { modal.SetWin(win); }, {ShowMode::Delayed, ModalsTags::RoyaleEvent});
}

}  // namespace Zelk
