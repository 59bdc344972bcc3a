#include "social/teams/window/SocialViewPresenter.h"

namespace Zelk {

DESCRIBE(SocialViewPresenter, BASE(ModalsViewPresenter), FIELD(_browseTeamView), FIELD(_teamChatView),
         FIELD(_teamInfoView), FIELD(_editForm), FIELD(_saveButton), FIELD(_discardButton), FIELD(_noConnectionView),
         FIELD(_teamEditScreen), FIELD(_loaderHolder), FIELD(_pages), FIELD(_infoGroup));

void SocialViewPresenter::ShowPage(Page page) {
    _page = page;
    _teamEditScreen->SetActive(false);
    HideTeamInfo();
    page == Page::NoConnection ? _noConnectionView->Show() : _noConnectionView->Hide();
    _teamChatView->Owner().SetActive(page == Page::Chat);
    page == Page::Browse ? _browseTeamView->Show() : _browseTeamView->Hide();
}

void SocialViewPresenter::ShowTeamInfo(const TeamPublicInfo& team, bool isMember, const std::string& viewerUid) {
    _teamInfoView->ShowTeamInfo(team, isMember, viewerUid);
    HideWhatIsCovered();
}

void SocialViewPresenter::HideTeamInfo() {
    _teamInfoView->Hide();
    HideWhatIsCovered();
}

void SocialViewPresenter::ShowEditScreen(const TeamPublicInfo& team) {
    _teamEditScreen->SetActive(true);
    _editForm->SetFields({team.Name, team.Description, team.Thumbnail});
    HideWhatIsCovered();
}

void SocialViewPresenter::HideEditScreen() {
    _teamEditScreen->SetActive(false);
    HideWhatIsCovered();
}

// All stand on the same paper. What is covered stays active, so that the chat goes on beneath.
void SocialViewPresenter::HideWhatIsCovered() {
    const auto setSeen = [](engine::CanvasGroup& group, bool isSeen) {
        group.alpha = isSeen ? 1 : 0;
        group.interactable = group.catchesTouches = isSeen;
    };
    setSeen(*_pages, !_teamInfoView->IsShown());
    setSeen(*_infoGroup, !_teamEditScreen->Active());
}

}  // namespace Zelk
