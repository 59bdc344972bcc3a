#pragma once

#include "protocol/backend/Endpoint.h"

namespace Zelk {

// The service's reason codes. A script has small ones of its own.
// clang-format off
ENUM(BrainCloudError, ErrorCodeRTTClosed = -1, NoReason = 0, Unknown = 1, InvalidNotification = 20200,
     SessionExpired = 40303, NoSession = 40304, WrongPassword = 40307, NameIsTaken = 40390, TooManyTries = 40391,
     NoSuchScript = 40363, NoSuchGroup = 40345, RemovedFromGroup = 40456, GroupIsFull = 40457, MissingGroupId = 40692,
     TimeOut = 90001, ClientDisabled = 90200);
// clang-format on

// A call that did not succeed. A handler on the server throws it, and the caller in the game catches it.
class BackendError : public base::Unavailable {
public:
    static constexpr int NotAuthenticated = -1;  // the reason of a call that the client refuses for want of a session
    static constexpr int ClientStatus = 900;     // the status of a failure that no server has reported

    template <class Reason>
    BackendError(int status, Reason reason, const std::string& message = {})
        : Unavailable(message), Status(status), ReasonCode(int(reason)) {}

    template <class Reason>
    bool Is(Reason reason) const {
        return ReasonCode == int(reason);
    }

    // No server has said anything, so nobody knows whether it has done what it was asked.
    bool IsUnanswered() const { return Status == ClientStatus; }

    int Status, ReasonCode;
};

// What stands around every result:
//
//     {"status": 200, "data": {"success": true, "response": {…}}}           of a script
//     {"status": 403, "reason_code": 40303, "status_message": "…"}          a refusal by the service
namespace Envelope {

std::string OfResult(const EndpointInfo& endpoint, const std::string& resultJson);
std::string OfServiceFailure(const BackendError& error);
std::string OfScriptFailure(const BackendError& error);

// Fills the result. Throws BackendError if the reply tells of a failure, and BadData if it cannot be read. A list or
// map that is missing counts as empty.
void Open(const EndpointInfo& endpoint, std::string_view reply, const base::Type& type, void* result);

}  // namespace Envelope

}  // namespace Zelk
