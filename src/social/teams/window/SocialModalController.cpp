/*
 * Leads the player between three pages: no connection, browsing teams, and the chat of the own
 * team. RefreshTeamState picks the page from the connection and the current team, and nearly
 * everything that changes either ends up there. Buttons lead to an operation of SocialManager,
 * which Await runs behind the spinner. After joining or founding, the spinner stays until the chat
 * has connected or failed. OnShow subscribes to the managers and OnHide unsubscribes, so a closed
 * window does not react to them.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "core/device/Connectivity.h"
#include "core/device/IVibrationsWrapper.h"
#include "hud/frame/HudDoors.h"
#include "player/IAccountManager.h"
#include "player/wallet/IWalletManager.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/teams/SocialManager.h"
#include "social/teams/SocialNotices.h"
#include "social/teams/window/SocialViewPresenter.h"
#include "ui/popups/InteractableDialog.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

// The team window: the tabs for finding a team or the chat of one's own, and all that changes a membership.
class SocialModalController : public BaseModalsController<SocialViewPresenter> {
public:
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;

private:
    using Page = SocialViewPresenter::Page;

    void Subscribe();
    // Coroutines check this after a wait, as the player may have closed the window meanwhile.
    bool IsOpen() const { return _isOpen && IsReady(); }
    // A closed window refuses silently; being offline is told with a floating text.
    bool IsRefused(engine::SceneObject* target = nullptr) {
        return !IsOpen() || SocialNotices::RefuseIfOffline(*_services, target);
    }
    void RefreshTeamState();
    void ShowTeamsToJoin();
    void CurrentTeamFetchedHandler();

    void UpdateChatConnection();
    void OnChatConnected();
    void OnChatConnectionFailed(bool repeatedFailure);
    base::Async<> RetryChatConnection(float delay);
    void OnSignedIn();

    void ShowTeamInfoHandler(const TeamPublicInfo& team);
    void ShowCurrentTeamInfoHandler();
    void CloseTeamInfoHandler();

    base::Async<> Join();
    base::Async<> Create(TeamCreationData team);
    void FetchCoins(TeamCreationData team);
    void ShowRanks();
    void LeaveFor(std::function<base::Async<>()> detour);  // the window comes back afterwards
    base::Async<> Leave();
    void OpenEditScreen();
    base::Async<> SaveEdits();
    base::Async<> ToggleAdmin(TeamMemberInfo member);
    base::Async<> Kick(TeamMemberInfo member);

    // The question whose texts begin with `texts`. False also if the player has gone offline meanwhile.
    base::Async<bool> Confirm(std::string texts, std::string aboutName, bool isLoss, const char* yes = "_YES",
                              const char* no = "_NO");
    // Behind the spinner; a failure is told.
    base::Async<bool> Await(base::Async<SocialResult> operation, bool leadsIntoChat = false);

    base::Ref<SocialManager> _social;
    base::Ref<BrainCloudChatManager> _chat;
    // Kept so that a waiting retry can be stopped when the chat connects or the window closes.
    base::Async<> _retry;
    bool _isOpen = false;
    bool _awaitsChat = false;  // the player has joined or founded a team, and the spinner stays until its chat answers
    std::optional<TeamCreationData> _unpaidTeam;  // whose founder has gone to the store
};
MODAL(Social, SocialModalController);

void SocialModalController::Init(IContext& context) {
    ModalsController::Init(context);
    _social = context.Resolve<SocialManager>();
    _chat = context.Resolve<BrainCloudChatManager>();
}

void SocialModalController::OnShow() {
    ModalsController::OnShow();
    _isOpen = true;
    Subscribe();
    // An operation that ended while the window was closed has left the spinner as it was.
    View().SetLoading(false);
    RefreshTeamState();
    if (!Connectivity::Reachable) return;
    if (View().CurrentPage() == Page::Chat) _social->MarkAllAsRead();
    // Back from the store: the form is filled again with what was typed. The exchange empties the
    // field, so this happens once. Offline the function has returned above, and the team is kept
    // for a later showing.
    if (const auto team = std::exchange(_unpaidTeam, std::nullopt)) View()._browseTeamView->ShowForm(*team);
}

void SocialModalController::Subscribe() {
    using Self = SocialModalController;
    _social->CurrentTeamFetched.Add(this, &Self::CurrentTeamFetchedHandler);
    _chat->ConnectedToChatSuccess.Add(this, &Self::OnChatConnected);
    _chat->ConnectedToChatFailure.Add(this, &Self::OnChatConnectionFailed);
    _services->Resolve<IAccountManager>()->Authenticated.Add(this, &Self::OnSignedIn);
    // A returning connection is treated like a sign-in: both can only lead away from the page
    // without connection.
    Connectivity::Changed.Add(this, [this](bool isReachable) {
        if (isReachable) OnSignedIn();
    });

    View()._noConnectionView->TriedAgain.Add(this, &Self::RefreshTeamState);
    View()._browseTeamView->TeamInfoRequested.Add(this, &Self::ShowTeamInfoHandler);
    View()._browseTeamView->CreationRequested.Add(this, &Self::Create);
    View()._teamChatView->TriedAgain().Add(this, &Self::UpdateChatConnection);
    View()._teamChatView->TeamInfoRequested.Add(this, &Self::ShowCurrentTeamInfoHandler);
    View()._teamChatView->RanksRequested.Add(this, &Self::ShowRanks);
    View()._saveButton->Clicked.Add(this, &Self::SaveEdits);
    View()._discardButton->Clicked.Add(&View(), &SocialViewPresenter::HideEditScreen);
    TeamInfoView& info = *View()._teamInfoView;
    info._closeButton->Clicked.Add(this, &Self::CloseTeamInfoHandler);
    info._joinButton->Clicked.Add(this, &Self::Join);
    info._leaveButton->Clicked.Add(this, &Self::Leave);
    info._editButton->Clicked.Add(this, &Self::OpenEditScreen);
    info._teamMemberContextSpeechBubble->AdminRequested.Add(this, &Self::ToggleAdmin);
    info._teamMemberContextSpeechBubble->KickRequested.Add(this, &Self::Kick);
}

void SocialModalController::OnHide() {
    // A second call, or one without a showing before it, does nothing.
    if (!std::exchange(_isOpen, false)) return;
    _awaitsChat = false;
    _retry.Stop();
    Connectivity::Changed.RemoveAll(this);
    if (!_social || !_chat) return;
    _services->Resolve<IAccountManager>()->Authenticated.RemoveAll(this);
    _social->CurrentTeamFetched.RemoveAll(this);
    _chat->ConnectedToChatSuccess.RemoveAll(this);
    _chat->ConnectedToChatFailure.RemoveAll(this);
    _chat->SetIsTyping(false);
    // Fills the list of suggestions that the Join tab shows without a wait.
    if (!_social->CurrentTeam() && Connectivity::Reachable) _social->BrowseTeams();  // for the next time
}

// --- Which page

void SocialModalController::RefreshTeamState() {
    // The order matters: offline nothing can be shown, not even a known team, and only a player
    // without a team gets the tabs.
    if (!IsOpen()) return;
    if (!Connectivity::Reachable) return View().ShowPage(Page::NoConnection);
    if (!_social->CurrentTeam()) return ShowTeamsToJoin();
    View().ShowPage(Page::Chat);
    View()._teamChatView->SetupCurrentTeam(*_social->CurrentTeam());
    UpdateChatConnection();
}

// Only the server knows them, so a sign-in that has failed comes first.
void SocialModalController::ShowTeamsToJoin() {
    const auto account = _services->Resolve<IAccountManager>();
    if (!_services->Resolve<BrainCloudManager>()->IsAuthenticated()) {
        View().ShowPage(Page::NoConnection);
        // When this succeeds, Authenticated calls OnSignedIn, which comes back here through
        // RefreshTeamState.
        return void(account->SendLoginCommand(false));
    }
    View().ShowPage(Page::Browse);
    if (!account->LostTeam().empty()) SocialNotices::ShowLostTeam(*_services);
}

// Follows each change that SocialManager reports. Without a team the page is chosen anew; with
// one, the chat and an open team page are redrawn in place.
void SocialModalController::CurrentTeamFetchedHandler() {
    const RPC::TeamData* team = _social->CurrentTeam();
    if (!team) return RefreshTeamState();
    // Enter fires this before the chat has connected. The page waits for OnChatConnected or
    // OnChatConnectionFailed, or the spinner's work would show through.
    if (_awaitsChat) return;
    if (View().CurrentPage() != Page::Chat) return RefreshTeamState();
    View()._teamChatView->SetupCurrentTeam(*team);
    if (View()._teamInfoView->IsShown())
        View().ShowTeamInfo(TeamPublicInfo(*team), true, _services->Resolve<BrainCloudManager>()->ProfileId());
}

void SocialModalController::OnSignedIn() {
    // On other pages a new sign-in changes nothing, so an open form or search is not disturbed.
    if (IsOpen() && View().CurrentPage() == Page::NoConnection) RefreshTeamState();
}

// --- The chat's connection

void SocialModalController::UpdateChatConnection() {
    if (View().CurrentPage() != Page::Chat) return;
    if (_chat->IsChatConnected()) return View()._teamChatView->SetConnection(TeamChatView::Connection::Connected);
    // Goes the way of a repeated failure, so the next try comes after the longer delay.
    if (!Connectivity::Reachable) return OnChatConnectionFailed(true);
    View()._teamChatView->SetConnection(TeamChatView::Connection::Connecting);
    // The answer comes through OnChatConnected or OnChatConnectionFailed.
    _chat->UpdateChatConnection();
}

void SocialModalController::OnChatConnected() {
    _retry.Stop();
    // Without a pending entry only the connection's state is shown. With one, the spinner goes and
    // the chat page comes up.
    if (!std::exchange(_awaitsChat, false)) return UpdateChatConnection();
    View().SetLoading(false);
    RefreshTeamState();
}

void SocialModalController::OnChatConnectionFailed(bool repeatedFailure) {
    constexpr float retryDelay = 5, shortRetryDelay = 1;
    // The player is in the team even though its chat failed, so the chat page opens all the same,
    // and RefreshTeamState tries to connect once more.
    if (_awaitsChat && _social->CurrentTeam()) {
        _awaitsChat = false;
        View().SetLoading(false);
        return RefreshTeamState();
    }
    if (View().CurrentPage() != Page::Chat) return;
    View()._teamChatView->SetConnection(TeamChatView::Connection::Lost);
    _retry.Stop();
    // One second after a first failure, five after repeated ones. Offline, each retry ends here
    // again, so it goes on every five seconds while the chat page is open.
    _retry = RetryChatConnection(repeatedFailure ? retryDelay : shortRetryDelay);
}

base::Async<> SocialModalController::RetryChatConnection(float delay) {
    co_await base::Seconds(delay);
    if (IsOpen()) UpdateChatConnection();
}

// --- A team's page

void SocialModalController::ShowTeamInfoHandler(const TeamPublicInfo& team) {
    if (!IsRefused()) View().ShowTeamInfo(team, false, {});
}

void SocialModalController::ShowCurrentTeamInfoHandler() {
    if (IsRefused()) return;
    const RPC::TeamData* team = _social->CurrentTeam();
    // The team may have been lost since the button was drawn.
    if (!team) return base::LogInfo("Trying to show own team but it not set, can't show");
    View().ShowTeamInfo(TeamPublicInfo(*team), true, _services->Resolve<BrainCloudManager>()->ProfileId());
}

void SocialModalController::CloseTeamInfoHandler() {
    _vibrations->PlayHaptic(ImpactPreset::LightImpact);
    // The team page was opened online, but what lies behind it may no longer work.
    Connectivity::Reachable ? View().HideTeamInfo() : View().ShowPage(Page::NoConnection);
}

// --- Changing a membership

base::Async<bool> SocialModalController::Confirm(std::string texts, std::string aboutName, bool isLoss, const char* yes,
                                                 const char* no) {
    const auto localization = _services->Resolve<ILocalizationManager>();
    // Names are typed by players, so they go in as literals.
    const std::string name = engine::Label::Literal(aboutName);
    const InteractableDialog question{.text = localization->getLocalizedTextWithArgs(texts + "_DESCRIPTION", {name}),
                                      .acceptTitle = localization->getLocalizedText(texts + yes),
                                      .declineTitle = localization->getLocalizedText(texts + no),
                                      .header = texts + "_TITLE",
                                      .areTextsReady = true,
                                      .isLoss = isLoss};
    const DialogAnswer answer = co_await AskPlayer(*_services, question);
    // Checked again, as the window may have closed or the connection gone while the question was
    // open.
    co_return answer == DialogAnswer::Accepted && !IsRefused();
}

// Runs an operation behind the spinner and tells its error. With leadsIntoChat, success leaves the
// spinner on, for the chat's handlers to take away.
base::Async<bool> SocialModalController::Await(base::Async<SocialResult> operation, bool leadsIntoChat) {
    View().SetLoading(true);
    // Set before the wait, because the team is entered, and its chat may answer, before the
    // operation returns.
    _awaitsChat = leadsIntoChat;
    const SocialResult result = co_await operation;
    if (!result) _awaitsChat = false;
    // If the chat has answered already, or no chat is awaited, the spinner ends here.
    if (IsOpen() && !_awaitsChat) View().SetLoading(false);
    // It may have failed because the player is in another team, as the server has told meanwhile.
    if (!result && leadsIntoChat && _social->CurrentTeam()) RefreshTeamState();
    if (IsOpen()) SocialNotices::ShowError(*_services, result.errorKey);
    co_return result.succeeded;
}

base::Async<> SocialModalController::Join() {
    if (!IsRefused()) co_await Await(_social->JoinTeam(View()._teamInfoView->Team().Id), true);
}

base::Async<> SocialModalController::Create(TeamCreationData team) {
    if (IsRefused()) co_return;
    Transaction price;
    for (const auto& [currency, amount] : SocialManager::CreateTeamPrice()) price.Spend(currency, amount);
    // Only a check; SocialManager takes the coins once the team exists. Who cannot pay is sent to
    // the store with the form kept.
    if (!_services->Resolve<IWalletManager>()->CanMakeTransaction(price)) co_return FetchCoins(std::move(team));
    co_await Await(_social->CreateTeam(team), true);
}

// Stands outside the class and takes what it needs as arguments, because the window is closed
// during the trip.
static base::Async<> GoAndComeBack(IContext& services, SocialManager& social, std::function<base::Async<>()> detour) {
    const ScreenStay stay(services);
    co_await base::NextFrame();  // the window closes first
    auto visit = Follow(std::move(detour));
    co_await visit;
    // If the player has gone somewhere else meanwhile, the window does not push itself in front of
    // him.
    if (!stay.IsUndisturbed()) co_return;
    auto window = social.ShowSocialModal(social.LastSocialModalOpeningFromTeamEvent());
    co_await window;
}

void SocialModalController::LeaveFor(std::function<base::Async<>()> detour) {
    // Started before Hide, but it waits a frame, so the window is gone when the detour begins.
    LeadOn(GoAndComeBack(*_services, *_social, std::move(detour)));
    Hide();
}

void SocialModalController::FetchCoins(TeamCreationData team) {
    // OnShow takes it from here when the window returns.
    _unpaidTeam = std::move(team);
    LeaveFor([services = _services] {
        return VisitStore(
            *services,
            {.purchasePath = "create_team", .mode = ShowMode::Immediate, .hideTabs = true, .endsWithPurchase = true});
    });
}

void SocialModalController::ShowRanks() {
    LeaveFor([services = _services] {
        return services->Resolve<LeaderboardManager>()->ShowLeaderboard(LeaderboardFilter::TeamsWorld);
    });
}

base::Async<> SocialModalController::Leave() {
    if (IsRefused()) co_return;
    // Taken before the question, so the leaving is for the team that was on the page. LeaveTeam
    // refuses if the current one differs by then.
    const std::string teamUid = View()._teamInfoView->Team().Id;
    const bool isSure = co_await Confirm("TEAMS_LEAVE", "", true, "_CONFIRM", "_DECLINE");
    if (!isSure) co_return;
    co_await Await(_social->LeaveTeam(teamUid));
    // LeaveTeam fires no CurrentTeamFetched itself when the server agrees, so the page is chosen
    // here.
    RefreshTeamState();
}

void SocialModalController::OpenEditScreen() {
    if (!IsRefused()) View().ShowEditScreen(View()._teamInfoView->Team());
}

base::Async<> SocialModalController::SaveEdits() {
    const std::optional<TeamCreationData> team = View()._editForm->TryValidate();
    // The form is checked first; the offline text appears over the save button.
    if (!team || IsRefused(&View()._saveButton->Owner())) co_return;
    const bool isSaved = co_await Await(_social->EditTeam(*team));
    // After a failure the screen stays open with what was typed, for another try.
    if (isSaved && IsOpen()) View().HideEditScreen();
}

base::Async<> SocialModalController::ToggleAdmin(TeamMemberInfo member) {
    if (IsRefused()) co_return;
    // An admin is about to be demoted, which the dialog also presents as a loss.
    const char* texts = member.IsLeader ? "ADMIN_DIALOG2" : "ADMIN_DIALOG1";
    const bool isSure = co_await Confirm(texts, member.Name, member.IsLeader);
    if (isSure) co_await Await(_social->AdminPlayer(View()._teamInfoView->Team().Id, member));
}

base::Async<> SocialModalController::Kick(TeamMemberInfo member) {
    if (IsRefused()) co_return;
    // Both questions must be accepted; declining either ends it before the server is asked.
    for (const char* texts : {"KICK_DIALOG1", "KICK_DIALOG2"}) {
        const bool isSure = co_await Confirm(texts, member.Name, true);
        if (!isSure) co_return;
    }
    co_await Await(_social->KickPlayer(View()._teamInfoView->Team().Id, member));
}

}  // namespace Zelk
