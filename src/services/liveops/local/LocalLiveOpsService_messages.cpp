// The service's action manager. It never waits for a message or an action to report itself dismissed: some never do.
#include "services/liveops/local/LocalLiveOpsService.h"

#include <nlohmann/json.hpp>

namespace Zelk {

void LocalLiveOpsService::DefineAction(const std::string& name, ActionDefinition definition) {
    // A second definition under the same name replaces the first.
    _actions[name] = std::move(definition);
}

void LocalLiveOpsService::TriggerMessages(const std::string& eventName, std::optional<double> value) {
    if (!_content) return;
    for (const base::Json& message : (*_content)["messages"]) {
        if (message["event"].get_ref<const std::string&>() != eventName) continue;
        // An event without a value counts as 0. With atLeast 5, a value of 5 passes, since 5 < 5
        // is false, while 4 or no value is skipped.
        if (message.contains("atLeast") && base::Json(value.value_or(0)) < message["atLeast"]) continue;
        const auto isSame = [&](const Document& waiting) { return (*waiting)["id"] == message["id"]; };
        // A message waits at most once, by its id. Once it has been offered and not delayed, a
        // further event can trigger it again.
        if (std::ranges::any_of(_triggered, isSame) || std::ranges::any_of(_delayed, isSame)) continue;
        // The pointer leads to the message but shares ownership of the whole content, so the
        // message stays valid after _content is replaced.
        _triggered.emplace_back(_content, &message);
    }
}

void LocalLiveOpsService::TriggerDelayedMessages() {
    // Delayed messages go ahead of newly triggered ones and are asked about again at the next
    // unpaused OfferMessages.
    _triggered.insert(_triggered.begin(), _delayed.begin(), _delayed.end());
    _delayed.clear();
}

void LocalLiveOpsService::OfferMessages() {
    if (_isPaused) return;
    // The list is taken out before the loop, so messages triggered by a responder wait for the
    // next round. The guard keeps one failing message from holding up the others.
    for (const Document& message : std::exchange(_triggered, {})) base::Guard([&] { Offer(message); });
}

void LocalLiveOpsService::Offer(const Document& message) {
    const ActionContext context = ContextOf((*message)["id"].get<std::string>(), *message);
    const auto choice = ShouldDisplayMessage ? ShouldDisplayMessage(context) : MessageDisplayChoice::Show;
    if (choice == MessageDisplayChoice::Delay) _delayed.push_back(message);
    // Any choice but Show and Delay drops the message.
    if (choice != MessageDisplayChoice::Show) return;
    // ContextOf has already thrown if the action is unknown. The display is recorded only once the
    // responder has returned.
    _actions.at(context.name).responder(context);
    _record.Append("messageDisplayed", {{"messageId", context.messageId}});
    MessageDisplayed.Guarded(context);
}

// `action` is {"action": its name, "arguments": {…}}.
ActionContext LocalLiveOpsService::ContextOf(const std::string& messageId, const base::Json& action) {
    ActionContext context;
    context.messageId = messageId;
    context.name = action.at("action").get<std::string>();
    const ActionDefinition* definition = _actions.Find(context.name);
    if (!definition) throw base::NotFound("the message " + messageId + " names an unknown action: " + context.name);
    auto arguments = std::make_shared<base::Json>(base::ParseJson(definition->defaults));
    // The message's arguments lie over the defaults: {"Title": "Hi", "Count": 1} with {"Count": 2}
    // keeps the title and gives 2. A null removes a default.
    arguments->merge_patch(action.value("arguments", base::Json::object()));
    context.arguments = arguments;
    // The callback can outlive the service, so it checks the reference first. The argument's value
    // is itself an action, and a missing argument does nothing.
    context.RunTrackedAction = [self = base::Ref(this), messageId, arguments](const std::string& argument) {
        if (self && arguments->contains(argument)) self->RunChained(messageId, (*arguments)[argument]);
    };
    // Captures the context as it is now, with RunTrackedAction but without Dismissed, so the
    // callback does not contain itself.
    context.Dismissed = [self = base::Ref(this), context] {
        if (self) self->MessageDismissed.Guarded(context);
    };
    return context;
}

void LocalLiveOpsService::RunChained(const std::string& messageId, const base::Json& action) {
    const ActionContext context = ContextOf(messageId, action);
    _record.Append("messageAction", {{"messageId", messageId}, {"action", context.name}});
    // Listeners hear of a chained action before its responder runs; for a message in Offer it is
    // the other way round.
    MessageAction.Guarded(context);
    _actions.at(context.name).responder(context);
}

void LocalLiveOpsService::DismissMessages() {
    _triggered.clear();
    _delayed.clear();
    // Called for every defined action, shown or not, so each definition has to bring a
    // dismissResponder that copes with nothing being open.
    for (const auto& [name, definition] : _actions) definition.dismissResponder();
}

}  // namespace Zelk
