#include "social/teams/window/TeamList.h"

#include "engine/scene/Template.h"

namespace Zelk {

DESCRIBE(TeamPublicInfoView, BASE(engine::Component), FIELD(_button), FIELD(_teamNameText), FIELD(_teamMembersText),
         FIELD(_teamActivityText), FIELD(_teamLogoView));
DESCRIBE(TeamList, BASE(engine::Component), FIELD(_listScrollRect), FIELD(_listRoot), FIELD(_loadingRow),
         FIELD(_noTeamsRow), FIELD(_hint), FIELD(_noConnection), FIELD(_rowTemplate));

void TeamPublicInfoView::Setup(const TeamPublicInfo& team, base::Delegate<> clickCallback) {
    _button->Clicked.Add(std::move(clickCallback));
    _teamNameText->SetLiteral(team.Name);
    _teamMembersText->SetTextId("TEAM_MEMBERS_OF_LIMIT", {team.MembersNumber, team.MembersLimit});
    _teamActivityText->SetTextId(team.GetActivityTextId());
    _teamLogoView->Setup(team.Thumbnail);
}

void TeamList::Empty(bool isLoading) {
    _listRoot->DestroyChildren();
    _loadingRow->SetActive(isLoading);
    if (_noTeamsRow) _noTeamsRow->SetActive(false);
    if (_hint) _hint->SetActive(false);
    _noConnection->Hide();
    _listScrollRect->StopMoving();
    _listScrollRect->SetVerticalPosition(1);
}

void TeamList::StartLoading() { Empty(true); }

void TeamList::ShowNoConnection() {
    Empty(false);
    _noConnection->Show();
}

void TeamList::ShowTeams(const std::vector<TeamPublicInfo>& teams) {
    Empty(false);
    if (_noTeamsRow) _noTeamsRow->SetActive(teams.empty());
    for (int number = 1; const TeamPublicInfo& team : teams) {
        TeamPublicInfoView& row = engine::Clone(*_rowTemplate, _listRoot.Get());
        row.Owner().SetName(fmt::format("Team{}", number++));
        row.Setup(team, {this, [this, team] { TeamChosen(team); }});
    }
}

}  // namespace Zelk
