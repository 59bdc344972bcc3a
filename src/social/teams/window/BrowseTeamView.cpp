/*
 * Runs the tabs for joining, searching and creating a team. It only gathers and shows: a chosen
 * team or a finished form goes out as an event, and the window acts on it. Suggestions come from
 * SocialManager's last list if there is one, otherwise from the server.
 */
#include "social/teams/window/BrowseTeamView.h"

#include "base/Trimmed.h"
#include "social/teams/SocialManager.h"

namespace Zelk {

DESCRIBE(BrowseTeamView, BASE(ContextedUiBehaviour), FIELD(_tabs), FIELD(_suggestions), FIELD(_results),
         FIELD(_searchInputField), FIELD(_searchButton), FIELD(_searchClearButton), FIELD(_createTeamButton),
         FIELD(_teamDataView), FIELD(_createTeamPriceComponent));

void BrowseTeamView::InitWithContextInternal(IContext& context) {
    _services = &context;
    _social = context.Find<SocialManager>();
    if (!_social) return;  // the view is looked at without a game
    _tabs->Selected.Add(this, &BrowseTeamView::OnTabOpened);
    for (const auto& list : {_suggestions, _results}) {
        list->TeamChosen.Add(this, [this](const TeamPublicInfo& team) { TeamInfoRequested(team); });
    }
    _suggestions->TriedAgain().Add(this, &BrowseTeamView::FetchSuggestions);
    _results->TriedAgain().Add(this, &BrowseTeamView::Search);
    _searchButton->Clicked.Add(this, &BrowseTeamView::Search);
    _searchInputField->Submitted.Add(this, [this](const std::string&) { Search(); });
    _searchClearButton->Clicked.Add(this, [this] { _searchInputField->SetText(""); });
    _createTeamButton->Clicked.Add(this, &BrowseTeamView::CreateTeamButtonHandler);
}

// The tab may be open already and so report no change, hence the direct call. The flag lets the
// suggestions be shown anew once per showing.
void BrowseTeamView::Show() {
    Owner().SetActive(true);
    _refreshJoinTeamView = true;
    OnTabOpened(_tabs->selected);
}

void BrowseTeamView::ShowForm(const TeamCreationData& team) {
    // First the tab, then the fields: opening this tab empties the form.
    _tabs->Select(int(NoTeamTabs::Create));
    _teamDataView->SetFields(team);
}

void BrowseTeamView::OnTabOpened(int tab) {
    if (NoTeamTabs(tab) == NoTeamTabs::Create) {
        _teamDataView->SetFields({});
        _createTeamPriceComponent->SetupPrice(SocialManager::CreateTeamPrice());
    }
    if (NoTeamTabs(tab) != NoTeamTabs::Join || !_refreshJoinTeamView) return;
    // The list of an earlier request is shown at once, without loading. Only an empty one sends a
    // new request.
    if (_social->BrowsedTeams().empty()) return void(FetchSuggestions());
    _refreshJoinTeamView = false;
    _suggestions->ShowTeams(_social->BrowsedTeams());
}

base::Async<> BrowseTeamView::FetchSuggestions() {
    // Lowered before the wait, so that changing tabs back and forth does not ask again.
    _refreshJoinTeamView = false;
    _suggestions->StartLoading();
    const FoundTeams found = co_await _social->BrowseTeams();
    found.isAnswered ? _suggestions->ShowTeams(found.teams) : _suggestions->ShowNoConnection();
}

base::Async<> BrowseTeamView::Search() {
    const std::string query(base::Trimmed(_searchInputField->Text()));
    if (query.empty()) co_return _searchInputField->Focus();
    _searchInputField->Unfocus();
    _results->StartLoading();
    // Numbers the searches. If the first is still waiting when the second starts, its 1 no longer
    // equals the counter's 2, and its late reply is dropped.
    const int search = ++_searches;
    const FoundTeams found = co_await _social->SearchTeams(query);
    if (search != _searches) co_return;
    found.isAnswered ? _results->ShowTeams(found.teams) : _results->ShowNoConnection();
}

void BrowseTeamView::CreateTeamButtonHandler() {
    // An invalid form yields nothing, and no request goes out.
    if (const auto team = _teamDataView->TryValidate()) CreationRequested(*team);
}

}  // namespace Zelk
