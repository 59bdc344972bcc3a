#pragma once

#include "base/Describe.h"
#include "base/Text.h"

#include <memory>

// The game server's binary protocol. One record serves both ways: the sender fills the request's fields, and gets the
// same kind of record back with those of the reply.
namespace Zelk::RPC {

ENUM(ResultType, RpcException = 1, Success, Failure, NoInternet)
ENUM(ServerError, NoError, ServerErrorSessionInvalid, ServerErrorUserBanned, ServerErrorAuthFailed,
     ServerErrorForceSync)

// How one command went, or the whole batch.
struct Response {
    DESCRIBED;
    ResultType Status{};
    base::Text Message;
    ServerError ErrorCode = ServerError::NoError;
    int64_t ServerTime = 0;  // Unix seconds
};

// What every command's record carries.
struct CommandBase {
    DESCRIBED;
    virtual ~CommandBase() = default;

    bool IsStatus(ResultType status) const { return ResponseStatus && ResponseStatus->Status == status; }
    // Not refused, which is also so without a connection. The reply's fields are filled only with the status Success.
    bool IsSuccess() const { return IsStatus(ResultType::Success) || IsStatus(ResultType::NoInternet); }
    bool IsFailure() const { return IsStatus(ResultType::Failure); }

    int Id = 0;
    int64_t TimeCreated = 0;  // Unix seconds
    std::optional<Response> ResponseStatus;
};

// The device, the game and the user that a batch comes from.
struct Payload {
    DESCRIBED;
    base::Text DModel, SysMem, GDevice, GName, GVendor, GVendorId, GDeviceVersion, GMem, Os, Cpu, CpuType, Platform, Tz;
    base::Text BundleIdentifier, BundleVersion, BundleDisplayName, BuildNumber, Language, Country;
    base::Text Uid, DeviceUid, Session;
    base::Text Time;  // the local wall clock, in Unix seconds
    base::Text DName, AdvertisingId;
    bool IsDebug = false;
    int TzOffset = 0;  // seconds east of UTC
};

// The envelope of every request and every reply.
struct CommandBatch : CommandBase {
    DESCRIBED;
    base::OrderedMap<std::string, std::shared_ptr<CommandBase>> Commands;  // by their names on the wire
    std::optional<RPC::Payload> Payload;
};

// Throws BadData for bytes that are no envelope, or that name a command twice.
CommandBatch ReadBatch(std::string_view bytes);

}  // namespace Zelk::RPC
