// The template of our messages, and the actions that the dashboard can chain to their buttons.
#include "core/log/BDebug.h"
#include "services/liveops/client/DashboardText.h"
#include "services/liveops/client/InterstitialsManager.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// The keys here are the ones that DisplayPopup and TryAddButton read, so both sides must change
// together. The edges are fractions: "Button 1" takes the left half between 0.75 and 1, "Button 2"
// the right half. Both are off until the dashboard turns them on.
constexpr const char* popupDefaults = R"({
    "Background Image": "", "Show Cancel Button": true, "Tags": "",
    "Button 1": {"Use": false, "Left": 0, "Top": 0.75, "Right": 0.5, "Bottom": 1},
    "Button 2": {"Use": false, "Left": 0.5, "Top": 0.75, "Right": 1, "Bottom": 1}})";
// Purchase reads these four keys by the same names.
constexpr const char* purchaseDefaults =
    R"({"IAP": "", "ContentList": "", "Analytic Reason": "interstitial", "Analytic Location": "interstitial"})";

// A missing argument, or one that is no text, gives an empty text.
std::string TextArgument(const ActionContext& action, const char* name) {
    return DashboardText::Of(action.arguments->value(name, base::Json()));
}

// Throws if the dashboard has given an edge or "Use" of the wrong kind.
void TryAddButton(std::vector<InterstitialButton>& buttons, const ActionContext& message, const std::string& name) {
    const base::Json button = message.arguments->value(name, base::Json());
    // A button that is missing is passed over. One that is there must have "Use", and its edges
    // are read only when that is true.
    if (button.is_null() || !button.at("Use").get<bool>()) return;
    const auto edge = [&](const char* side) { return button.at(side).get<float>(); };
    // The function and the name are copied, because the button may be pressed long after this
    // message object is gone. Pressing "Button 1" runs the action "Button 1 Action".
    buttons.push_back({edge("Left"), edge("Top"), edge("Right"), edge("Bottom"),
                       [run = message.RunTrackedAction, name] { run(name + " Action"); }});
}

}  // namespace

// Called once from the constructor. The names and argument keys are what the dashboard refers to,
// so renaming one cuts off messages already set up there.
void InterstitialsManager::DefineActions() {
    using Self = InterstitialsManager;
    _service.DefineAction("Vantor LiveOps Interstitial",
                          {popupDefaults, {this, &Self::DisplayPopup}, {this, &Self::DestroyPopups}});
    _service.DefineAction("purchaseIAP", {purchaseDefaults, {this, &Self::Purchase}});
    _service.DefineAction("giftingItems", {R"({"ContentList": ""})", {this, &Self::Gift}});
    _service.DefineAction("deepLink", {R"({"Command": "", "Params": ""})", {this, &Self::FollowDeepLink}});
}

// The service may go on with its next message while this one is still on the screen.
void InterstitialsManager::DisplayPopup(const ActionContext& message) {
    InterstitialControllerContext popup;
    popup.UniqueID = message.messageId;
    popup.ImagePath = TextArgument(message, "Background Image");
    for (auto& tag : DashboardText::Split(TextArgument(message, "Tags"), ';')) popup.Tags.insert(std::move(tag));
    // Compared rather than converted: a missing value or one of another kind gives false, where
    // get<bool>() would throw.
    popup.ShowCancelButton = message.arguments->value("Show Cancel Button", base::Json()) == true;
    // If a button throws, this is left before Display, so no half-built popup appears.
    for (const char* name : {"Button 1", "Button 2"}) TryAddButton(popup.buttons, message, name);
    BDebug::Log(LogCat::Analytics, "The interstitial '{}' was successfully queued.", message.messageId);
    if (_setup.popups) _setup.popups->Display(std::move(popup));
    message.Dismissed();
}

void InterstitialsManager::DestroyPopups() {
    if (_setup.popups) _setup.popups->DestroyPopups();
}

void InterstitialsManager::Purchase(const ActionContext& action) {
    action.Dismissed();
    const IAPPurchaseRequest request{TextArgument(action, "IAP"), ParseRewardsList(TextArgument(action, "ContentList")),
                                     TextArgument(action, "Analytic Reason"),
                                     TextArgument(action, "Analytic Location")};
    // The id is consumed when the game reports success; a purchase that fails leaves it
    // unconsumed.
    _setup.IAPPurchaseHandler(request, ConsumingOnSuccess(action));
}

void InterstitialsManager::Gift(const ActionContext& action) {
    _setup.GiftingHandler("screen_Interstitial", ParseRewardsList(TextArgument(action, "ContentList")),
                          ConsumingOnSuccess(action));
}

// Takes no callback, so following a link does not consume the message.
void InterstitialsManager::FollowDeepLink(const ActionContext& action) {
    _setup.DeeplinkHandler(TextArgument(action, "Command"), TextArgument(action, "Params"));
}

// The game may answer much later, when another message is on the screen or another user plays.
LeanplumLiveOpsSetupSettings::OnDone InterstitialsManager::ConsumingOnSuccess(const ActionContext& action) {
    // All is captured by value, with the user as of now. If user A starts a purchase and B plays
    // when the answer comes, the ids differ and nothing is stored; otherwise A's message would
    // count as consumed for B. The reference is tested first, since the manager may be gone by
    // then.
    return [self = base::Ref(this), id = action.messageId, userId = _service.UserId()](bool success) {
        if (success && self && self->_service.UserId() == userId) self->SetConsumed(id);
    };
}

// "coins:100, lives:2" is cut into "coins:100" and " lives:2", and gives coins with 100 and lives
// with 2, in that order. A name that occurs twice gives two entries.
ContentList InterstitialsManager::ParseRewardsList(std::string_view commaList) {
    ContentList content;
    for (const std::string& piece : DashboardText::Split(commaList, ',')) {
        const std::string item = DashboardText::Trimmed(piece);
        // A trailing comma or a double one is passed over without a log line.
        if (item.empty()) continue;
        // The item is not empty here, so there is at least one piece, and front() and back() are
        // valid. For "coins" both are the same piece, and for "a:b:3" there are three; the size
        // check refuses both.
        const auto parts = DashboardText::Split(item, ':');
        const std::string name = DashboardText::Trimmed(parts.front());
        const auto amount = DashboardText::ToInteger(DashboardText::Trimmed(parts.back()));
        // Tests whether there is an amount, not its value, so "coins:0" is accepted.
        if (parts.size() == 2 && !name.empty() && amount) {
            content.emplace_back(name, *amount);
        } else {
            BDebug::LogError(LogCat::Analytics, "Invalid game item list format: {}", item);
        }
    }
    return content;
}

}  // namespace Zelk
