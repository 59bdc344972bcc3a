#pragma once

#include "social/chat/TeamChatView.h"
#include "social/teams/window/BrowseTeamView.h"
#include "social/teams/window/TeamInfoView.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// The team window has one page at a time. A team's info lies over the page, and the form for editing over that.
class SocialViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    enum class Page { None, NoConnection, Browse, Chat };

    void ShowPage(Page page);  // and nothing over it
    Page CurrentPage() const { return _page; }
    void ShowTeamInfo(const TeamPublicInfo& team, bool isMember, const std::string& viewerUid);
    void HideTeamInfo();
    void ShowEditScreen(const TeamPublicInfo& team);
    void HideEditScreen();
    void SetLoading(bool isLoading) { _loaderHolder->SetActive(isLoading); }

    base::Ref<NoConnectionView> _noConnectionView;
    base::Ref<BrowseTeamView> _browseTeamView;
    base::Ref<TeamChatView> _teamChatView;
    base::Ref<TeamInfoView> _teamInfoView;
    base::Ref<TeamDataView> _editForm;
    base::Ref<engine::Button> _saveButton, _discardButton;

private:
    void HideWhatIsCovered();

    base::Ref<engine::SceneObject> _teamEditScreen, _loaderHolder;
    base::Ref<engine::CanvasGroup> _pages, _infoGroup;
    Page _page = Page::None;
};

}  // namespace Zelk
