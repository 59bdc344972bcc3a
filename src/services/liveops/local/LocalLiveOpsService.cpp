/*
 * Serves one user at a time from JSON documents. BecomeUser switches the user and takes up the
 * content kept on disk, ForceContentUpdate works out new content from the dashboard, and both hand
 * it to TakeContent, which announces the changes. A document is not altered once it is shared, so
 * the writer and waiting messages can hold on to it while _content moves on. Tracked events are
 * recorded first and then looked up among the messages of the current content.
 */
#include "services/liveops/local/LocalLiveOpsService.h"

#include "base/File.h"
#include "base/Frame.h"
#include "base/Hash.h"
#include "base/JsonOrNull.h"
#include "core/device/Connectivity.h"
#include "core/log/ShortId.h"
#include "services/liveops/local/Dashboard.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

void NeedNetwork() {
    if (!Connectivity::Reachable) throw base::Unavailable("there is no network");
}

void Keep(const std::filesystem::path& file, const base::Json& content) {
    try {
        base::WriteFile(file, content.dump());
    } catch (const base::Unavailable& error) {
        // A failed write costs only the copy for a later start; the content in memory stays in
        // use.
        base::LogWarning("the live-ops content is not kept: {}", error.what());
    }
}

}  // namespace

LocalLiveOpsService::LocalLiveOpsService(std::filesystem::path shippedDashboard,
                                         const std::filesystem::path& writableFolder)
    : _shippedDashboard(std::move(shippedDashboard)),
      _folder(writableFolder / "liveops"),
      _record(writableFolder, "liveops") {
    // Triggered messages wait for the late update, so tracking an event does not run a message's
    // responder in the middle of the caller's work.
    base::Frame::LateUpdate.Add(this, &LocalLiveOpsService::OfferMessages);
}

void LocalLiveOpsService::Configure(const LeanplumSdkSettings& settings, const std::string& deviceId) {
    const std::string version =
        fmt::format("{}.{}.{}", settings.AppVersionMajor, settings.AppVersionMinor, settings.AppVersionRevision);
    _record.Append(
        "configure",
        {{"appVersion", version}, {"development", settings.IsDevelopmentEnvironment}, {"deviceId", ShortId(deviceId)}});
}

base::Async<bool> LocalLiveOpsService::Start(std::string userId, AnalyticsParameters attributes) {
    // The user changes before the request, so that kept content is in effect even when the update
    // fails and the answer is false. The attributes are recorded only after a successful update.
    BecomeUser(userId);
    try {
        co_await ForceContentUpdate();
    } catch (const base::Unavailable&) {
        co_return false;
    }
    _hasStarted = true;
    _record.Append("start", {{"userId", ShortId(userId)}});
    RecordAttributes(attributes);
    co_return true;
}

void LocalLiveOpsService::SetUserAttributes(const std::string& userId, const AnalyticsParameters& attributes) {
    BecomeUser(userId);
    RecordAttributes(attributes);
}

void LocalLiveOpsService::RecordAttributes(const AnalyticsParameters& attributes) {
    AnalyticsParameters changed;
    for (const auto& [key, value] : attributes) {
        // Only what differs from the attributes already known for this user is recorded.
        // BecomeUser empties them, so another user starts afresh.
        if (_attributes.Change(key, value)) changed.Set(key, value);
    }
    if (!changed.IsEmpty())
        _record.Append("setUserAttributes", {{"userId", ShortId(_userId)}, {"attributes", changed}});
}

base::Async<> LocalLiveOpsService::Unblock(AnalyticsParameters body) {
    co_await base::NextFrame();
    NeedNetwork();
    const AnalyticsValue* userId = body.Find("userId");
    _record.Append("unblock", {{"userId", ShortId(userId ? userId->ToText() : "")}});
}

// Depends on the current _userId. The hash gives a file name whatever signs the id contains.
std::filesystem::path LocalLiveOpsService::KeptFile() const { return _folder / (base::Hash(_userId) + ".json"); }

void LocalLiveOpsService::BecomeUser(const std::string& userId) {
    if (userId == _userId) return;
    _userId = userId;
    _attributes = {};
    // Waiting messages belong to the user before, so they go before any new content is taken up.
    DismissMessages();
    // Queued writes have to be done before the file is read: on a quick change from A to B and
    // back to A, the content of A may still be in the queue.
    _writer.Finish();
    auto kept = base::ParseJsonOrNull(base::ReadFile(KeptFile()).value_or(""));
    // Emptying _content first makes TakeContent see no earlier content, so it reports every
    // defined variable as changed.
    const bool hadContent = std::exchange(_content, nullptr) != nullptr;
    if (Dashboard::IsContent(kept)) {
        TakeContent(std::make_shared<const base::Json>(std::move(kept)));
    } else if (hadContent) {
        VariablesChanged.Guarded();
    }
}

base::Async<> LocalLiveOpsService::ForceContentUpdate() {
    // The user can change during the wait below, so the request keeps the id it was made for. The
    // work gets copies and does not touch this object.
    const std::string userId = _userId;
    auto reading = base::Work([own = _folder / "dashboard.json", shipped = _shippedDashboard, userId] {
        std::error_code error;
        // The error code keeps a failing look at the file from throwing; the shipped dashboard is
        // read then.
        const base::Json dashboard = base::ReadJson(std::filesystem::exists(own, error) ? own : shipped);
        return Document(std::make_shared<base::Json>(Dashboard::ContentFor(dashboard, userId)));
    });
    Document content;
    try {
        content = co_await reading;
    } catch (const base::Error& error) {
        base::LogWarning("the live-ops dashboard is no use: {}", error.what());
        // Callers such as Start have one kind of failure to handle, whether the dashboard or the
        // network is at fault.
        throw base::Unavailable("the service has an error");
    }
    // Asked after the wait, so a network lost in the meantime counts too.
    NeedNetwork();
    // An answer for a user who has since been replaced is dropped. Equal content is neither
    // written nor announced again.
    if (userId != _userId || (_content && *_content == *content)) co_return;
    // The path is worked out now, so a later change of user cannot send this content to another
    // user's file.
    _writer.Add([file = KeptFile(), content] { Keep(file, *content); });
    TakeContent(content);
}

void LocalLiveOpsService::TakeContent(Document content) {
    // The new content is in place before ValueOf is asked, while `before` keeps the old document
    // alive for the comparison. The names are gathered first and told afterwards, so a listener
    // that calls Define does not disturb the loop over _defaults.
    const Document before = std::exchange(_content, std::move(content));
    std::vector<std::string> changed;
    for (const auto& [name, defaultValue] : _defaults) {
        if (!before || (*before)["variables"].value(name, *defaultValue) != *ValueOf(name)) changed.push_back(name);
    }
    for (const auto& name : changed) ValueChanged.Guarded(name);
    VariablesChanged.Guarded();
}

void LocalLiveOpsService::Define(const std::string& variable, const base::Json& defaultValue) {
    // The first default for a name stays. It lies in its own shared document, so a pointer from
    // ValueOf to it outlives growth of the map, whereas a pointer into the content lasts only as
    // long as that content.
    _defaults.try_emplace(variable, std::make_shared<const base::Json>(defaultValue));
}

// A value of another kind than its default is a slip of the operators, and the default stands in.
const base::Json* LocalLiveOpsService::ValueOf(const std::string& variable) const {
    const Document* defaultValue = _defaults.Find(variable);
    if (!defaultValue) return nullptr;
    if (!_content || !(*_content)["variables"].contains(variable)) return defaultValue->get();
    const base::Json& sent = (*_content)["variables"][variable];
    // Kinds are compared by name, and all numbers are "number": with the default 1 a sent 2.5 is
    // accepted, but the text "2" is not.
    return std::string_view(sent.type_name()) == (*defaultValue)->type_name() ? &sent : defaultValue->get();
}

const base::Json& LocalLiveOpsService::Variants() const {
    // Lives until the program ends, so a reference can be returned even without content.
    static const base::Json none = base::Json::array();
    return _content ? (*_content)["variants"] : none;
}

void LocalLiveOpsService::Track(const BaseEvent& event, std::optional<double> value) {
    AnalyticsParameters record{{"event", event.EventName}, {"parameters", event.EventParameters}};
    if (value) record.Set("value", *value);
    _record.Append("track", std::move(record));
    TriggerMessages(event.EventName, value);
}

void LocalLiveOpsService::TrackPurchase(const BaseEvent& event, double value, const std::string& currency) {
    _record.Append(
        "trackPurchase",
        {{"event", event.EventName}, {"parameters", event.EventParameters}, {"value", value}, {"currency", currency}});
    TriggerMessages(event.EventName, value);
}

}  // namespace Zelk
