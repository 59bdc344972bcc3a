#pragma once

#include "engine/ui/ScrollView.h"
#include "hud/social/TeamLogoView.h"
#include "social/teams/TeamRecords.h"
#include "ui/connection/NoConnectionView.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// A team in one line.
class TeamPublicInfoView : public engine::Component {
public:
    DESCRIBED;
    void Setup(const TeamPublicInfo& team, base::Delegate<> clickCallback);

private:
    base::Ref<engine::Button> _button;
    base::Ref<engine::Label> _teamNameText;
    base::Ref<LocalizedText> _teamMembersText, _teamActivityText;
    base::Ref<TeamLogoView> _teamLogoView;
};

// The teams that are suggested or found, or that the server cannot be reached.
class TeamList : public engine::Component {
public:
    DESCRIBED;

    void StartLoading();
    void ShowTeams(const std::vector<TeamPublicInfo>& teams);
    void ShowNoConnection();
    base::Event<const TeamPublicInfo&> TeamChosen;
    base::Event<>& TriedAgain() { return _noConnection->TriedAgain; }

private:
    void Empty(bool isLoading);

    base::Ref<engine::ScrollView> _listScrollRect;
    base::Ref<engine::SceneObject> _listRoot, _loadingRow;
    base::Ref<engine::SceneObject> _noTeamsRow, _hint;  // only the search has these; the hint goes with its first use
    base::Ref<NoConnectionView> _noConnection;
    base::Ref<TeamPublicInfoView> _rowTemplate;
};

}  // namespace Zelk
