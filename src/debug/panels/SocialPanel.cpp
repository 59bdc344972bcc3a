/*
 * Draws a panel for what players do with each other: friend requests, steals, gift links, calls
 * for lives and the inbox. The field with the other player's uid is the centre of the upper rows,
 * as the list of known players fills it and the buttons read it when pressed. Uids that were sent
 * a request are kept in the preferences and join the list at a later drawing. The inbox is fetched
 * once by itself, after which the panel is refreshed to show what came.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/forms/RPCFactory.h"
#include "core/device/Preferences.h"
#include "core/time/TimeText.h"
#include "debug/panels/DebugPanelController.h"
#include "player/IAccountManager.h"
#include "protocol/backend/Steals.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "services/inbox/InboxManager.h"
#include "services/sharing/FirebaseManager.h"
#include "social/inbox/PlayerComEventsManager.h"
#include "social/teams/SocialManager.h"
#include "store/purchases/IapPurchaseProcessor.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Zelk {

// The form in which befriended uids are stored as JSON under StoredUidsKey.
struct UidData {
    DESCRIBED;
    std::vector<std::string> Uids;
};
DESCRIBE(UidData, FIELD(Uids));

namespace {

// Made-up players of the game's own server, far enough to be robbed.
constexpr const char* PredefinedUids[] = {"made-up-0003", "made-up-0005"};
constexpr const char* StoredUidsKey = "debug_stored_strings";

// Asks the server again when the panel opens.
struct InboxLook : base::Object {
    base::Async<> Fetch(base::Ref<PlayerComEventsManager> events, base::Ref<DebugPanelController> panel) {
        // Set before the wait, not after it: Refresh draws the panel again, and ShowInbox would
        // otherwise start another fetch each time.
        wasFetched = true;
        auto asking = events->GetEvents("INBOX");
        co_await asking;
        panel->Refresh();
    }
    bool wasFetched = false;
};

UidData StoredQuickUids(Preferences& preferences) {
    // If the stored text cannot be read as a list, the result is an empty one, so callers need no
    // check.
    return JsonConvertExtensions::TryDeserializeObject<UidData>(preferences.GetString(StoredUidsKey))
        .value_or(UidData());
}

void SendFriendRequest(IContext& context, const std::string& uid) {
    // No request goes out without a uid, or to the player's own.
    if (uid.empty() || uid == context.Resolve<BrainCloudManager>()->ProfileId()) return;
    context.Resolve<RPCService>()->Send(RPCFactory::AddFriendRequest(uid));
    const auto preferences = context.Resolve<Preferences>();
    UidData stored = StoredQuickUids(*preferences);
    // The request has been sent by now; this decides only whether to remember the uid. Those
    // already stored or predefined are left out, so that the list of known players shows nobody
    // twice.
    if (std::ranges::count(stored.Uids, uid) + std::ranges::count(PredefinedUids, uid) > 0) return;
    stored.Uids.push_back(uid);
    preferences->SetString(StoredUidsKey, JsonConvertExtensions::SerializeObject(stored));
}

// One of the wheel's gift cards. The server wants a purchase for each.
base::Async<> BuyAndShareGift(base::Ref<IContext> context) {
    auto sale = context->Resolve<IapPurchaseProcessor>()->Purchase(
        "coins_1", {.PurchaseSource = "debug", .ShowGenericRewardScreen = false, .SkipClaim = true});
    const bool isBought = co_await sale;
    // The purchase can take long, and the context may be gone by its end, so it is tested again
    // before use. A purchase that fails shares nothing.
    if (!isBought || !context) co_return;
    const Profile& profile = context->Resolve<IAccountManager>()->Profile();
    context->Resolve<FirebaseManager>()->ShareBuddyGiftLink(
        {.sentTime = fmt::to_string(ToUnixTimeSeconds(base::Clock::Now())),
         .giftIapUid = "pack_day_trip",
         .title = "Test send title",
         .message = "Test send message",
         .name = profile.Name(),
         .avatar = profile.Avatar(),
         .country = profile.Country()});
}

void SetCooldown(SocialManager& social, const std::string& typed) {
    const auto seconds = base::ToNumber(typed);
    // Both refusals leave the old cooldown in place and say why in the log: "abc" is no number,
    // and 0 is below the least allowed, which is 1.
    if (!seconds) return base::LogWarning("Couldn't parse to number: {}", typed);
    if (*seconds < 1) return base::LogWarning("Cooldown should be at least 1 second, attempt to set: {}", *seconds);
    social.SetAskForLivesCooldownPeriod(*seconds);
    base::LogInfo("Cooldown updated successfully to: {}", *seconds);
}

// What the server calls the sort of a message.
std::string EventTypeOf(InboxMessage::Kind kind) {
    using Kind = InboxMessage::Kind;
    // Two kinds have names of their own on the server, and a free spin goes by the name of a
    // received gift. The others keep the name they have here.
    if (kind == Kind::FriendshipRequested) return base::ToText(PlayerComEventType::Invite);
    if (kind == Kind::GiftRequested) return base::ToText(PlayerComEventType::GiftRequest);
    return base::ToText(kind == Kind::FreeSpinReceived ? Kind::GiftReceived : kind);
}

void DeleteMessage(IContext& context, size_t index) {
    const auto inbox = context.Resolve<InboxManager>();
    // A copy, because the item is removed from the inbox on the next line while its kind and
    // sender are still needed. An index outside the list makes at() throw before anything is
    // removed.
    const InboxMessage message = inbox->GetInbox().at(index).EventData;
    inbox->RemoveInboxItem(index);
    // The server finds the event by an id made of the player's own id, the word INBOX, the type
    // and the sender, so the type must be spelled as EventTypeOf gives it.
    context.Resolve<RPCService>()->Send(
        RPCFactory::RemoveEvents({fmt::format("{}:INBOX.{}.{}", context.Resolve<BrainCloudManager>()->ProfileId(),
                                              EventTypeOf(message.kind), message.FromPlayerId)}));
}

void ShowInbox(DebugPanelController& panel) {
    IContext& context = panel.Services();
    auto& look = panel.Keep<InboxLook>();
    // Shared by the first drawing and the "Fetch" button. The reference to look stays good because
    // the panel keeps that object between drawings.
    const auto fetch = [&look, events = panel.Service<PlayerComEventsManager>(), shown = base::Ref(&panel)] {
        look.Fetch(events, shown);
    };
    if (!look.wasFetched) fetch();
    const auto& messages = panel.Service<InboxManager>()->GetInbox();
    panel.Row("Inbox").Text(fmt::to_string(messages.size())).Button("Fetch", fetch);
    for (size_t i = 0; i < messages.size(); i++) {
        const InboxMessage& message = messages[i].EventData;
        panel.Paragraph(fmt::format("Event={}\nFrom={}\nName={}\nTimeCreated={}", base::ToText(messages[i].UserAction),
                                    message.FromPlayerId, message.FromName, message.CreationTimestamp));
        panel.Row().Button("Delete", [&context, i] { DeleteMessage(context, i); });
    }
}

void ShowSocialPanel(DebugPanelController& panel) {
    IContext& context = panel.Services();
    // The predefined uids come first, so the field below has a first entry to start with even when
    // nothing is stored.
    std::vector<std::string> known(std::begin(PredefinedUids), std::end(PredefinedUids));
    for (const std::string& uid : StoredQuickUids(*panel.Service<Preferences>()).Uids) known.push_back(uid);
    DebugRow other = panel.Row("Other player");
    const TypedText uid = other.Field(known[0]);
    // Marks the known player whose uid is in the field. Choosing another one writes that uid into
    // the field, which is where the buttons below look.
    panel.Row("Known ones")
        .Choice(known, int(std::ranges::find(known, *uid) - known.begin()),
                [known, uid](int chosen) { uid.Set(known[size_t(chosen)]); });
    const auto backend = panel.Service<BrainCloudManager>();
    panel.Row()
        .Button("Befriend", [&context, uid] { SendFriendRequest(context, *uid); })
        .Button("Steal 10", [backend, uid] { backend->Tell(Backend::Steal, BCStealData{*uid, 10}); })
        .Button("Buy and share a gift", [&context] { BuyAndShareGift(&context); });

    const auto social = panel.Service<SocialManager>();
    // Shows the present cooldown, and hands whatever is typed to SetCooldown, which does the
    // checking.
    panel.Row("Seconds between calls for lives")
        .Field(fmt::to_string(social->AskForLivesCooldownPeriod()),
               [social](const std::string& typed) { SetCooldown(*social, typed); });
    ShowInbox(panel);
}

}  // namespace

DEBUG_PANEL("social", ShowSocialPanel);

}  // namespace Zelk
