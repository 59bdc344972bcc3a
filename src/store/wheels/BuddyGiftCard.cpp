/*
 * Shows one gift card from two sides: the winner may share it as a link, and a friend who follows
 * such a link may accept its goods. Both sides open the same window around a shared
 * GiftCardShowing. The controller writes the outcome into it and drops its own pointer on hiding,
 * while the caller that waits for the window keeps another and reads the outcome afterwards. A
 * showing without an answer leaves the gift unsettled, so it can be offered again.
 */
#include "store/wheels/BuddyGiftCard.h"

#include "config/IConfig.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "hud/links/GiftDoors.h"
#include "hud/rewards/IRewardPresenter.h"
#include "player/IAccountManager.h"
#include "player/wallet/TransactionTag.h"
#include "services/sharing/FirebaseManager.h"
#include "store/purchases/IapManager.h"
#include "store/wheels/GachaClaimModal.h"
#include "store/wheels/GachaManager.h"
#include "store/wheels/PrizeViews.h"
#include "store/widgets/PackContents.h"
#include "store/widgets/ProductPicture.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/AskServer.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// One showing of a card: to be sent if it has a prize, otherwise received.
struct GiftCardShowing {
    std::shared_ptr<const IAPStoreMarketItemConfig> product;
    // Its presence alone decides the side: OfferToSendGiftCard fills it, Receive leaves it empty.
    std::optional<Prize> prize = {};
    BuddyGift gift = {};
    RewardMark mark = {};
    std::string sentTime = {};  // of the first tap on Send
    // Set by a decision to send, accept or refuse, and also when the product is missing. False
    // means that the window went away without one.
    bool isAnswered = false;
    // Filled by Accept alone, and read by Receive to show the reward.
    Granted granted = {};
};

class BuddyGiftCardViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    // Setup has to run first, since it hides the title holders of both sides and the chosen one is
    // switched on after it.
    void SetupInSendMode(const IAPStoreMarketItemConfig& product, const Prize& prize, const IConfig& config) {
        Setup(product, "BUDDY_GIFT_CARD_SEND_");
        ShowPrizeIn(*_prizeHolder, prize.Kept(), config);
        _rewardTitle->SetTextId("BUDDY_GIFT_CARD_SEND_REWARD_TITLE");
        _sendTitleHolder->SetActive(true);
    }
    void SetupInReceiveMode(const IAPStoreMarketItemConfig& product, const BuddyGift& gift, const std::string& price) {
        Setup(product, "BUDDY_GIFT_CARD_RECEIVE_");
        // The name comes from another player's profile and is no text id, so it goes through
        // Literal before it is put into the sentence.
        const std::string name = engine::Label::Literal(gift.senderName);
        _receiveTitleHolder->SetActive(true);
        _receiveTitle->SetTextId("BUDDY_GIFT_CARD_RECEIVE_FROM", {std::string_view(name)});
        _asyncAvatar->SetupAvatar(gift.senderAvatar);
        // Without a known price the line is cleared, rather than shown with a gap.
        price.empty() ? _worth->ClearText()
                      : _worth->SetTextId("BUDDY_GIFT_CARD_RECEIVE_REWARD_TITLE", {std::string_view(price)});
    }
    // It says what the player gives up, and asks again.
    void ShowInfoPanel(bool isShown) { _infoPanelHolder->SetActive(isShown); }

    base::Ref<engine::Button> _actionButton, _infoRejectButton;
    // Raised instead of closing: the close button leaves it to the controller whether the window
    // hides or asks again.
    base::Event<> TriedToReject;

protected:
    void OnCreate() override {
        ModalsViewPresenter::OnCreate();
        _infoAcceptButton->Clicked.Add(this, [this] { ShowInfoPanel(false); });
    }
    void OnShow() override { AudioProxy::PlaySound("EntityStatusModal_Congratulations"); }
    void OnCloseButton() override { TriedToReject(); }

private:
    // The ids of each side's texts begin so.
    void Setup(const IAPStoreMarketItemConfig& product, const std::string& side) {
        const std::string name = Localization->getLocalizedText(product.Name);
        _title->SetTextId(side + "TOP_TITLE");
        _rewardSubtitle->SetTextId(side + "REWARD_SUBTITLE", {std::string_view(name)});
        _descriptionTitle->SetTextId(side + "DESCRIPTION");
        _buttonTitle->SetTextId(side + "BUTTON_TITLE");
        _infoDescription->SetTextId(side + "INFO_DESC");
        _picture->Show(product.Icon, product.IconPrefab);
        _rewardView->Show(GoodsOf(product));
        _sendTitleHolder->SetActive(false);
        _receiveTitleHolder->SetActive(false);
        ShowInfoPanel(false);
    }

    base::Ref<LocalizedText> _title, _receiveTitle, _rewardTitle, _worth, _rewardSubtitle, _descriptionTitle,
        _buttonTitle, _infoDescription;
    base::Ref<engine::SceneObject> _sendTitleHolder, _receiveTitleHolder, _prizeHolder, _infoPanelHolder;
    base::Ref<ProductPicture> _picture;
    base::Ref<PackContents> _rewardView;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Button> _infoAcceptButton;
};
DESCRIBE(BuddyGiftCardViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_receiveTitle),
         FIELD(_rewardTitle), FIELD(_worth), FIELD(_rewardSubtitle), FIELD(_descriptionTitle), FIELD(_buttonTitle),
         FIELD(_infoDescription), FIELD(_sendTitleHolder), FIELD(_receiveTitleHolder), FIELD(_prizeHolder),
         FIELD(_infoPanelHolder), FIELD(_picture), FIELD(_rewardView), FIELD(_asyncAvatar), FIELD(_actionButton),
         FIELD(_infoAcceptButton), FIELD(_infoRejectButton));

// Works on a showing from OnShow to OnHide. Each tap handler checks the pointer first, because it
// is empty once the window has hidden.
class BuddyGiftCardController : public BaseModalsController<BuddyGiftCardViewPresenter> {
public:
    void SetShowing(std::shared_ptr<GiftCardShowing> showing) { _showing = std::move(showing); }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        if (!_showing) return;
        View()._actionButton->Clicked.Add(this, &BuddyGiftCardController::OnAction);
        View()._infoRejectButton->Clicked.Add(this, &BuddyGiftCardController::Decline);
        View().TriedToReject.Add(this, &BuddyGiftCardController::OnReject);
        const IAPStoreMarketItemConfig& product = *_showing->product;
        if (_showing->prize) return View().SetupInSendMode(product, *_showing->prize, *_services->Resolve<IConfig>());
        // The price is the shop's own localized string, and stays empty if the shop does not know
        // the product.
        const ProductData* sold = _services->Resolve<IapManager>()->GetPurchasableItemByConfigId(product.Uid);
        View().SetupInReceiveMode(product, _showing->gift, sold ? sold->LocalizedPriceString : "");
        AudioProxy::PlaySound("Placeables_Accordion");
    }
    // A share that is still under way then finds that its showing is no longer the current one.
    void OnHide() override { _showing.reset(); }

private:
    void OnAction() {
        if (!_showing) return;
        if (!_showing->prize) return Accept();
        // One share at a time: further taps are ignored until the last one has ended.
        if (_sharing.IsDone()) _sharing = Send(_showing);
    }

    // Without an answer, or if the player changes his mind, the card stays for another try.
    base::Async<> Send(std::shared_ptr<GiftCardShowing> showing) {
        const auto texts = _services->Resolve<ILocalizationManager>();
        const Profile& sender = _services->Resolve<IAccountManager>()->Profile();
        // Noted before the share begins, so that a later close counts the gift as possibly sent,
        // even if no answer has come.
        showing->sentTime = _services->Resolve<GachaManager>()->NoteSending(showing->product->Uid);
        const BuddyGiftLink gift{.sentTime = showing->sentTime,
                                 .giftIapUid = showing->product->Uid,
                                 .title = texts->getLocalizedText("NOTIFICATION_SOCIAL_TITLE_GIFT_RECEIVED"),
                                 .message = texts->getLocalizedText("BUDDY_GIFT_CARD_SHARE_TEXT"),
                                 .name = sender.Name(),
                                 .avatar = sender.Avatar(),
                                 .country = sender.Country()};
        const auto share = AskServer(*this, _services, [links = _services->Resolve<FirebaseManager>(), gift] {
            return links->ShareBuddyGiftLink(gift);
        });
        const std::optional<bool> isShared = co_await share;
        // No answer and a refusal both leave the card open. After the wait the window may be gone
        // or hold another showing, and only the one that began this share may be finished.
        if (isShared.value_or(false) && showing == _showing) Finish("sent");
    }

    void Accept() {
        Transaction goods;
        goods.Earn(GoodsOf(*_showing->product)).AddTag(TransactionTag::BuddyCard);
        goods.SetAnalyticsData("share", "buddy_gift_card", "receive_buddy_gift_card");
        // The result is kept in the showing, because Receive presents the reward only after the
        // window has closed.
        _showing->granted = _services->Resolve<Rewards>()->Grant(goods, _showing->mark);
        Finish("accepted");
    }

    void OnReject() {
        if (!_showing) return;
        AudioProxy::PlaySound("GenericButtonTap");
        // An untried gift asks for confirmation first. After a tap on Send the link may be out
        // already, so the card closes as answered, without an analytics event. A received card has
        // no sentTime, so closing it brings up the panel each time.
        _showing->sentTime.empty() ? View().ShowInfoPanel(true) : Finish(nullptr);
    }
    void Decline() {
        if (_showing) Finish(_showing->prize ? "rejected_to_send" : "rejected_to_receive");
    }

    void Finish(const char* analyticsFamily) {
        if (analyticsFamily) LogInteraction("buddy_gift_card", analyticsFamily);
        // Has to precede Hide, since OnHide drops the showing.
        _showing->isAnswered = true;
        Hide();
    }

    std::shared_ptr<GiftCardShowing> _showing;
    base::Async<> _sharing;
};
MODAL(BuddyGiftCard, BuddyGiftCardController);

static base::Async<ModalEnd> OpenGiftCard(IContext& context, std::shared_ptr<GiftCardShowing> showing, ShowMode mode) {
    // Counts as answered, so a gift whose product is gone does not come back: the sender's card is
    // settled, and Receive returns true.
    if (!showing->product) {
        BDebug::LogError(LogCat::Gacha, "Missing pack config provided");
        showing->isAnswered = true;
        co_return ModalEnd::Closed;
    }
    auto window = context.Resolve<IModalsBuilder>()->Open<BuddyGiftCardController>(
        [showing](auto& card) { card.SetShowing(showing); }, {.mode = mode, .tag = "Iap"});
    co_return co_await window;
}

base::Async<> OfferToSendGiftCard(IContext& context) {
    const base::Ref services(&context);
    const auto manager = context.Resolve<GachaManager>();
    const auto prize = manager->NextGiftCard();
    if (!prize) co_return;
    const auto product = context.Resolve<IConfig>()->Get<IAPStoreMarketItemConfig>(prize->ExtraUid);
    const auto showing = std::make_shared<GiftCardShowing>(GiftCardShowing{product, prize});
    auto window = OpenGiftCard(context, showing, ShowMode::Immediate);
    co_await window;
    if (!showing->isAnswered || !services) co_return;  // it comes back as a pop-up
    // Reached for a sent and for a refused card alike. What the winner keeps is shown either way.
    manager->SettleGiftCard(prize->ExtraUid);
    auto claim = ShowGachaClaimModal(context, prize->Kept(), GachaType::FreeSpin);
    co_await claim;
}

// The friend's side, to which a link leads.
class BuddyGiftCards : public base::Service, public IContextInitializable, public IBuddyGiftCards {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    base::Async<bool> Receive(BuddyGift gift, RewardMark mark) override {
        const auto product = _context->Resolve<IConfig>()->Get<IAPStoreMarketItemConfig>(gift.iapUid);
        const auto showing = std::make_shared<GiftCardShowing>(GiftCardShowing{product, std::nullopt, gift, mark});
        auto card = OpenGiftCard(*_context, showing, ShowMode::Delayed);
        co_await card;
        // A refused card or one without a product has nothing granted, so product is not null
        // inside.
        if (showing->granted && _context) {
            _context->Resolve<IRewardPresenter>()->Show(
                showing->granted, {.SubtitleText = "BUDDY_GIFT_CARD_REWARD_SCREEN_TITLE",
                                   .SubtitleTextLocParams = {engine::Label::Literal(gift.senderName)},
                                   .ViewOverride = RewardViewOverride{product->Icon, product->IconPrefab},
                                   .Mode = ShowMode::Immediate});
        }
        // True when the gift is dealt with, even by refusal; false if the window went without an
        // answer.
        co_return showing->isAnswered;
    }

private:
    base::Ref<IContext> _context;
};
SERVICE(BuddyGiftCards, IBuddyGiftCards).After("GachaManager");

}  // namespace Zelk
