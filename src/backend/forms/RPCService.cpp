/*
 * Gathers named requests into batches, posts each batch as one form and gives the requests their
 * parts of the answer through promises. AddRequest fills the batches; ExecuteRequests takes them,
 * has GenerateWwForm build the body and passes the reply through VerifiedData to ProcessResponse,
 * which matches results to requests by name. An answer that says the session has ended sets
 * _hasSessionEnded, which holds back further posts until the demand sent to the listeners is
 * confirmed. InitializeByContext has to run before the first post.
 */
#include "backend/forms/RPCService.h"

#include "backend/rpc/ServerDemands.h"
#include "base/JsonOrNull.h"
#include "core/context/Services.h"
#include "core/formats/QueryString.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "protocol/forms/FormPost.h"

#include <nlohmann/json.hpp>
#include <strings.h>

namespace Zelk {

SERVICE(RPCService);

namespace {

constexpr const char* noInternet = "NoInternet";

// Iterating a JSON object visits its values, so this looks at each request's result. The contains
// test must come first: reading a missing key of a const object is undefined in nlohmann::json.
bool HasError(const base::Json& results, const char* code) {
    return std::ranges::any_of(
        results, [&](const base::Json& result) { return result.contains("error") && result["error"] == code; });
}

}  // namespace

void RPCService::InitializeByContext(IContext& context) {
    _transport = context.Resolve<ITransport>();
    _comm = context.Resolve<RpcComm>();
    _messages = context.Resolve<MessageDispatcher>();
    // A copy, so the checksums keep using the settings as they were at this moment.
    _settings = *engine::Asset<GameSettings>("Game");
}

base::Async<RPCResponse> RPCService::Send(RPCRequest request) {
    // The request is queued before the posting starts, and whatever AddRequest had left waiting
    // goes out along with it. After the session has ended it just stays in the queue.
    auto response = AddRequest(std::move(request));
    ExecuteRequests();
    return response;
}

// Keeps names unique within a batch, since the form is an object keyed by name and a second entry
// would overwrite the first. Adding A, B, A without Override gives the batches [A, B] and [A].
// With Override on the last one, the result is the single batch [B, A]. Only the last batch is
// searched, so requests keep their order across posts.
base::Async<RPCResponse> RPCService::AddRequest(RPCRequest request) {
    const Waiting waiting{std::move(request)};
    if (_requestBatches.empty()) _requestBatches.emplace_back();
    Batch& last = _requestBatches.back();
    const auto namesake =
        std::ranges::find(last, waiting.request.Name, [](const Waiting& one) { return one.request.Name; });
    std::optional<Waiting> replaced;
    if (namesake != last.end() && waiting.request.Override) {
        replaced = std::move(*namesake);
        last.erase(namesake);
    } else if (namesake != last.end()) {
        _requestBatches.emplace_back();
    }
    // Asks for back() again because emplace_back may have moved the batches and left the reference
    // above dangling.
    _requestBatches.back().push_back(waiting);
    // Answered after the queue is in order, so that a waiter that adds a request in response finds
    // a consistent batch. The empty response has Success false and the status NoInternet.
    if (replaced) replaced->promise.Resolve(RPCResponse{});
    return waiting.promise.Future();
}

base::Async<> RPCService::ExecuteRequests() {
    if (_hasSessionEnded) co_return;
    // Takes the whole queue at once. Requests added while a post is awaited go into a fresh list
    // and do not disturb this loop.
    std::vector<Batch> batches = std::exchange(_requestBatches, {});
    for (Batch& batch : batches) {
        HttpReply reply;
        // An earlier batch of this loop may have ended the session. The remaining ones are then
        // not posted, but still pass through ProcessResponse with a blank reply, so that their
        // promises are resolved with Success false.
        if (!_hasSessionEnded) {
            HttpRequest post{.path = FormPost::Path, .body = GenerateWwForm(batch), .headers = _comm->GetHeaders()};
            post.headers["content-type"] = "application/x-www-form-urlencoded";
            reply = co_await _transport->Send(std::move(post));
        }
        ProcessResponse(VerifiedData(reply), batch);
    }
}

std::string RPCService::GenerateWwForm(const Batch& batch) const {
    base::Json requests = base::Json::object();
    for (const auto& [request, promise] : batch)
        requests[request.Name] = request.Params ? *request.Params : base::Json();
    const base::Json form{{"rpc", requests}, {"payload", GeneratePayload()}};
    // Compact UTF-8 text. The replace handler puts a substitute character for invalid UTF-8, where
    // the default handler would throw and leave the batch unanswered.
    const std::string data = form.dump(-1, ' ', false, base::Json::error_handler_t::replace);
    // The checksum covers exactly the text in "data" before it is encoded for the form, so that
    // text must not be dumped a second time or altered in between.
    return ToQueryString({{"data", data}, {"cksum", FormPost::Checksum(_settings, data)}});
}

base::Json RPCService::GeneratePayload() const {
    const RPC::Payload device = _comm->GetPayload();
    const std::pair<const char*, base::Text> members[] = {{"dmodel", device.DModel},
                                                          {"dname", device.DName},
                                                          {"sysmem", device.SysMem},
                                                          {"gdevice", device.GDevice},
                                                          {"gname", device.GName},
                                                          {"gvendor", device.GVendor},
                                                          {"gvendorid", device.GVendorId},
                                                          {"gdeviceversion", device.GDeviceVersion},
                                                          {"gmem", device.GMem},
                                                          {"os", device.Os},
                                                          {"cpu", device.Cpu},
                                                          {"cputype", device.CpuType},
                                                          {"platform", device.Platform},
                                                          {"tz", device.Tz},
                                                          {"BundleIdentifier", device.BundleIdentifier},
                                                          {"BundleVersion", device.BundleVersion},
                                                          {"BundleDisplayName", device.BundleDisplayName},
                                                          {"BuildNumber", device.BuildNumber},
                                                          {"language", device.Language},
                                                          {"country", device.Country},
                                                          {"uid", device.Uid},
                                                          {"device_uid", device.DeviceUid},
                                                          {"advertising_id", device.AdvertisingId},
                                                          {"session_id", _sessionId},
                                                          {"t", device.Time},
                                                          {"tzoffset", std::to_string(device.TzOffset)}};
    base::Json payload;
    // A text that is absent is sent as null, so the key is still there. The session id among these
    // members comes from SetSession, not from the device.
    for (const auto& [key, value] : members) payload[key] = value ? base::Json(*value) : base::Json();
    if (device.IsDebug) payload["debug_mode"] = "true";
    return payload;
}

std::optional<std::string> RPCService::VerifiedData(const HttpReply& reply) const {
    if (reply.status == 0) return std::nullopt;
    // Not const, because operator[] then adds a null for a missing key, and the type tests below
    // turn that down.
    base::Json body = base::ParseJsonOrNull(reply.body);
    // This plain word is no JSON. ProcessResponse therefore finds no results in it and answers the
    // batch with Success true and the default status NoInternet.
    if (body.is_object() && body["data"] == noInternet) return noInternet;
    if (!body.is_object() || !body["data"].is_string() || !body["cksum"].is_string()) {
        base::LogWarning("Failed to deserialize response! HTTP {}, {} bytes", reply.status, reply.body.size());
        return std::nullopt;
    }
    const std::string data = body["data"], received = body["cksum"], computed = FormPost::Checksum(_settings, data);
    // Upper and lower case count as equal in the checksum.
    if (strcasecmp(computed.c_str(), received.c_str()) == 0) return data;
    BDebug::LogError(LogCat::Rpc, "Missmaching checksum: {} server:{:.40}", computed, received);
    return std::nullopt;
}

void RPCService::ProcessResponse(const std::optional<std::string>& data, Batch& batch) {
    base::Json results = data ? base::ParseJsonOrNull(*data) : base::Json();
    // A missing, broken or non-object answer becomes an empty object, so the code below can search
    // it and finds nothing for any request.
    if (!results.is_object()) results = base::Json::object();
    // Comes before the promises are resolved, so that a waiter that sends again at once has its
    // request held in the queue. If both errors are present, just the end of the session is
    // announced.
    if (HasError(results, FormPost::ERROR_SESSIONENDED)) {
        HandleSessionEndedError();
    } else if (HasError(results, FormPost::ERROR_FORCESYNC)) {
        base::Guard([&] { _messages->TriggerEvent(ForceSyncEvent{}); });
        base::LogWarning("The game server demands a sync");
    }
    for (const auto& [request, promise] : batch) {
        const auto result = results.find(request.Name);
        const base::Json error =
            result != results.end() && result->contains("error") ? (*result)["error"] : base::Json();
        if (result == results.end() || error == FormPost::ERROR_SESSIONENDED || error == FormPost::ERROR_FORCESYNC) {
            promise.Resolve(RPCResponse{.Success = data == noInternet});
        } else {
            // An error other than the two above also lands here: the caller gets the status
            // Success and has to look for "error" in Result.
            promise.Resolve(RPCResponse{true, RPC::ResultType::Success, std::make_shared<base::Json>(*result)});
        }
    }
}

void RPCService::HandleSessionEndedError() {
    // Several answers may report the same end. The flag is set before the event goes out, so
    // listeners hear one demand until it is confirmed, and one who confirms at once is not
    // overruled.
    if (std::exchange(_hasSessionEnded, true)) return;
    BDebug::LogError(LogCat::Rpc, "Connection lost, HandleSessionEndedError called!");
    // Confirming just clears the flag; what waits in the queue goes out with the next
    // ExecuteRequests. The reference is tested because the confirmation may come much later.
    const ServerSyncRequiredEvent demand{[service = base::Ref(this)] {
        if (service) service->_hasSessionEnded = false;
    }};
    base::Guard([&] { _messages->TriggerEvent(demand); });
}

}  // namespace Zelk
