#pragma once

#include "backend/chat/BrainCloudChatManager.h"
#include "hud/social/TeamLogoView.h"
#include "player/database/TeamData.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The page of the team window for a member: the team's header, the place for the messages, and the call for lives. It
// is active for as long as it is shown.
class TeamChatView : public ContextedUiBehaviour {
public:
    DESCRIBED;
    enum class Connection { Connecting, Connected, Lost };

    void SetupCurrentTeam(const RPC::TeamData& team);
    // The window keeps the chat connected. After Connected, the chat's messages may be others than before.
    void SetConnection(Connection connection);
    base::Event<> TeamInfoRequested;

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

private:
    void ShowOnlineCount(const BrainCloudChatManager::Presences& online);
    void ShowTeamInfoButtonHandler();
    base::Async<> AskForLives();

    base::Ref<TeamLogoView> _teamLogoView;
    base::Ref<engine::Label> _teamName;
    base::Ref<LocalizedText> _teamMembersOnline, _askForLivesText;
    base::Ref<engine::Button> _showTeamInfoButton, _askForLivesButton;
    base::Ref<engine::SceneObject> _loadingRow;

    base::Ref<IContext> _services;
    base::Ref<BrainCloudChatManager> _chat;
    bool _isAsking = false;
    int64_t _shownWait = -1;  // seconds
};

}  // namespace Zelk
