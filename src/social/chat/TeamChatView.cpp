#include "social/chat/TeamChatView.h"

#include "core/time/TimeText.h"
#include "social/chat/ChatActions.h"

namespace Zelk {

DESCRIBE(TeamChatView, BASE(ContextedUiBehaviour), FIELD(_teamLogoView), FIELD(_teamName), FIELD(_teamMembersOnline),
         FIELD(_askForLivesText), FIELD(_showTeamInfoButton), FIELD(_askForLivesButton), FIELD(_loadingRow));

void TeamChatView::InitWithContextInternal(IContext& context) {
    _services = &context;
    _chat = context.Find<BrainCloudChatManager>();
    if (!_chat) return;  // the view is looked at without a game
    _chat->OnlinePresenceUpdated.Add(this, &TeamChatView::ShowOnlineCount);
    _showTeamInfoButton->Clicked.Add(this, &TeamChatView::ShowTeamInfoButtonHandler);
    _askForLivesButton->Clicked.Add(this, &TeamChatView::AskForLives);
}

void TeamChatView::SetupCurrentTeam(const RPC::TeamData& team) {
    _teamLogoView->Setup(team.Icon.View());
    _teamName->SetLiteral(team.Name.Or(""));
}

void TeamChatView::SetConnection(Connection connection) {
    _loadingRow->SetActive(connection == Connection::Connecting);
    _teamMembersOnline->Owner().SetActive(connection == Connection::Connected);
    ShowOnlineCount(_chat->OnlineUsers());
}

void TeamChatView::ShowOnlineCount(const BrainCloudChatManager::Presences& online) {
    _teamMembersOnline->SetTextId("TEAM_CHAT_HEADER_TEAM_MEMBERS_ONLINE", {std::max(int(online.size()), 1)});
}

void TeamChatView::ShowTeamInfoButtonHandler() {
    _services->Resolve<ISocialManager>()->FetchTeamData();
    TeamInfoRequested();
}

void TeamChatView::OnUpdate() {
    if (!_chat) return;
    const auto social = _services->Resolve<ISocialManager>();
    _askForLivesButton->interactable = !_isAsking && social->CanAskForLives();
    const auto wait = int64_t(std::max(social->GetRemainingTimeToAskLives(), 0.0));
    if (std::exchange(_shownWait, wait) == wait) return;
    wait > 0 ? _askForLivesText->SetRawText(SecondsToHms(wait)) : _askForLivesText->SetTextId("TEAM_ASK_FOR_LIVES");
}

base::Async<> TeamChatView::AskForLives() {
    _isAsking = true;
    co_await _services->Resolve<ChatActions>()->AskForLives();
    _isAsking = false;
}

}  // namespace Zelk
