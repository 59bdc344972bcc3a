/*
 * Lets team mates help each other with lives, nudges and shared gifts. AskForLives and
 * NudgeTeamCoop go through CallTeam, which sends the message and starts a cooldown in the save.
 * SendHelp and ClaimIap answer a mate's message, after which RefreshGifts fetches what the server
 * has left for the player, TakeGifts books it, and ApplyGifts deletes it only when the save has
 * arrived. _underWay keeps a second tap from sending the same thing twice.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/chat/BrainCloudChatManager.h"
#include "config/IConfig.h"
#include "config/tables/Social.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/time/TimeText.h"
#include "hud/social/IRunningTeamEvent.h"
#include "player/IAccountManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/ISaveArrival.h"
#include "player/Player.h"
#include "social/teams/SocialErrors.h"
#include "social/teams/SocialManager.h"
#include "social/teams/TeamRewards.h"

namespace Zelk {

namespace {

void LogGiftEngagement(std::string_view action) { Analytics::LogEvent(SocialEngagementEvent("gift", action)); }

}  // namespace

// --- Calling the team

int SocialManager::AskForLivesCooldownPeriod() const {
    const int configured = _config->GetDefault<SocialConfig>()->AskForLivesCooldown;
    // The testers' value wins, even 0, which ends the wait at once; then a positive value from the
    // config, then the usual one.
    return _askForLivesCooldownPeriod.value_or(configured > 0 ? configured : UsualAskForLivesCooldown);
}

int SocialManager::NudgeCooldownPeriod() const {
    const int configured = _config->GetDefault<SocialConfig>()->NudgeCooldown;
    return configured > 0 ? configured : UsualNudgeCooldown;
}

double SocialManager::GetRemainingTimeToAskLives() const {
    // Asked at 1000 with a cooldown of 600, there are 400 seconds left at 1200 and -100 at 1700.
    // Zero or less means ready, so the result is not clamped.
    return Record().LastAskHelpTimestamp + AskForLivesCooldownPeriod() - double(ServerSeconds());
}

double SocialManager::GetRemainingTimeToNudgeTeamEvent() const {
    return Record().LastNudgeTimestamp + NudgeCooldownPeriod() - double(ServerSeconds());
}

bool SocialManager::CanAskForLives() const {
    return _lives->NumberOfLives() < _lives->MaxLivesWithCap() && GetRemainingTimeToAskLives() <= 0;
}

bool SocialManager::CanNudgeTeamCoop() const {
    const auto event = RunningTeamEventIn(*_context);
    const bool isRunning =
        event && event->isCoop && event->showsIcon && event->joined && !event->finished && !event->completed;
    return isRunning && GetRemainingTimeToNudgeTeamEvent() <= 0;
}

// The whole team gets these texts, so they name the profile id. The user id would open the player's account.
base::Async<SocialResult> SocialManager::AskForLives() {
    if (!CanAskForLives()) co_return SocialResult::Failure(SocialErrors::TEAMS_ASK_FOR_LIVES_COOLDOWN_ERROR);
    const ChatMessageRequest call{MessageType::AskForLives, "AskForLivesMessage from " + _backend->ProfileId()};
    auto calling = CallTeam(call, &PBGame::PBPlayer::LastAskHelpTimestamp, SocialErrors::TEAMS_ASK_FOR_LIVE_ERROR);
    co_return co_await calling;
}

base::Async<SocialResult> SocialManager::NudgeTeamCoop() {
    if (!CanNudgeTeamCoop()) co_return SocialResult::Failure(SocialErrors::TEAMS_NUDGE_COOLDOWN_ERROR);
    ChatMessageRequest call{MessageType::NudgeTeamEvent, "NudgeTeamEventMessage from " + _backend->ProfileId()};
    // CanNudgeTeamCoop has just found this event and nothing has been awaited since, so it can be
    // dereferenced.
    call.AdditionalProperties[ChatMessageAdditionalProperties::TeamEventUid] =
        TextProperty(RunningTeamEventIn(*_context)->uid);
    auto calling = CallTeam(call, &PBGame::PBPlayer::LastNudgeTimestamp, SocialErrors::TEAMS_NUDGE_ERROR);
    co_return co_await calling;
}

// lastCall names the field of the save that holds the time of this kind of call, so that one body
// serves both cooldowns.
base::Async<SocialResult> SocialManager::CallTeam(ChatMessageRequest call, double PBGame::PBPlayer::* lastCall,
                                                  const char* errorKey) {
    if (!_underWay.insert(base::ToText(call.Type)).second) co_return SocialResult::Failure({});
    LogGiftEngagement(call.Type == MessageType::AskForLives ? "ask" : "nudge");
    // Taken before the wait: a call sent at 1000 and answered at 1004 counts from 1000.
    const auto now = double(ServerSeconds());
    const bool isSent = co_await _chat->SendMessage(call);
    // Released before the result is looked at, so that a failed call can be tried again. Only a
    // sent one starts the cooldown.
    _underWay.erase(base::ToText(call.Type));
    if (!isSent) co_return SocialResult::Failure(errorKey);

    Record().*lastCall = now;
    if (!_chat->IsChatConnected()) _chat->AddLocalMessage(call.Type);
    _playerManager->ForceSave();
    co_return SocialResult();
}

// A request that the player has made on another device counts here too.
void SocialManager::RestoreAskForLivesCooldown() {
    if (GetRemainingTimeToAskLives() > 0) return;
    double latest = Record().LastAskHelpTimestamp;
    for (const auto& [id, message] : _chat->Messages()) {
        const bool isOwnRequest =
            message.GetMessageType() == MessageType::AskForLives && _chat->IsLocalUser(message.Sender.Id);
        // A message dated later than now is passed over, because it would stretch the cooldown
        // beyond its length.
        if (isOwnRequest && message.CreatedAt <= ServerSeconds()) latest = std::max(latest, double(message.CreatedAt));
    }
    // The exchange stores the new time and returns the old one. With 1000 saved and an own request
    // at 1500, the two differ and a save follows; with nothing newer they are equal and none is
    // forced.
    if (std::exchange(Record().LastAskHelpTimestamp, latest) != latest) _playerManager->ForceSave();
}

// --- Answering a mate

base::Async<SocialResult> SocialManager::SendHelp(ChatMessage request) {
    const ChatMessage* known = _chat->Messages().Find(request.Id);
    // The order matters: the id is only inserted when the help is not yet sent, so this return
    // leaves nothing behind in _underWay. A message that the chat does not know is guarded by the
    // insertion alone.
    if ((known && _chat->AlreadySentHelp(*known)) || !_underWay.insert(request.Id).second)
        co_return SocialResult::Failure({});
    LogGiftEngagement("help");
    auto helping = _backend->SendHelp({request.Sender.Id, HelpTypeLife, 1, request.Id, request.ChannelId});
    std::optional<BCSendHelpError> error = co_await helping;
    _underWay.erase(request.Id);
    // Searched for again, as the messages may have changed during the wait and the earlier pointer
    // may no longer hold.
    const ChatMessage* latest = _chat->Messages().Find(request.Id);
    if (latest && _chat->AlreadySentHelp(*latest)) error.reset();  // only the answer is missing
    if (error == BCSendHelpError::BadRequest) co_return SocialResult::Failure(SocialErrors::SEND_HELP_ERROR);
    if (error == BCSendHelpError::TooLate) co_return SocialResult::Failure(SocialErrors::HELP_TOO_LATE);
    _chat->SetLocalHelpSent(request.Id);
    // If one of the two has left the team meanwhile, there is no receipt, but the good will is paid all the same.
    if (error) PayForHelp();
    // Not awaited: the player gets the result at once, and the receipt is booked in the
    // background.
    RefreshGifts();
    co_return SocialResult();
}

// Reached from SendHelp when there is no receipt and from TakeGifts when there is one, so both pay
// the same coins and count one help.
void SocialManager::PayForHelp() {
    PayTeamReward(*_context, {{"regular", HELP_REWARD_AMOUNT}}, "help", "", [this] {
        _account->IncrementHelpCount(1);
        return true;
    });
}

// Pays nothing itself. The coins come with the receipt, which TakeGifts turns into the reward of
// the product.
base::Async<SocialResult> SocialManager::ClaimIap(ChatMessage gift) {
    if (!_underWay.insert(gift.Id).second) co_return SocialResult::Failure({});
    const bool isClaimed = co_await _chat->ClaimIap(gift);
    _underWay.erase(gift.Id);
    if (!isClaimed) co_return SocialResult::Failure(SocialErrors::LOST_ON_THE_WAY);
    _chat->SetLocalIapClaimed(gift.Id);
    RefreshGifts();
    co_return SocialResult();
}

// --- What waits on the server: lives from mates, and the coins for helps and claims

// The player sees the request fill, and should not wait for the next minute's fetch.
void SocialManager::OnChatMessageUpdated(const ChatMessage& message) {
    if (message.GetMessageType() == MessageType::AskForLives && _chat->IsLocalUser(message.Sender.Id)) RefreshGifts();
}

base::Async<> SocialManager::RefreshGifts() {
    try {
        auto fetching = _backend->Send(Backend::GetEntities, BCEntityTypes::Gift);
        ApplyGifts(co_await fetching);
    } catch (const BackendError&) {
        // A failed fetch loses nothing, since the gifts stay on the server for the next one.
        base::LogWarning("Failed to get {} entities", base::NameOf(BCEntityTypes::Gift));
    }
}

// What is fetched again meanwhile is known by its time.
base::Async<> SocialManager::ApplyGifts(std::vector<BCEntity> entities) {
    if (entities.empty()) co_return;
    const base::Ref arrival = _context->Resolve<ISaveArrival>();
    // Nothing is booked before the save has arrived. If it does not, the gifts stay where they
    // are.
    const bool mayBeBooked = co_await arrival->UntilSaveArrived();
    if (!mayBeBooked || !_backend) co_return;
    const std::vector<std::string> used = TakeGifts(entities);
    if (used.empty()) co_return;
    // The second wait is for the save that now holds the gifts. Deleting them earlier could lose
    // them if that save never arrived; when this fails, the times in the save keep them from being
    // paid again.
    const bool hasArrived = co_await arrival->UntilSaveArrived();
    if (!hasArrived || !_backend) co_return;
    for (const std::string& id : used) _backend->Tell(Backend::DeleteEntity, id);
}

std::vector<std::string> SocialManager::TakeGifts(const std::vector<BCEntity>& entities) {
    // Holds the saves back until the end of the method, so that the rewards and the times that
    // mark them as paid go out together.
    const base::Hold oneSave = _playerManager->HoldSaves();
    // A copy, so each gift is compared with the state before this batch. With 100 saved and gifts
    // at 300 and then 200, both are paid; against the live record the second would be skipped.
    const auto lastApplied = Record().LastAppliedGiftEntity;
    std::vector<std::string> used;
    int lives = 0;
    for (const BCEntity& entity : entities) {
        const auto gift = JsonConvertExtensions::TryDeserializeObject<BCGiftEntityData>(entity.Data.text, "gift");
        if (!gift) continue;
        const bool isClaim = gift->GiftType.starts_with(HelpTypeClaimed);
        // A claim carries the uid of its product behind the prefix. All claims share the prefix as
        // their key, so one time covers every product.
        const std::string type = isClaim ? std::string(HelpTypeClaimed) : gift->GiftType;
        // Gifts that cannot be read or are of an unknown type are not listed as used, and so stay
        // on the server.
        if (!isClaim && type != HelpTypeLife && type != HelpTypeHelped) continue;
        // Listed before the check of the time, so that a gift already paid is still deleted if an
        // earlier attempt did not get that far.
        used.push_back(entity.EntityId);
        if (const double* last = lastApplied.Find(type); last && double(entity.CreatedAt) <= *last) continue;

        double& newest = Record().LastAppliedGiftEntity[type];
        // An older gift later in the batch must not set the time back.
        newest = std::max(newest, double(entity.CreatedAt));
        if (isClaim) {
            const std::string productUid = gift->GiftType.substr(type.size());
            PayTeamReward(*_context, SharedRewardOf(*_config, productUid), "shared_iap", productUid);
        } else if (type == HelpTypeHelped) {
            PayForHelp();
        } else {
            LogGiftEngagement("accept");
            lives += gift->Amount;
        }
    }
    if (lives <= 0) return used;
    Record().Stats->TotalHelpsReceivedCount += lives;
    // The lives of the whole batch are added in one go and past the cap: three gifts of one life
    // make a single call with 3.
    _lives->AddLife({.Count = lives, .IsIgnoreCap = true, .Category = "social", .Family = "gifts", .Item = "accept"});
    return used;
}

}  // namespace Zelk
