/*
 * Carries out one link, by a coroutine for each kind that CarryOut() picks. Actions and windows
 * are checked against what the player has open, and wait for their turn where another window could
 * be in the way. Gifts first go through ValidateUntilAnswered(), and what they contain is read
 * from the backend's copy of the link; the payment then takes a mark from DeepLinkManager, which
 * keeps one uid from being paid twice. The LinkEnd that comes back tells the caller whether to
 * forget the link or keep it, and BadData is thrown for links that cannot be carried out.
 */
#include "extras/links/DeepLinkCommands.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "backend/links/AskAboutLink.h"
#include "base/Clock.h"
#include "base/Patience.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/device/MultiDevice.h"
#include "core/log/BDebug.h"
#include "extras/gifts/Gifts.h"
#include "extras/links/DeepLinkManager.h"
#include "extras/links/DeeplinkExecutionManager.h"
#include "hud/actions/ShowScreenAction.h"
#include "hud/links/GiftDoors.h"
#include "hud/links/LinkedScreen.h"
#include "logic/actions/SimpleActionController.h"
#include "player/IPlayerManager.h"
#include "player/wallet/TransactionTag.h"
#include "services/sharing/FirebaseManager.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

ScreenType GetScreenType(const DeepLinkData& link) {
    return GetScreenByString(link.Param(DeepLinkFactory::SCREEN_PARAMETER));
}

namespace {

using Scheduled = DeeplinkExecutionManager::Kind;

// A parameter that is there but empty passes; one that is missing ends the link with BadData.
std::string RequiredParam(const DeepLinkData& link, const char* name) {
    if (!link.Params.contains(name)) throw base::BadData(fmt::format("it has no \"{}\"", name));
    return link.Param(name);
}

// --- Actions ---

ActionParams ParamsOfAction(const DeepLinkData& link) {
    // What is left after the action's own name are the arguments meant for the action.
    ActionParams params = link.Params;
    params.erase("action");
    return params;
}

// Nor does a link take the player out of a level.
bool MayLeadToItsScreen(IContext& context, const DeepLinkData& link) {
    const ScreenType screen = GetScreenType(link);
    const LinkedScreen* linked = base::Registry<LinkedScreen>::Find(base::ToText(screen));
    if (HasAny(ScreenType::Levels, context.Resolve<IScreensManager>()->TargetScreen())) return false;
    // EpisodeScreen needs no registered LinkedScreen. Any other screen needs one that is open, so
    // an unknown name leads nowhere.
    return screen == ScreenType::EpisodeScreen || (linked && linked->isOpen(context));
}

// Says so to a player who has tapped a link to something that he does not have yet, or no longer.
bool IsOpen(IContext& context, const SimpleAction& action, const ActionParams& params) {
    if (action.CanBeExecuted(context, params)) return true;
    context.Resolve<IFloatingTextManager>()->ShowFloatingText("LINK_NOT_OPEN");
    return false;
}

// An action may last as long as its window is open, and the links behind it do not wait for that without end.
base::Async<> AwaitAction(base::Async<> action) {
    base::Patience patience("the end of a link's action", 20, base::Clock::Time);
    while (!action.IsDone() && patience.Lasts()) co_await base::NextFrame();
    // An action that is still running is not awaited here, since that would wait for it without
    // limit after all.
    if (action.IsDone()) co_await action;
}

base::Async<LinkEnd> DeeplinkPromoCommand(IContext& context, DeepLinkData link) {
    const auto actions = context.Resolve<SimpleActionController>();
    const std::string name = RequiredParam(link, "action");
    const bool leavesScreen = name == "ShowScreen";
    // Refused without a word to the player, unlike the actions that IsOpen() checks.
    if (leavesScreen && !MayLeadToItsScreen(context, link)) co_return LinkEnd::Done;
    // A window of its own would wait behind the one that is open, and be forgotten if that leads to another screen.
    const SimpleAction* action = base::Registry<SimpleAction>::Find(name);
    // An action that is not registered counts as one that opens a window.
    const bool opensWindow = !leavesScreen && !(action && action->NeverFromLinks);
    const bool getsTurn =
        HasAny(ScreenType::Map | ScreenType::Levels, context.Resolve<IScreensManager>()->TargetScreen());
    // The turn is waited for if a modal is showing and the player is on, or on the way to, the map
    // or a level. Otherwise the action starts at once.
    if (opensWindow && getsTurn && context.Resolve<IModalsManager>()->IsShowingAModal(true))
        co_await context.Resolve<DeeplinkExecutionManager>()->Turn(Scheduled::Modal);
    // Links that the game made itself may run actions that are closed to links from outside, so
    // IsOwn must not be set for a link that came as an address.
    const auto running = AwaitAction(link.IsOwn ? actions->ExecuteAction(name, ParamsOfAction(link))
                                                : actions->ExecuteActionFromLink(name, ParamsOfAction(link)));
    co_await running;
    co_return LinkEnd::Done;
}

base::Async<LinkEnd> DeepLinkOpenModalCommand(IContext& context, DeepLinkData link) {
    const SimpleAction action = SimpleActionController::GetAction(RequiredParam(link, "action"));
    ActionParams params = ParamsOfAction(link);
    // The link has waited for its turn by the time the window opens, so the window must not queue
    // once more. This overrides what the link itself says.
    params[DeepLinkFactory::IMMEDIATE_SHOW_MODE_PARAMETER] = "true";
    if (!action.CanBeExecuted || !IsOpen(context, action, params)) co_return LinkEnd::Done;

    co_await context.Resolve<DeeplinkExecutionManager>()->Turn(Scheduled::Modal);
    // If the screen cannot be reached, the window still opens, on the screen where the player is.
    if (MayLeadToItsScreen(context, link)) {
        const auto arrival = context.Resolve<SimpleActionController>()->ExecuteActionFromLink("ShowScreen", params);
        co_await arrival;
    }
    // A level may have been played since it was asked.
    if (!IsOpen(context, action, params)) co_return LinkEnd::Done;
    const auto opening = AwaitAction(action.Execute(context, params));
    co_await opening;
    co_return LinkEnd::Done;
}

// --- Gifts ---

struct Refusal {
    const char *titleId, *textId;
};
constexpr Refusal somebodyWasFaster{"GIFT_TAKEN_TITLE", "GIFT_TAKEN_TEXT"};
constexpr Refusal usedOrOver{"GIFT_GONE_TITLE", "GIFT_GONE_TEXT"};

// There are four outcomes: no answer, a refusal to be told, a registered link, or an answer with
// neither of the last two. The last one ends the link without a message.
struct Validation {
    bool isAnswered = true;
    std::optional<DeepLinkData> registered = {};  // the backend's copy, which alone is believed; none if it is refused
    std::optional<Refusal> refusal = {};
};

base::Async<Validation> Validate(IContext& context, DeepLinkData link) {
    const std::string uid = link.Param("uid");
    // Without a uid there is nothing to ask about. It counts as answered, so the player is not
    // offered another try.
    if (uid.empty()) co_return Validation{};
    // This gift has been marked here and the backend may not know yet, so it could still call the
    // link valid.
    if (context.Resolve<DeepLinkManager>()->IsWaitingForConsumption(uid)) co_return Validation{.refusal = usedOrOver};

    // Held until this coroutine ends, so the loading display is released before a refusal or the
    // offer to try again is shown.
    const base::Hold loading = context.Resolve<DeeplinkExecutionManager>()->ShowLoading();
    const auto answer = AskAboutLink(*context.Resolve<BrainCloudManager>(), Backend::IsLinkValid, uid);
    const std::optional<BCDeepLinkData> reply = co_await answer;
    if (!reply) co_return Validation{.isAnswered = false};
    auto registered = DeepLinkFactory::GenerateFromUrl(reply->Deeplink);
    if (reply->LinkStatus == SocialLinkStatus::MaxReached) co_return Validation{.refusal = somebodyWasFaster};
    if (reply->LinkStatus != SocialLinkStatus::Success) co_return Validation{.refusal = usedOrOver};
    // The type must be the same in both. A link that poses as a GenericGift with the uid of a
    // BuddyGift gives nothing.
    if (!registered || registered->Type != link.Type) co_return Validation{};
    co_return Validation{.registered = std::move(registered)};
}

base::Async<> Tell(IContext& context, Refusal refusal) {
    co_await context.Resolve<DeeplinkExecutionManager>()->Turn(Scheduled::BuddyGift);
    const auto texts = context.Resolve<ILocalizationManager>();
    context.Resolve<GenericModalFactory>()->ShowWithOkCloseButton(texts->getLocalizedText(refusal.titleId),
                                                                  texts->getLocalizedText(refusal.textId));
}

// Asks again for as long as the backend is silent and the player agrees. A refusal is an answer
// too and ends the loop once it has been told.
base::Async<Validation> ValidateUntilAnswered(IContext& context, DeepLinkData link) {
    for (int failures = 1;; failures++) {
        const auto asking = Validate(context, link);
        const Validation validation = co_await asking;
        if (validation.refusal) co_await Tell(context, *validation.refusal);
        if (validation.isAnswered) co_return validation;
        co_await context.Resolve<DeeplinkExecutionManager>()->Turn(Scheduled::Modal);
        // The count starts at 1, so the second silence in a row is offered with 2.
        const auto choice = context.Resolve<GenericModalFactory>()->OfferToTryAgain(failures);
        if (!co_await choice) co_return validation;
    }
}

RewardMark MarkOf(IContext& context, const DeepLinkData& link) {
    // The link is copied into the mark, which may be called long after the command's own copy is
    // gone.
    return [links = context.Resolve<DeepLinkManager>(), link] { return links && links->MarkAsExecuted(link); };
}

// Empty if it gives nothing.
RewardDict ParseRewards(IContext& context, const std::string& rawReward) {
    // A refused or unregistered link arrives here as an empty text, which is no error and is not
    // logged.
    if (rawReward.empty()) return {};
    RewardDict gifts = RewardsUtility::RewardStringToDict(rawReward).value_or(RewardDict());
    if (gifts.empty()) {
        BDebug::LogError(LogCat::DeepLink, "Gift reward failed to deserialize: {}", rawReward);
        return {};
    }
    FilterGifts(context, gifts);
    if (gifts.empty()) BDebug::LogError(LogCat::DeepLink, "Gift reward has no valid amount: {}", rawReward);
    return gifts;
}

GiftModalOptions LookOfGift(const DeepLinkData& link) {
    // Those who write such links encode the texts as a form does.
    const auto text = [&](const char* name) {
        std::string value = link.Param(name);
        // Must come before Unescape(): "1%2B1" then becomes "1+1", while the other order would
        // turn its plus into a space.
        std::ranges::replace(value, '+', ' ');
        return Unescape(value);
    };
    const std::string mode = link.Param(DeepLinkFactory::IMMEDIATE_SHOW_MODE_PARAMETER);
    // Three spellings mean immediate; anything else, a missing mode included, means delayed.
    const bool isImmediate = mode == "true" || mode == "Immediate" || mode == "0";
    return {text("title"), text("subtitle"), text("message"), isImmediate ? ShowMode::Immediate : ShowMode::Delayed};
}

base::Async<LinkEnd> AwardGiftCommand(IContext& context, DeepLinkData link) {
    const Validation validation = co_await ValidateUntilAnswered(context, link);
    if (!validation.isAnswered) co_return LinkEnd::Unanswered;
    // The reward comes from the backend's copy, so an amount edited into the tapped link has no
    // effect. Texts and show mode are still read from the tapped link.
    const RewardDict gifts = ParseRewards(context, validation.registered ? validation.registered->Param("reward") : "");
    if (gifts.empty()) co_return LinkEnd::Done;

    co_await context.Resolve<DeeplinkExecutionManager>()->Turn(Scheduled::Gift);
    const GiftSource source{TransactionTag::Gift, "social", "gifts", "deeplink"};
    // The gifts are filtered again in there, as an event may have ended during the wait for the
    // turn. The mark gets the tapped link, because the save knows the gift by that address.
    AwardGifts(context, gifts, source, MarkOf(context, link), LookOfGift(link));
    co_return LinkEnd::Done;
}

base::Async<LinkEnd> AcceptBuddyGiftCommand(IContext& context, DeepLinkData link) {
    const std::string sender = link.Param("from_uid");
    // Compared by public id, the form in which the link names its sender. A player's own gift ends
    // here, before the backend is asked.
    if (sender.empty() || sender == FirebaseManager::PublicId(context.Resolve<MultiDevice>()->GetUserId())) {
        BDebug::Log(LogCat::DeepLink, "Buddy gift user id is equal to own id");
        co_return LinkEnd::Done;
    }
    const Validation validation = co_await ValidateUntilAnswered(context, link);
    if (!validation.isAnswered) co_return LinkEnd::Unanswered;
    if (!validation.registered) co_return LinkEnd::Done;
    const DeepLinkData& sent = *validation.registered;
    const BuddyGift gift{sent.Param("iap_uid"), sent.Param("from_name"), sent.Param("from_avatar")};
    if (gift.iapUid.empty()) BDebug::LogError(LogCat::DeepLink, "Accepted buddy gift has empty iap!");

    const auto cards = context.Find<IBuddyGiftCards>();
    // Without anyone to show the card the gift is neither marked nor forgotten, so the saved
    // address brings it back at the next start.
    if (!cards) co_return LinkEnd::PutOff;
    co_await context.Resolve<DeeplinkExecutionManager>()->Turn(Scheduled::BuddyGift);
    const auto card = cards->Receive(gift, MarkOf(context, link));
    const bool isAnswered = co_await card;
    if (!isAnswered) co_return LinkEnd::PutOff;
    // If the card has made the mark and the uid is still waiting to be consumed, this changes
    // nothing.
    context.Resolve<DeepLinkManager>()->MarkAsExecuted(link);  // also when it was declined
    co_return LinkEnd::Done;
}

// --- Shares, which only count who has installed the game for them ---

base::Async<LinkEnd> CountInstall(IContext& context, BaseEvent event) {
    // Links wait for the first screen, and by then the running session is counted.
    if (context.Resolve<IPlayerManager>()->GetSessionNumber() <= 1) Analytics::LogEvent(event);
    co_return LinkEnd::Done;
}

}  // namespace

// Not a coroutine itself, so a missing parameter of a share or an unknown type throws from the
// call and not from the await. A caller needs both inside its try block.
base::Async<LinkEnd> CarryOut(IContext& context, DeepLinkData link) {
    switch (link.Type) {
    case DeepLinkType::Promo:
        return DeeplinkPromoCommand(context, link);
    case DeepLinkType::Modal:
        return DeepLinkOpenModalCommand(context, link);
    case DeepLinkType::GenericGift:
        return AwardGiftCommand(context, link);
    case DeepLinkType::BuddyGift:
        return AcceptBuddyGiftCommand(context, link);
    case DeepLinkType::PoiShare:
        return CountInstall(context, PoiInstallEvent(RequiredParam(link, "poi_uid"), RequiredParam(link, "from_uid")));
    case DeepLinkType::ArtSelfieShareInstall:
        return CountInstall(context, ArtSelfieInstallEvent());
    default:
        throw base::BadData(fmt::format("<color=red>Command not found for type '{}'</color>", base::ToText(link.Type)));
    }
}

}  // namespace Zelk
