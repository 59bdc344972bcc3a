/*
 * Pays gifts first and shows them afterwards, so a window that is never opened or is cut short
 * costs the player nothing. AwardGifts() filters the gifts, grants them together with the caller's
 * mark, and then starts ShowGift(), which opens the wrapped box and, once that is closed, the
 * reward window. TryAwardAdminGifts() is one such caller: it works out what is new by comparing
 * the account's lists with the player's record, and its mark brings that record up to date.
 */
#include "extras/gifts/Gifts.h"

#include "engine/ui/Label.h"
#include "hud/links/GiftDoors.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "protocol/backend/Accounts.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class ClaimGiftModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Setup(const std::string& message) {
        _message->SetLiteral(message.empty() ? Localization->getLocalizedText("CLAIM_GIFT_MESSAGE") : message);
    }

protected:
    void OnCreate() override {
        ModalsViewPresenter::OnCreate();
        _claimButton->Clicked.Add(this, &ClaimGiftModalViewPresenter::OnClaim);
    }
    void OnShow() override { AudioProxy::PlaySound("ClaimPopupAppearing"); }

private:
    // Claiming pays nothing. It closes the box as the close button does, and ShowGift(), which
    // waits for that, goes on to the contents.
    void OnClaim() {
        AudioProxy::PlaySound("CollectReward");
        OnCloseButtonClick();
    }

    base::Ref<engine::Button> _claimButton;
    base::Ref<engine::Label> _message;
};
DESCRIBE(ClaimGiftModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_claimButton), FIELD(_message));

// The box, still wrapped, and a few words.
class ClaimGiftModalController : public BaseModalsController<ClaimGiftModalViewPresenter> {
public:
    void SetMessage(std::string message) { _message = std::move(message); }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        View().Setup(_message);
    }

private:
    std::string _message;
};
MODAL(ClaimGift, ClaimGiftModalController);

// Takes the gift and the look by value, because it goes on after AwardGifts() has returned. The
// context is a reference and must live until the windows are through.
static base::Async<> ShowGift(IContext& context, Granted gift, GiftModalOptions look) {
    const auto box = context.Resolve<IModalsBuilder>()->Open<ClaimGiftModalController>(
        [message = look.Message](auto& modal) { modal.SetMessage(message); }, {.mode = look.ShowMode});
    const ModalEnd end = co_await box;
    // Any other end skips the reward window; the gift itself has been granted before.
    if (end != ModalEnd::Closed) co_return;

    // The window looks its texts up, and "GIFT_OWN_WORDS" is nothing but its argument.
    const auto idFor = [](const std::string& words) { return words.empty() ? "" : "GIFT_OWN_WORDS"; };
    context.Resolve<IRewardPresenter>()->Show(gift, {.TitleText = idFor(look.Title),
                                                     .TitleTextLocParams = {engine::Label::Literal(look.Title)},
                                                     .SubtitleText = idFor(look.Subtitle),
                                                     .SubtitleTextLocParams = {engine::Label::Literal(look.Subtitle)},
                                                     .ViewOverride = RewardViewOverride{.IgnoreAnimation = true},
                                                     .Mode = ShowMode::Immediate});
}

void FilterGifts(IContext& context, RewardDict& gifts) {
    // Goes through a copy, as erasing from the dictionary that is being walked would break the
    // loop.
    for (const auto& [key, amount] : RewardDict(gifts)) {
        const GiftScore* score = base::Registry<GiftScore>::Find(key);
        // Keys outside GiftScoreKeys are never homeless. One of them stays if a score is
        // registered for it and can take points now.
        const bool isHomeless = std::ranges::count(GiftScoreKeys, key) > 0 && !(score && score->canTake(context));
        if (amount < 1 || isHomeless) gifts.erase(key);
    }
}

void AwardGifts(IContext& context, RewardDict gifts, const GiftSource& source, const RewardMark& mark,
                GiftModalOptions look) {
    FilterGifts(context, gifts);
    Transaction reward;
    reward.Earn(gifts).AddTag(source.Tag).SetAnalyticsData(source.Category, source.Family, source.Item);
    // The mark is asked before any points are added, so a gift that the mark refuses adds none. It
    // is also asked when the filter has left nothing, which lets such a gift be recorded without a
    // window.
    const Granted gift = context.Resolve<Rewards>()->Grant(reward, [&] {
        if (!mark()) return false;
        for (const auto& [key, amount] : gifts) {
            if (const GiftScore* score = base::Registry<GiftScore>::Find(key)) score->add(context, amount);
        }
        return true;
    });
    if (gift && !gifts.empty()) ShowGift(context, gift, std::move(look));
}

// The totals tell what is new, and are all that older servers tell. Only a server that was put back to a copy no longer
// knows the last gift of those that the save has had; then each counts for itself.
static RewardDict NewAdminGifts(const IAccountManager& account, const PBGame::PBPlayer& player) {
    const auto& had = player.AdminGiftIds;
    const auto& list = account.LastAdminGiftList();
    RewardDict gifts;
    if (had.empty() || list.empty() || std::ranges::count(list, had.back(), &BCAdminGift::Id) > 0) {
        for (const auto& [key, total] : account.LastAdminGifts()) {
            const int* before = player.AdminGifts.Find(key);
            // With a total of 500 and 300 in the record, 200 are new. A total that is equal or
            // lower gives nothing, so a negative amount cannot arise here.
            if (total > (before ? *before : 0)) gifts[key] = total - (before ? *before : 0);
        }
    } else {
        for (const BCAdminGift& gift : list) {
            // Several new gifts of one name add up: 50 and 70 give 120.
            if (std::ranges::count(had, gift.Id) == 0) gifts[gift.Name] += gift.Amount;
        }
    }
    return gifts;
}

bool TryAwardAdminGifts(IContext& context) {
    const auto account = context.Resolve<IAccountManager>();
    auto& player = context.Resolve<IPlayerManager>()->Player()->PlayerDO();
    const RewardDict gifts = NewAdminGifts(*account, player);
    if (gifts.empty()) return false;
    // The mark refers to locals of this method, so it must not be kept beyond the call.
    AwardGifts(context, gifts, {TransactionTag::AdminGift, "admin_gift"}, [&] {
        // The totals are taken over even when single gifts were counted, so the next comparison
        // starts from what the server says now.
        player.AdminGifts = account->LastAdminGifts();
        for (const BCAdminGift& gift : account->LastAdminGiftList()) {
            // Erased and put at the end, so that no id is there twice and the record ends with the
            // list's last gift, which NewAdminGifts() looks for.
            std::erase(player.AdminGiftIds, gift.Id);
            player.AdminGiftIds.push_back(gift.Id);
        }
        return true;
    });
    return true;
}

}  // namespace Zelk
