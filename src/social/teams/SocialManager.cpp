/*
 * Connects the teams to the rest of the game. InitializeByContext resolves the services and
 * subscribes to the frame, the chat, the account and the connectivity; from then on those events
 * drive the fetching of the team and its gifts, the suggestions and the chat badge, until
 * ReleaseByContext unsubscribes. The rest opens and closes the social window and passes on the
 * login code for the chat in a browser.
 */
#include "social/teams/SocialManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "backend/chat/BrainCloudChatManager.h"
#include "backend/rpc/RpcCommandManager.h"
#include "base/Frame.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/WindowDoor.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "logic/locks/ILockManager.h"
#include "player/IAccountManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "protocol/rpc/Core.h"
#include "social/teams/SocialNotices.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

SERVICE(SocialManager, ISocialManager, IWebChatLogin);

static std::string TeamLockReason(IContext& context) {
    return context.Resolve<SocialManager>()->IsSocialUnlocked() ? "" : "MENU_SOCIAL_LOCK_REASON";
}
static base::Async<> OpenTeam(IContext& context) { return context.Resolve<SocialManager>()->ShowSocialModal(); }
WINDOW_DOOR(Social, {.lockReason = TeamLockReason, .open = OpenTeam});

// Whoever is removed while he plays learns it when he comes home.
class LostTeamPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    // The account is asked each time, so the popup stays due for as long as it names a lost team.
    bool ShouldShow(ScreenType) override { return !_context->Resolve<IAccountManager>()->LostTeam().empty(); }
    base::Async<bool> Show() override {
        SocialNotices::ShowLostTeam(*_context);
        co_return true;
    }

private:
    base::Ref<IContext> _context;
};
POPUP_HANDLER(LostTeamPriorityHandler);

void SocialManager::InitializeByContext(IContext& context) {
    _context = &context;
    _account = context.Resolve<IAccountManager>();
    _playerManager = context.Resolve<IPlayerManager>();
    _lives = context.Resolve<ILivesManager>();
    _backend = context.Resolve<BrainCloudManager>();
    _chat = context.Resolve<BrainCloudChatManager>();
    _config = context.Resolve<IConfig>();
    // Counting starts now, so the first periodic fetch comes a minute after the start and not in
    // the first frame.
    _lastTeamDataFetchTime = base::Clock::RealTime();

    base::Frame::Update.Add(this, &SocialManager::OnUpdate);
    // The cooldown is restored from the chat's messages, so it waits for the connection.
    _chat->ConnectedToChatSuccess.Add(this, &SocialManager::RestoreAskForLivesCooldown);
    _chat->ConnectedToChatSuccess.Add(this, &SocialManager::RefreshGifts);
    _chat->ChatMessageUpdated.Add(this, &SocialManager::OnChatMessageUpdated);
    _chat->UnreadMessagesUpdated.Add(this, &SocialManager::OnUnreadMessagesUpdated);
    _chat->KickedFromChat.Add(this, &SocialManager::FetchTeamData);
    _account->Authenticated.Add(this, &SocialManager::BrowseAhead);
    _account->TeamChanged.Add(this, &SocialManager::OnTeamChanged);
    Connectivity::Changed.Add(this, &SocialManager::OnReachabilityChanged);
    // The login may have come before the subscription above, and then its event would be missed.
    if (_backend->IsAuthenticated()) BrowseAhead();
    if (!CurrentTeam()) SettleWishToLeave();  // the login has told it
}

// Mirrors InitializeByContext: every event subscribed to there is cleared here, and a new one
// needs its line in both, or it would go on calling a released service. One RemoveAll takes off
// both handlers of ConnectedToChatSuccess.
void SocialManager::ReleaseByContext(IContext&) {
    base::Frame::Update.RemoveAll(this);
    Connectivity::Changed.RemoveAll(this);
    if (_chat) {
        _chat->ConnectedToChatSuccess.RemoveAll(this);
        _chat->ChatMessageUpdated.RemoveAll(this);
        _chat->UnreadMessagesUpdated.RemoveAll(this);
        _chat->KickedFromChat.RemoveAll(this);
    }
    if (_account) {
        _account->Authenticated.RemoveAll(this);
        _account->TeamChanged.RemoveAll(this);
    }
}

void SocialManager::OnUpdate() {
    constexpr double teamDataFetchPeriod = 60;
    // After a fetch at 100 nothing happens up to 160. This method does not move the time on
    // itself; FetchTeamData has to, or every later frame would ask again.
    if (base::Clock::RealTime() <= _lastTeamDataFetchTime + teamDataFetchPeriod || !CurrentTeam()) return;
    FetchTeamData();
    RefreshGifts();
}

// Hundreds of members come with the suggestions, so only for a player who can be shown them.
void SocialManager::BrowseAhead() {
    if (!CurrentTeam() && IsSocialUnlocked()) BrowseTeams();
}

// Looked up on each call. Code that awaits should call it again afterwards instead of keeping the
// reference, as CallTeam does.
PBGame::PBPlayer& SocialManager::Record() const { return _playerManager->Player()->PlayerDO(); }

// --- The window and its badge

bool SocialManager::IsSocialUnlocked() const {
    return !_context->Resolve<ILockManager>()->IsLocked("social", LockItemType::Social);
}

base::Async<> SocialManager::ShowSocialModal(bool fromTeamEvent) {
    // Set before the window opens, so that it can already read where it was opened from.
    _lastSocialModalOpeningFromTeamEvent = fromTeamEvent;
    auto window = _context->Resolve<IModalsBuilder>()->Open<ModalsController>(
        {}, {.mode = ShowMode::Delayed, .tag = "Social", .type = ModalsType::Social});
    co_await window;
}

void SocialManager::HideSocialModal() {
    if (!_context->Resolve<IModalsManager>()->IsShowingModal(ModalsType::Social)) return;
    _context->Resolve<IModalsBuilder>()->CreateModalView(ModalsType::Social).Hide();
}

void SocialManager::OnUnreadMessagesUpdated(int count) {
    // With the window up, new messages count as read at once and do not reach the badge.
    if (_context->Resolve<IModalsManager>()->IsShowingModal(ModalsType::Social, true)) return MarkAllAsRead();
    // Without a team the badge is zero, whatever the chat counts: 7 unread messages show as 0.
    _context->Resolve<GameNotificationManager>()->Leaf("Chat").SetNotifier(CurrentTeam() ? count : 0);
}

// The suggestions were for somebody else: a team that has removed the player is none any more.
void SocialManager::OnTeamChanged() {
    _browsedTeams.clear();
    OnUnreadMessagesUpdated(0);
    SettleWishToLeave();
}

void SocialManager::MarkAllAsRead() {
    _context->Resolve<GameNotificationManager>()->Leaf("Chat").SetNotifier(0);
    _chat->MarkAllAsRead();
}

// --- The chat in a browser

void SocialManager::SendLoginChallenge(const std::string& code) { AnswerLoginChallenge(code); }

// The code is taken by value because the caller does not wait, and a reference could be gone once
// this has been suspended.
base::Async<> SocialManager::AnswerLoginChallenge(std::string code) {
    // Find may give nothing, and then the code is dropped silently. A failed answer is only
    // logged, so the caller learns of neither.
    const auto commands = _context->Find<RpcCommandManager>();
    if (!commands) co_return;
    RPC::ChatLoginChallenge challenge;
    challenge.Uuid = std::move(code);
    const RPC::ChatLoginChallenge answer = co_await commands->Send(challenge);
    if (answer.IsFailure()) base::LogError("The login challenge has failed: {}", answer.ResponseStatus->Message.View());
}

}  // namespace Zelk
