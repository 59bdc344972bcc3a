/*
 * Runs the row of buttons and the text input below the messages. Clicks start coroutines that call
 * ChatActions and keep their button in its waiting state until the answer is there. OnUpdate polls
 * the social manager and the chat in each frame, and sets from them which buttons can be pressed
 * and what they say. It also closes an input that is empty and has lost the focus. What the player
 * types leaves through Send, which puts it back if it could not be delivered.
 */
#include "base/Trimmed.h"
#include "core/states/Finally.h"
#include "core/time/TimeText.h"
#include "engine/ui/TextInput.h"
#include "social/chat/ChatPart.h"
#include "social/chat/attachments/IMediaPicker.h"
#include "social/teams/SocialErrors.h"
#include "social/teams/SocialNotices.h"
#include "ui/buttons/ButtonStates.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The row below the messages: asking for lives, nudging, attaching and writing. While the player writes, the input
// takes the place of the buttons.
class ChatBar : public ChatPart {
public:
    DESCRIBED;

protected:
    void OnCreate() override;
    void OnEnable() override { ShowInput(false); }
    void OnUpdate() override;

private:
    void RefreshAskLivesButton(const ISocialManager& social);
    void RefreshNudgeButton(const ISocialManager& social, bool isConnected);
    base::Async<> AskForLives();
    base::Async<> Nudge();
    base::Async<> Attach();

    void ShowInput(bool isShown);
    base::Async<> Send();
    void SetTyping(bool isTyping);

    base::Ref<engine::SceneObject> _actionButtonsHolder, _inputHolder;
    base::Ref<engine::Button> _askLivesButton, _nudgeButton, _attachmentButton, _messageButton;
    base::Ref<engine::Button> _sendButton, _cancelButton;
    base::Ref<LocalizedText> _askLivesText;
    base::Ref<engine::Label> _nudgeClockCountdownText;
    base::Ref<engine::TextInput> _messageInputField;
    // What the chat was last told, so that SetTyping reports changes only.
    bool _isTyping = false;
};
DESCRIBE(ChatBar, BASE(ChatPart), FIELD(_actionButtonsHolder), FIELD(_inputHolder), FIELD(_askLivesButton),
         FIELD(_nudgeButton), FIELD(_attachmentButton), FIELD(_messageButton), FIELD(_sendButton), FIELD(_cancelButton),
         FIELD(_askLivesText), FIELD(_nudgeClockCountdownText), FIELD(_messageInputField));

namespace {

// The button must carry a WaitingButton, as the component is used without a test.
bool IsBusy(const engine::Button& button) { return button.GetComponent<WaitingButton>()->IsWaiting(); }

// It stays busy for as long as the result lives.
auto MakeBusy(engine::Button& button) {
    const base::Ref<WaitingButton> look = button.GetComponent<WaitingButton>();
    look->SetWaiting(true);
    // Callers have to keep this in a named variable, since a discarded result would end the
    // waiting state at once. The test of look is for a button that is gone before the operation
    // ends.
    return Finally([look] {
        if (look) look->SetWaiting(false);
    });
}

}  // namespace

void ChatBar::OnCreate() {
    ChatPart::OnCreate();
    _askLivesButton->Clicked.Add(this, &ChatBar::AskForLives);
    _nudgeButton->Clicked.Add(this, &ChatBar::Nudge);
    _attachmentButton->Clicked.Add(this, [this] { Start(Attach()); });
    _messageButton->Clicked.Add(this, [this] {
        ShowInput(true);
        // The focus also keeps the input open: with an empty field and no focus, the next OnUpdate
        // would bring the buttons back.
        _messageInputField->Focus();
    });
    _cancelButton->Clicked.Add(this, [this] { ShowInput(false); });
    _sendButton->Clicked.Add(this, &ChatBar::Send);
    _messageInputField->Submitted.Add(this, [this](const std::string&) { Send(); });
    _messageInputField->Ended.Add(this, [this](const std::string&) { SetTyping(false); });
}

void ChatBar::OnUpdate() {
    if (!HasGame()) return;
    const bool isConnected = Chat().IsChatConnected();
    const auto social = Game().Resolve<ISocialManager>();
    RefreshAskLivesButton(*social);
    RefreshNudgeButton(*social, isConnected);
    _messageButton->interactable = isConnected;
    // The waiting state has to be part of this, or the next frame would make the button clickable
    // again during an upload.
    _attachmentButton->interactable = isConnected && !IsBusy(*_attachmentButton);

    // Must come before the next test, which reads _isTyping. A draft that is more than blanks
    // keeps the input open even without the focus.
    SetTyping(_messageInputField->IsFocused());
    if (!_isTyping && base::Trimmed(_messageInputField->Text()).empty()) ShowInput(false);
}

// --- Calling the team

void ChatBar::RefreshAskLivesButton(const ISocialManager& social) {
    const bool canAsk = social.CanAskForLives();
    _askLivesButton->interactable = canAsk && !IsBusy(*_askLivesButton);
    // Rounded up, so that the last 0.2 seconds still show as 1 and the countdown ends only when
    // the wait does.
    const auto wait = int64_t(std::ceil(social.GetRemainingTimeToAskLives()));
    if (wait > 0) return _askLivesText->SetRawText(SecondsToHms(wait));
    // Without a wait, not being able to ask is put down to full lives.
    _askLivesText->SetRawText(Texts().getLocalizedText(canAsk ? "TEAM_ASK_FOR_LIVES" : "TEAM_CHAT_LIVES_FULL"));
}

void ChatBar::RefreshNudgeButton(const ISocialManager& social, bool isConnected) {
    _nudgeButton->interactable = isConnected && !IsBusy(*_nudgeButton);
    // Only grey, not disabled, when there is nothing to nudge for: the click still has to reach
    // Nudge, which then explains why.
    _nudgeButton->GetComponent<engine::CanvasGroup>()->grey = social.CanNudgeTeamCoop() ? 0 : 1;
    const auto wait = int64_t(std::ceil(social.GetRemainingTimeToNudgeTeamEvent()));
    _nudgeClockCountdownText->text = wait > 0 ? SecondsToHms(wait) : "";
}

base::Async<> ChatBar::AskForLives() {
    // Lives in the coroutine, so the button waits until the answer has come, however the operation
    // ends.
    const auto busy = MakeBusy(*_askLivesButton);
    co_await Actions().AskForLives();
}

base::Async<> ChatBar::Nudge() {
    const auto social = Game().Resolve<ISocialManager>();
    if (!social->CanNudgeTeamCoop()) {
        // Tells the two reasons for a refusal apart: a countdown that still runs, or nothing to
        // call the team for.
        const bool isEarly = social->GetRemainingTimeToNudgeTeamEvent() > 0;
        Game().Resolve<IFloatingTextManager>()->ShowFloatingText(&_nudgeButton->Owner(),
                                                                 isEarly ? SocialErrors::TEAMS_NUDGE_COOLDOWN_ERROR
                                                                         : "TEAM_CHAT_NOTHING_TO_CALL_FOR");
        co_return;
    }
    const auto busy = MakeBusy(*_nudgeButton);
    co_await Actions().NudgeTeamEvent();
}

// Closing the window closes the chooser too. What has been chosen is still sent.
base::Async<> ChatBar::Attach() {
    const auto busy = MakeBusy(*_attachmentButton);
    auto picking = Game().Resolve<IMediaPicker>()->Pick();
    // Declared after picking and so destroyed before it, which keeps the captured reference valid.
    // It runs on each way out, including an exception.
    const Finally closeChooser([&] { picking.Stop(); });
    try {
        const PickedMedia media = co_await picking;
        // If nothing was chosen, the path is empty and SendAttachment ends without a notice.
        auto sending = Actions().SendAttachment(media);
        co_await sending;
    } catch (const base::Unavailable&) {
        SocialNotices::ShowError(Game(), "TEAM_CHAT_NO_FILE_CHOOSER");
    }
}

// --- Writing

void ChatBar::ShowInput(bool isShown) {
    // Exactly one of the two holders is active after this. The text is left alone, so Cancel does
    // not erase a draft.
    _actionButtonsHolder->SetActive(!isShown);
    _inputHolder->SetActive(isShown);
}

// The field is free for the next message at once. A text that has not arrived comes back into it.
base::Async<> ChatBar::Send() {
    // A copy, because the field is emptied below while the text may still be needed. Trimming
    // serves the test only, and the text is sent as typed.
    const std::string text = _messageInputField->Text();
    if (base::Trimmed(text).empty()) co_return;
    auto sending = Actions().SendText(text);
    if (sending.IsDone()) co_return;  // refused
    _messageInputField->SetText("");
    // Empty and without the focus, the input gives way to the buttons in the next OnUpdate.
    _messageInputField->Unfocus();
    const bool isSent = co_await sending;
    if (isSent) co_return;
    const std::string& next = _messageInputField->Text();
    // The player may have begun another message meanwhile. If "Hello" fails while "again" is in
    // the field, it then holds "Hello again".
    _messageInputField->SetText(next.empty() ? text : text + " " + next);
    ShowInput(true);
}

void ChatBar::SetTyping(bool isTyping) {
    // Called in every frame, but the chat hears of a change only: the exchange stores the new
    // state and compares it with the old one.
    if (std::exchange(_isTyping, isTyping) != isTyping && HasGame()) Chat().SetIsTyping(isTyping);
}

}  // namespace Zelk
