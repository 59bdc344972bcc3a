#pragma once

#include "engine/ui/TextInput.h"
#include "social/teams/window/TeamDataView.h"
#include "social/teams/window/TeamList.h"
#include "ui/widgets/amounts/UIPriceComponent.h"
#include "ui/widgets/lists/TabBar.h"

namespace Zelk {

class SocialManager;

// The three tabs of a player without a team. The open tab and the search's results stay from one showing to the next.
class BrowseTeamView : public ContextedUiBehaviour {
public:
    DESCRIBED;
    enum class NoTeamTabs { Join, Search, Create };

    void Show();
    void Hide() { Owner().SetActive(false); }
    // The tab for a new team, filled in like that.
    void ShowForm(const TeamCreationData& team);

    base::Event<const TeamPublicInfo&> TeamInfoRequested;
    base::Event<const TeamCreationData&> CreationRequested;

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    void OnTabOpened(int tab);
    base::Async<> FetchSuggestions();
    base::Async<> Search();
    void CreateTeamButtonHandler();

    base::Ref<TabBar> _tabs;
    base::Ref<TeamList> _suggestions, _results;
    base::Ref<engine::TextInput> _searchInputField;
    base::Ref<engine::Button> _searchButton, _searchClearButton, _createTeamButton;
    base::Ref<TeamDataView> _teamDataView;
    base::Ref<UIPriceComponent> _createTeamPriceComponent;

    base::Ref<IContext> _services;
    base::Ref<SocialManager> _social;
    bool _refreshJoinTeamView = true;
    int _searches = 0;
};

}  // namespace Zelk
