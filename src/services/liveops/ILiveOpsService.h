#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "base/Json.h"
#include "core/analytics/BaseEvent.h"

namespace Zelk {

struct LeanplumSdkSettings {
    std::string AppID, Key;  // never in a log
    bool IsDevelopmentEnvironment = false;
    int AppVersionMajor = 0, AppVersionMinor = 0, AppVersionRevision = 0;
};

// A message, or an action that is chained to one, as the service runs it.
struct ActionContext {
    std::string messageId, name;
    std::shared_ptr<const base::Json> arguments;  // the defaults of its definition, under those of the dashboard
    // Runs the action that stands in that argument, and tracks it.
    std::function<void(const std::string& argument)> RunTrackedAction;
    std::function<void()> Dismissed;
};

struct ActionDefinition {
    std::string defaults;  // a JSON object
    base::Delegate<const ActionContext&> responder;
    base::Delegate<> dismissResponder = {};  // the service takes back what is on the screen
};

enum class MessageDisplayChoice { Show, Delay, Discard };

// The live-operations service as the client on the device sees it.
class ILiveOpsService {
public:
    virtual ~ILiveOpsService() = default;

    // --- The user ---
    virtual void Configure(const LeanplumSdkSettings& settings, const std::string& deviceId) = 0;
    // False without a network; the variables and variants are then the last ones that this user had.
    virtual base::Async<bool> Start(std::string userId, AnalyticsParameters attributes) = 0;
    virtual bool HasStarted() const = 0;
    virtual std::string UserId() const = 0;
    // Another id than the present one switches the user.
    virtual void SetUserAttributes(const std::string& userId, const AnalyticsParameters& attributes) = 0;
    // The web call that lifts a block on the user. Throws Unavailable.
    virtual base::Async<> Unblock(AnalyticsParameters body) = 0;

    // --- What the service sends ---
    virtual void Define(const std::string& variable, const base::Json& defaultValue) = 0;
    virtual const base::Json* ValueOf(const std::string& variable) const = 0;  // null unless it is defined
    virtual const base::Json& Variants() const = 0;                            // [{"abTestName": …, "name": …}]
    virtual base::Async<> ForceContentUpdate() = 0;                            // throws Unavailable
    base::Event<const std::string&> ValueChanged;
    base::Event<> VariablesChanged;  // after all of the above, also if only the variants are new

    // --- What it is told ---
    virtual void Track(const BaseEvent& event, std::optional<double> value) = 0;
    virtual void TrackPurchase(const BaseEvent& event, double value, const std::string& currency) = 0;

    // --- Messages, which tracked events trigger ---
    virtual void DefineAction(const std::string& name, ActionDefinition definition) = 0;
    virtual void SetActionsPaused(bool paused) = 0;
    virtual void TriggerDelayedMessages() = 0;
    std::function<MessageDisplayChoice(const ActionContext&)> ShouldDisplayMessage;
    base::Event<const ActionContext&> MessageDisplayed, MessageDismissed, MessageAction;
};

}  // namespace Zelk
