/*
 * Keeps links in a queue and carries them out one after another, from the first screen on and
 * while the game is in the foreground. Addresses of gifts are also written to the save, so they
 * survive a restart until they are done. A paid gift moves from that list to a second one of uids,
 * which ConsumeAll() reports to the backend once the save has arrived there. Whatever may have
 * made work possible calls UpdateCurrentDeepLink() or AutoConsumeFromPendingToBeConsumed(), and
 * both do nothing if their work is not due or is already running.
 */
#include "extras/links/DeepLinkManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "extras/links/DeepLinkCommands.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/ISaveArrival.h"
#include "player/Player.h"
#include "protocol/backend/Links.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(DeepLinkManager, IDeepLinkNotifier);

// Until this has run, _playerContext is null and links are queued but not carried out.
static void LaunchLinks(IContext& context) { context.Resolve<DeepLinkManager>()->Launch(context); }
GAME_HOOK(FirstScreenShown, Features, LaunchLinks);

// Of the queue and of the save: a flood of links must not fill either.
static constexpr size_t mostWaitingLinks = 32;

void DeepLinkManager::InitializeByContext(IContext& context) {
    _playerManager = context.Resolve<IPlayerManager>();
    _backend = context.Resolve<BrainCloudManager>();
    _arrival = context.Resolve<ISaveArrival>();
    const auto account = context.Resolve<IAccountManager>();
    account->ProfileUpdated.Add(this, &DeepLinkManager::ProfileUpdatedHandler);
    account->Authenticated.Add(this, &DeepLinkManager::AutoConsumeFromPendingToBeConsumed);
    Connectivity::Changed.Add(this, &DeepLinkManager::OnReachabilityChanged);
}

void DeepLinkManager::ReleaseByContext(IContext&) {
    // Cleared first, so that nothing can start a new Drain() while the rest is taken down.
    _playerContext = nullptr;
    _drain.Stop();
    _consuming.Stop();
    _queue.clear();
    _unanswered.clear();
    Connectivity::Changed.RemoveAll(this);
}

void DeepLinkManager::Launch(IContext& context) {
    _playerContext = &context;
    RestoreSavedLinks();
}

// Null as long as there is no player. ConsumeAll() asks for it anew after each wait instead of
// keeping the pointer.
PBGame::PBPlayer* DeepLinkManager::Record() const {
    const auto player = _playerManager->Player();
    return player ? &player->PlayerDO() : nullptr;
}

// --- Coming in ---

void DeepLinkManager::NotifyUrl(const std::string& url) {
    if (auto link = DeepLinkFactory::GenerateFromUrl(url)) Notify(std::move(*link));
}

void DeepLinkManager::NotifyAction(const std::string& action, const std::string& actionParams) {
    DeepLinkData link = DeepLinkFactory::GenerateFromAction(action, actionParams);
    link.IsOwn = true;
    Notify(std::move(link));
}

void DeepLinkManager::Notify(DeepLinkData link) {
    if (link.Type == DeepLinkType::None || _queue.size() >= mostWaitingLinks) return;
    _queue.push_back(std::move(link));
    // Saved before it is carried out, so a gift is not lost if the game ends in the middle of it.
    SaveGiftAddresses();
    UpdateCurrentDeepLink();
}

void DeepLinkManager::OnApplicationFocus(bool focus) {
    // Going to the background does not stop a running command; Drain() looks at this before it
    // takes the next link.
    _isInBackground = !focus;
    UpdateCurrentDeepLink();
}

void DeepLinkManager::OnReachabilityChanged(bool isReachable) {
    if (!isReachable) return;
    // The list is emptied before the links are queued, so one that stays unanswered again joins a
    // fresh list and is not tried twice in this loop.
    for (DeepLinkData& link : std::exchange(_unanswered, {})) Notify(std::move(link));
}

// --- What outlives a restart ---

void DeepLinkManager::SaveGiftAddresses() {
    PBGame::PBPlayer* record = Record();
    if (!record) return;
    auto& saved = record->PendingToBeExecutedDeepLinks;
    for (const DeepLinkData& link : _queue) {
        if (!link.IsGift() || std::ranges::count(saved, link.Url) > 0 || saved.size() >= mostWaitingLinks) continue;
        saved.push_back(link.Url);
        _playerManager->ForceSave();
    }
}

void DeepLinkManager::RestoreSavedLinks() {
    if (!_playerContext || !Record()) return;
    std::erase_if(Record()->PendingToBeExecutedDeepLinks, [this](const std::string& url) {
        const auto link = DeepLinkFactory::GenerateFromUrl(url);
        if (!link || !link->IsGift()) return true;
        // A link that is already queued, or just being carried out, is not added a second time.
        if (std::ranges::count(_queue, url, &DeepLinkData::Url) == 0) _queue.push_back(*link);
        return false;
    });
    // Links that came in before there was a player could not be saved then, and are saved now.
    SaveGiftAddresses();
    AutoConsumeFromPendingToBeConsumed();
    UpdateCurrentDeepLink();
}

void DeepLinkManager::ForgetAddress(const DeepLinkData& link) {
    if (std::erase(Record()->PendingToBeExecutedDeepLinks, link.Url) > 0) _playerManager->Save();
}

bool DeepLinkManager::IsWaitingForConsumption(const std::string& uid) const {
    return std::ranges::count(Record()->PendingToBeConsumedDeepLinks, uid) > 0;
}

// The guard against double payment: false if the uid is already waiting, and the gift's mark then
// refuses. It needs a loaded player, as Record() is not checked.
bool DeepLinkManager::MarkAsExecuted(const DeepLinkData& link) {
    const std::string uid = link.Param("uid");
    if (IsWaitingForConsumption(uid)) return false;
    ForgetAddress(link);
    Record()->PendingToBeConsumedDeepLinks.push_back(uid);
    return true;
}

void DeepLinkManager::AutoConsumeFromPendingToBeConsumed() {
    const bool isDue = Record() && !Record()->PendingToBeConsumedDeepLinks.empty();
    if (isDue && _consuming.IsDone() && _backend->IsAuthenticated()) _consuming = ConsumeAll();
}

base::Async<> DeepLinkManager::ConsumeAll() {
    while (!Record()->PendingToBeConsumedDeepLinks.empty()) {
        const std::string uid = Record()->PendingToBeConsumedDeepLinks.front();
        // The backend hears of the gift after the save that holds it has arrived. The other way
        // round, a lost save would leave a used link and no gift.
        const bool hasArrived = co_await _arrival->UntilSaveArrived();
        if (!hasArrived) co_return;
        try {
            co_await _backend->Send(Backend::ConsumeDeeplink, uid);
        } catch (const BackendError&) {
            BDebug::LogError(LogCat::DeepLink, "Couldn't consume deeplink: {}", uid);
            // The uid stays on the list and is sent again when consuming is next started.
            co_return;
        }
        std::erase(Record()->PendingToBeConsumedDeepLinks, uid);
        _playerManager->Save();
    }
}

// --- Carrying out ---

void DeepLinkManager::UpdateCurrentDeepLink() {
    // A second Drain() beside a running one would carry out the same front link again.
    if (_playerContext && !_isInBackground && !_queue.empty() && _drain.IsDone()) _drain = Drain();
}

base::Async<> DeepLinkManager::Drain() {
    const auto screens = _playerContext->Resolve<IScreensManager>();
    while (!_queue.empty()) {
        // At least one frame passes before each link, even without a transition.
        do co_await base::NextFrame();
        while (screens->IsTransitionInProgress());
        if (_isInBackground) co_return;

        // A copy, while the original stays at the front of the queue until the command ends, so
        // RestoreSavedLinks() can still find it there.
        const DeepLinkData link = _queue.front();
        LinkEnd end = LinkEnd::Done;
        try {
            const auto command = CarryOut(*_playerContext, link);
            end = co_await command;
        } catch (const base::Cancelled&) {
            // A command that is cut short keeps its saved address. After any other exception the
            // end remains Done, and the link is forgotten.
            end = LinkEnd::PutOff;
        } catch (const std::exception& error) {
            BDebug::LogError(LogCat::DeepLink, "The link {} is dropped: {}", link.ToString(), error.what());
        }
        // ReleaseByContext() has emptied the queue in that case, and pop_front() must not be
        // called on an empty one.
        if (!_playerContext) co_return;
        _queue.pop_front();
        if (end == LinkEnd::Done) ForgetAddress(link);
        if (end == LinkEnd::Unanswered) _unanswered.push_back(link);
        // Reports a gift that this link has just marked, without waiting for the next login.
        AutoConsumeFromPendingToBeConsumed();
    }
}

}  // namespace Zelk
