/*
 * Ties the chat's events to the page: messages go to the list and to the dialogs over it,
 * presences to the header. The window sets the team and the state of the connection from outside.
 * Events are bound once, in OnCreate, so they can arrive while the page is inactive. The message
 * handlers ignore them then, and the list is built again from the chat's messages at the next
 * Connected.
 */
#include "social/chat/TeamChatView.h"

#include "core/device/GameFacts.h"
#include "core/device/IVibrationsWrapper.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Keyboard.h"
#include "social/chat/attachments/AttachmentScreen.h"
#include "social/chat/icebreaker/IceBreakerPanel.h"
#include "social/chat/messages/MessageList.h"
#include "social/chat/reactions/MessageContextDialog.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(TeamChatView, BASE(ChatPart), FIELD(_teamLogoView), FIELD(_teamName), FIELD(_teamUid),
         FIELD(_teamMembersOnline), FIELD(_teamMembersTyping), FIELD(_showTeamInfoButton), FIELD(_ranksButton),
         FIELD(_loadingRow), FIELD(_noConnection), FIELD(_touchScreenKeyboardAdaptiveArea), FIELD(_messageList),
         FIELD(_messageContextDialog), FIELD(_attachmentScreen), FIELD(_iceBreakerPanel));

void TeamChatView::OnCreate() {
    ChatPart::OnCreate();
    // A view without a game has no chat to listen to, and Chat() would need one.
    if (!HasGame()) return;
    Chat().ChatMessageAdded.Add(this, &TeamChatView::AddMessage);
    Chat().ChatMessageUpdated.Add(this, &TeamChatView::UpdateMessage);
    Chat().ChatMessageDeleted.Add(this, &TeamChatView::DeleteMessage);
    Chat().OnlinePresenceUpdated.Add(this, &TeamChatView::UpdateOnlineUsers);
    Chat().UserTypingEvent.Add(this, &TeamChatView::RefreshTypingState);
    _showTeamInfoButton->Clicked.Add(this, &TeamChatView::ShowTeamInfoButtonHandler);
    _ranksButton->Clicked.Add(this, [this] { RanksRequested(); });
    _messageList->MessageClicked.Add(_messageContextDialog.Get(), &MessageContextDialog::Show);
    _messageList->AttachmentClicked.Add(_attachmentScreen.Get(), &AttachmentScreen::Show);
}

void TeamChatView::OnUpdate() {
    if (HasGame()) _iceBreakerPanel->FollowDay();
    EndAboveKeyboard();
}

void TeamChatView::EndAboveKeyboard() {
    // How far the keyboard reaches over the lower edge of this view. With a keyboard of 800 and
    // the edge at 100, the area has to end 700 higher. An edge above the keyboard gives a negative
    // number, which becomes 0.
    const float covered = engine::Keyboard::Height() - engine::Canvas::ScreenRect(*Owner().Rect()).y;
    const float lift = engine::Keyboard::IsOnScreen() ? std::max(covered, 0.0f) : 0;
    const float before = _touchScreenKeyboardAdaptiveArea->Inset().y;
    // Runs in every frame, so differences below half a unit are left alone instead of setting the
    // inset again.
    if (std::abs(lift - before) < 0.5f) return;
    _touchScreenKeyboardAdaptiveArea->SetInset({0, lift, 0, 0});
    // The area has just become shorter, so the list moves to its end to keep the latest messages
    // in view. When the keyboard goes, the position is left as it is.
    if (lift > before) _messageList->ScrollToEnd();
}

// --- The header

void TeamChatView::SetupCurrentTeam(const RPC::TeamData& team) {
    const std::string uid = team.TeamUid.Or("");
    // The same team can be set up again with fresh data and keeps its list. Only another uid
    // clears it.
    if (std::exchange(_shownTeam, uid) != uid) _messageList->Clear();
    // Has to be set before UpdateOnlineUsers below, which shows it as the total.
    _memberCount = int(team.Members.size());
    _teamLogoView->Setup(team.Icon.View());
    _teamName->SetLiteral(team.Name.Or(""));
    _teamUid->SetLiteral(uid + " (debug only)");
    _teamUid->Owner().SetActive(Game().Resolve<GameFacts>()->flags.ZelkDebug);
    UpdateOnlineUsers(Chat().OnlineUsers());
    RefreshTypingState(Chat().TypingUsers());
    _iceBreakerPanel->Refresh();
}

// The members are fetched once a minute, so a newcomer is online before being counted among them.
void TeamChatView::UpdateOnlineUsers(const BrainCloudChatManager::Presences& online) {
    // An empty list still counts as one. The total is never below the count: 6 online with 5 known
    // members reads as 6 of 6.
    const int count = std::max(int(online.size()), 1);
    _teamMembersOnline->SetTextId("TEAM_CHAT_HEADER_TEAM_MEMBERS_ONLINE", {count, std::max(count, _memberCount)});
}

void TeamChatView::RefreshTypingState(const BrainCloudChatManager::Presences& typing) {
    // Hides the label's parent, so what surrounds the text goes with it.
    _teamMembersTyping->Owner().Parent()->SetActive(!typing.empty());
    if (typing.size() > 1) return _teamMembersTyping->SetTextId("TEAM_CHAT_MULTIPLE_TYPING", {int(typing.size())});
    if (typing.empty()) return;
    _teamMembersTyping->SetTextId("TEAM_CHAT_SINGLE_TYPING",
                                  {engine::Label::Literal(typing.begin()->second.User.Name)});
}

void TeamChatView::ShowTeamInfoButtonHandler() {
    // The fetch is not waited for, and the info page is requested at once.
    Game().Resolve<ISocialManager>()->FetchTeamData();
    TeamInfoRequested();
}

// --- The messages

void TeamChatView::SetConnection(Connection connection) {
    _loadingRow->SetActive(connection == Connection::Connecting);
    _teamMembersOnline->Owner().SetActive(connection != Connection::Connecting);
    const bool isLost = connection == Connection::Lost;
    // Borrows the label of the online count, which UpdateOnlineUsers fills again after Connected.
    if (isLost) _teamMembersOnline->SetTextId("OFFLINE_CONNECTION_PROBLEM");
    // The large notice appears only if there is nothing to read. With messages in the chat, a lost
    // connection shows in the header alone.
    Chat().Messages().empty() && isLost ? _noConnection->Show() : _noConnection->Hide();
    if (connection != Connection::Connected) return;
    // The open dialog may be about a message that the chat no longer has, so it goes before the
    // list is rebuilt.
    _messageContextDialog->Hide();
    _messageList->Rebuild();
    UpdateOnlineUsers(Chat().OnlineUsers());
}

void TeamChatView::AddMessage(const ChatMessage& message) {
    if (!IsActive()) return;
    _noConnection->Hide();
    _messageList->Add(message);
    // Sound and vibration are for the messages of others.
    if (IsOwn(message)) return;
    AudioProxy::PlaySound("ChatMessage");
    if (const auto vibrations = Game().Find<IVibrationsWrapper>()) vibrations->PlayHaptic(ImpactPreset::MediumImpact);
}

void TeamChatView::UpdateMessage(const ChatMessage& message) {
    if (!IsActive()) return;
    _messageList->Update(message);
    // Both dialogs get each update, whatever message they show.
    _messageContextDialog->UpdateMessage(message);
    _attachmentScreen->UpdateMessage(message);
}

void TeamChatView::DeleteMessage(const ChatMessage& message) {
    if (!IsActive()) return;
    // A dialog about this message must not stay open once its message has left the list.
    if (_messageContextDialog->IsAbout(message)) _messageContextDialog->Hide();
    if (_attachmentScreen->IsAbout(message)) _attachmentScreen->Hide();
    _messageList->Remove(message.Id);
}

void TeamChatView::CloseDialogs() {
    // Called from OnDisable, when either dialog may be gone already, hence the tests.
    if (_messageContextDialog) _messageContextDialog->Hide();
    if (_attachmentScreen) _attachmentScreen->Hide();
}

}  // namespace Zelk
