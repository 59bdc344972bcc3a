/*
 * Fills the rows for life requests, shared purchases, event nudges and announcements, and carries
 * out what their buttons ask for. OnCreate connects a button once, and Show fills the row from
 * Message(); purchases and nudges ignore updates. A handler whose row has served its purpose
 * raises UsedUp, on which the list removes the row. The handlers that wait for an action mark
 * their button as waiting first, which also has to hold while updates arrive in between.
 */
#include "social/chat/messages/Cards.h"

#include "config/IConfig.h"
#include "config/tables/Store.h"
#include "engine/scene/Template.h"
#include "hud/social/IRunningTeamEvent.h"
#include "social/chat/messages/MessageTexts.h"
#include "social/teams/SocialNotices.h"
#include "social/teams/TeamRewards.h"
#include "ui/buttons/ButtonStates.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/progress/ProgressBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// --- A call for lives

DESCRIBE(AskForLivesView, BASE(MessageView), FIELD(_playerName), FIELD(_avatar), FIELD(_progress), FIELD(_heart),
         FIELD(_helpButton));

int AskForLivesView::GetLivesProgress(const ChatMessage& message) {
    // More helps than needed may be stored; the cap keeps the progress within the bar.
    return std::min(int(message.Helps.size()), MostHelpsOfRequest);
}

void AskForLivesView::OnCreate() {
    MessageView::OnCreate();
    // The player's own request has no button. HelpButtonHandler needs no such check, since it is
    // connected only here.
    if (_helpButton)
        _helpButton->GetComponent<engine::Button>()->Clicked.Add(this, &AskForLivesView::HelpButtonHandler);
}

void AskForLivesView::Show(bool isUpdate) {
    if (!isUpdate) {
        _playerName->SetLiteral(Message().Sender.Name);
        _avatar->SetupAvatar(Message().Sender.Pic);
    }
    // The new count is stored before RefreshHelpButton reads it, and the old one is kept to tell
    // whether help has come.
    const int before = std::exchange(_receivedHelp, GetLivesProgress(Message()));
    // A gain on a visible row is animated, for instance from 2 to 3. A first fill, a loss or a
    // gain while hidden sets the bar directly. An update with the same count leaves the bar alone,
    // so it does not cut off a running animation.
    if (isUpdate && _receivedHelp > before && IsActive()) {
        _progress->SetupProgressBarWithAnimation(before, _receivedHelp, MostHelpsOfRequest);
        engine::Tween::KillAll(*_heart);
        engine::Tween::PunchScale(*_heart, {0.4f, 0.4f, 0}, 0.5f, 4);
    } else if (!isUpdate || _receivedHelp != before) {
        _progress->SetupProgressBar(_receivedHelp, MostHelpsOfRequest);
    }
    RefreshHelpButton();
}

void AskForLivesView::RefreshHelpButton() {
    if (!_helpButton) return;
    const bool hasHelped = Chat().AlreadySentHelp(Message());
    // An update may arrive while the request is still under way; the waiting check keeps it from
    // enabling the button again.
    _helpButton->GetComponent<engine::Button>()->interactable =
        !_helpButton->IsWaiting() && _receivedHelp < MostHelpsOfRequest && !hasHelped;
    _helpButton->GetComponentInChildren<LocalizedText>(true)->SetTextId(hasHelped ? "TEAM_CHAT_HELPED"
                                                                                  : "TEAM_CHAT_HELP");
}

// The chat counts the player's help before the server tells of it.
base::Async<> AskForLivesView::HelpButtonHandler() {
    _helpButton->SetWaiting(true);
    auto helping = Actions().Help(Message());
    co_await helping;
    // This has to come before the refresh, which keeps a waiting button disabled.
    _helpButton->SetWaiting(false);
    // The message is looked up again because the chat may have changed during the wait. If it is
    // gone, the row keeps its contents and just the button is refreshed.
    const ChatMessage* latest = Chat().Messages().Find(Message().Id);
    latest ? Setup(*latest) : RefreshHelpButton();
}

// --- A shared purchase

DESCRIBE(IAPSharedMessageView, BASE(MessageView), FIELD(_buyerName), FIELD(_packDescriptionText),
         FIELD(_rewardComponent), FIELD(_claimButton));

void IAPSharedMessageView::OnCreate() {
    MessageView::OnCreate();
    _claimButton->GetComponent<engine::Button>()->Clicked.Add(this, &IAPSharedMessageView::ClaimButtonHandler);
}

void IAPSharedMessageView::Show(bool isUpdate) {
    if (isUpdate) return;
    const IConfig& config = *Game().Resolve<IConfig>();
    const std::string productUid = Message().Property(ChatMessageAdditionalProperties::ProductID);
    // An unknown product is logged but does not stop the row: its uid then serves as the text key.
    const auto product = config.Get<IAPStoreMarketItemConfig>(productUid);
    if (!product) base::LogWarning("Couldn't find iap product with uid: {}", productUid);
    const std::string name = Texts().getLocalizedText(product ? product->Name : productUid, true);
    // For a shared purchase the buyer's name is in the message's Text, not taken from Sender.
    _buyerName->SetLiteral(Message().Text);
    _packDescriptionText->SetTextId("TEAM_CHAT_SHARED_PURCHASE", {engine::Label::Literal(name)});
    _rewardComponent->SetupReward(SharedRewardOf(config, productUid));
}

base::Async<> IAPSharedMessageView::ClaimButtonHandler() {
    _claimButton->SetWaiting(true);
    auto claiming = Actions().ClaimIap(Message());
    const bool isClaimed = co_await claiming;
    // After a success the button stays waiting while the list fades the row out, so it is not
    // offered again. A failure gives it back for another try.
    isClaimed ? UsedUp() : _claimButton->SetWaiting(false);
}

// --- A nudge

DESCRIBE(TeamEventMessageView, BASE(MessageView), FIELD(_title), FIELD(_playButton), FIELD(_eventViewRoot));

void TeamEventMessageView::OnCreate() {
    MessageView::OnCreate();
    _playButton->GetComponent<engine::Button>()->Clicked.Add(this, &TeamEventMessageView::PlayButtonHandler);
}

void TeamEventMessageView::Show(bool isUpdate) {
    if (isUpdate) return;
    _title->SetTextId(IsAboutCoop() ? "NUDGE_TEAM_COOP_MESSAGE_TEXT" : "NUDGE_TEAM_VS_TEAM_MESSAGE_TEXT",
                      {engine::Label::Literal(Message().Sender.Name)});
    const auto event = RunningTeamEventIn(Game());
    if (!event || event->messageView.empty()) return;
    // What the root already holds is destroyed only once a replacement has been found, so each
    // early return above and below leaves it in place.
    const engine::Asset<engine::Template> picture(event->messageView);
    if (!picture.IsFound()) return;
    _eventViewRoot->DestroyChildren();
    picture->Instantiate(_eventViewRoot.Get()).SetActive(true);
}

// The event may have ended since the call came.
void TeamEventMessageView::PlayButtonHandler() {
    const auto event = RunningTeamEventIn(Game());
    // The kind has to match too: a nudge for a co-op event must not open a team-versus-team event
    // that has started since.
    if (!event || event->isCoop != IsAboutCoop()) {
        Game().Resolve<IFloatingTextManager>()->ShowFloatingText(_playButton.Get(), "FINISHED_LOC");
        return UsedUp();
    }
    // Being offline stops the player only if the event is already joined; otherwise the event is
    // shown anyway.
    if (event->joined && SocialNotices::RefuseIfOffline(Game(), _playButton.Get())) return;
    Game().Resolve<IRunningTeamEvent>()->ShowHighestPriorityEvent();
    Game().Resolve<ISocialManager>()->HideSocialModal();
}

// --- An announcement

DESCRIBE(SystemMessageView, BASE(MessageView), FIELD(_messageText));

// The flag is ignored: text and size are worked out anew on each call.
void SystemMessageView::Show(bool) {
    constexpr float widestText = 720, margin = 12;
    constexpr engine::Vec2 aroundText{64, 20};
    _messageText->text = AnnouncementOf(Message(), Texts());
    const engine::Vec2 wanted = _messageText->PreferredSize(widestText);
    // A wanted width of 300.4 becomes 303; the spare 2 keep rounding from wrapping the last word.
    // 720 stays the limit.
    const engine::Vec2 text{std::min(std::ceil(wanted.x) + 2, widestText), wanted.y};
    _messageText->Owner().Rect()->SetSizeDelta(text);
    _messageText->Owner().Parent()->Rect()->SetSizeDelta(text + aroundText);
    // aroundText is the total for both sides, while margin counts once above and once below: a
    // text 30 high gives 30 + 20 + 24 = 74.
    SetHeight(text.y + aroundText.y + 2 * margin);
}

}  // namespace Zelk
