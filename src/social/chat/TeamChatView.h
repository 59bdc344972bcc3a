#pragma once

#include "hud/social/TeamLogoView.h"
#include "player/database/TeamData.h"
#include "social/chat/ChatPart.h"
#include "ui/connection/NoConnectionView.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class AttachmentScreen;
class IceBreakerPanel;
class MessageContextDialog;
class MessageList;

// The page of the team window for a member: the header, and what ties the list to the chat's events and to the dialogs
// over it. It follows the chat for as long as it is active.
class TeamChatView : public ChatPart {
public:
    DESCRIBED;
    enum class Connection { Connecting, Connected, Lost };

    void SetupCurrentTeam(const RPC::TeamData& team);
    // The window keeps the chat connected. After Connected, the chat's messages may be others than before.
    void SetConnection(Connection connection);
    base::Event<> TeamInfoRequested, RanksRequested;
    base::Event<>& TriedAgain() { return _noConnection->TriedAgain; }  // to connect

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override { CloseDialogs(); }

private:
    void AddMessage(const ChatMessage& message);
    void UpdateMessage(const ChatMessage& message);
    void DeleteMessage(const ChatMessage& message);
    void CloseDialogs();
    void EndAboveKeyboard();

    void UpdateOnlineUsers(const BrainCloudChatManager::Presences& online);
    void RefreshTypingState(const BrainCloudChatManager::Presences& typing);
    void ShowTeamInfoButtonHandler();

    base::Ref<TeamLogoView> _teamLogoView;
    base::Ref<engine::Label> _teamName, _teamUid;
    base::Ref<LocalizedText> _teamMembersOnline, _teamMembersTyping;
    base::Ref<engine::Button> _showTeamInfoButton, _ranksButton;
    base::Ref<engine::SceneObject> _loadingRow;
    base::Ref<NoConnectionView> _noConnection;
    base::Ref<engine::RectTransform> _touchScreenKeyboardAdaptiveArea;
    base::Ref<MessageList> _messageList;
    base::Ref<MessageContextDialog> _messageContextDialog;
    base::Ref<AttachmentScreen> _attachmentScreen;  // the window's, for it covers the whole screen
    base::Ref<IceBreakerPanel> _iceBreakerPanel;

    std::string _shownTeam;
    int _memberCount = 0;
};

}  // namespace Zelk
