/*
 * Writes and reads the envelope that surrounds each result. The writers nest a result, or a
 * failure, at the place that the endpoint names; Open checks the outer status, then a script's own
 * verdict, and only then walks to that same place and converts what it finds. Since both
 * directions take the place from one EndpointInfo, a change to the nesting must be made in both.
 */
#include "protocol/backend/Envelope.h"

#include "protocol/json/JsonConvertExtensions.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Zelk {

DESCRIBE(BCNothing);

std::string EndpointInfo::Path() const {
    if (kind == Operation) return std::string(BrainCloudConstants::DispatcherPath) + name;
    return fmt::format("{}{}?name={}", BrainCloudConstants::DispatcherPath, BrainCloudConstants::RunScript, name);
}

namespace Envelope {

namespace {

using JsonConvertExtensions::MemberOf;

// Shortens the caller's view: "a.b" gives "a" and leaves "b". The last key has no dot after it, so
// std::min keeps the cut within the view.
std::string_view TakeFirstKey(std::string_view& place) {
    const std::string_view key = place.substr(0, place.find('.'));
    place.remove_prefix(std::min(key.size() + 1, place.size()));
    return key;
}

// Works from the outside in: place "a.b" with the result 7 gives {"a":{"b":7}}. Keys are not
// escaped, so a place must consist of plain names.
std::string Nested(std::string_view place, const std::string& json) {
    if (place.empty()) return json;
    const std::string_view key = TakeFirstKey(place);
    return fmt::format(R"({{"{}":{}}})", key, Nested(place, json));
}

// A missing object or member gives the empty value of T: 0, an empty text or no value.
template <class T>
T ValueAt(const base::Json* object, const char* key) {
    T value{};
    if (const base::Json* member = object ? MemberOf(*object, key) : nullptr) {
        JsonConvertExtensions::Convert(*member, base::TypeOf<T>(), &value);
    }
    return value;
}

void JudgeScript(const EndpointInfo& endpoint, const base::Json* data, int outerReason) {
    const base::Json* response = data ? MemberOf(*data, "response") : nullptr;
    const bool isPlain = endpoint.kind == EndpointInfo::PlainScript;
    // Without a "success" an ordinary script has failed, but a plain one has succeeded.
    if (!ValueAt<std::optional<bool>>(data, "success").value_or(isPlain)) {
        const int reason = ValueAt<int>(data, "reasonCode");
        const std::string message = !response               ? ""
                                    : response->is_string() ? response->get<std::string>()
                                                            : response->dump();
        throw BackendError(400, reason ? reason : outerReason, message);
    }
    if (isPlain) return;
    if (!response) throw base::BadData("the script has given no response");
    // A response without a status reads as 0, which is why 0 passes below.
    const int status = ValueAt<int>(response, "status"), reason = ValueAt<int>(response, "reasonCode");
    if (status != 200 && status != 0) throw BackendError(status, reason ? reason : outerReason);
}

}  // namespace

std::string OfResult(const EndpointInfo& endpoint, const std::string& resultJson) {
    std::string data = Nested(endpoint.place, resultJson);
    // Goes in right behind the opening brace and ends with a comma, so the data must already have
    // a member. The script's place provides it: {"response":7} becomes
    // {"success":true,"response":7}.
    if (endpoint.kind != EndpointInfo::Operation) data.insert(1, R"("success":true,)");
    return R"({"status":200,"data":)" + data + "}";
}

std::string OfServiceFailure(const BackendError& error) {
    return fmt::format(R"({{"status":{},"reason_code":{},"status_message":{}}})", error.Status, error.ReasonCode,
                       JsonConvertExtensions::SerializeObject(std::string(error.what())));
}

std::string OfScriptFailure(const BackendError& error) {
    // The outer status stays 200 and the error's own is not sent; JudgeScript raises 400 with this
    // reason and message.
    return fmt::format(R"({{"status":200,"data":{{"success":false,"reasonCode":{},"response":{}}}}})", error.ReasonCode,
                       JsonConvertExtensions::SerializeObject(std::string(error.what())));
}

void Open(const EndpointInfo& endpoint, std::string_view reply, const base::Type& type, void* result) {
    const base::Json envelope = JsonConvertExtensions::Parse(reply);
    const int status = ValueAt<int>(&envelope, "status"), reason = ValueAt<int>(&envelope, "reason_code");
    if (status == 0) throw base::BadData("the reply has no status");
    if (status != 200) throw BackendError(status, reason, ValueAt<std::string>(&envelope, "status_message"));

    const base::Json* found = MemberOf(envelope, "data");
    if (endpoint.kind != EndpointInfo::Operation) JudgeScript(endpoint, found, reason);
    // Comes after the checks, so a call without a result still reports its failures.
    if (type == base::TypeOf<BCNothing>()) return;
    for (std::string_view place = endpoint.place; found && !place.empty();)
        found = MemberOf(*found, TakeFirstKey(place));
    if (found) return JsonConvertExtensions::Convert(*found, type, result);
    // A list or map is left as the caller passed it, so it must be passed empty.
    if (type.kind == base::Kind::Class) throw base::BadData("the reply holds no result");
}

}  // namespace Envelope

}  // namespace Zelk
