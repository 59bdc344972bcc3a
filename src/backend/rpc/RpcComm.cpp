/*
 * Sends encoded command batches to the game server and builds the description of the sender that
 * goes with them. What stays the same during a run is gathered once in InitializeByContext;
 * GetPayload copies that and adds user, session and time on each call. ExecuteRequest turns the
 * HTTP outcome into bytes or nothing, so its caller does not deal with status codes.
 */
#include "backend/rpc/RpcComm.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"
#include "core/text/LanguageHelper.h"
#include "core/time/CalendarText.h"
#include "engine/app/Device.h"
#include "protocol/backend/Endpoint.h"
#include "protocol/rpc/Commands.h"

namespace Zelk {

SERVICE(RpcComm);

namespace {

base::Text TextOfNumber(std::optional<int> number) {
    return number ? base::Text(std::to_string(*number)) : base::Text();
}

// What the system does not tell stays absent, and a desktop has no advertising id.
RPC::Payload DescribeDevice() {
    const PlatformFacts& facts = PlatformUtil::Facts();
    const auto hardware = engine::Device::ReadHardware();
    RPC::Payload payload;
    payload.DModel = facts.deviceModel;
    payload.SysMem = TextOfNumber(hardware.systemMemory);
    payload.GMem = TextOfNumber(hardware.graphicsMemory);
    payload.Os = facts.operatingSystem;
    payload.Cpu = TextOfNumber(hardware.processorCount);
    payload.Platform = facts.platform;
    payload.BundleIdentifier = facts.appIdentifier;
    payload.BundleVersion = facts.appVersion;
    payload.BundleDisplayName = "Mossgate";
    payload.BuildNumber = std::to_string(facts.buildCode);
    payload.Country = facts.countryCode;
    return payload;
}

}  // namespace

void RpcComm::InitializeByContext(IContext& context) {
    _transport = context.Resolve<ITransport>();
    _device = context.Resolve<MultiDevice>();
    // This replaces the whole payload, so it has to come before Language and IsDebug are set
    // below.
    _payload = DescribeDevice();
    _preferences = context.Resolve<Preferences>();
    _payload.Language = LanguageHelper::GetISOCodeFromSystemLanguage(*_preferences);
    _payload.IsDebug = context.Resolve<GameFacts>()->flags.ZelkDebug;
}

RPC::Payload RpcComm::GetPayload() const {
    // Both values come from the same instant, so that their difference is the time zone offset
    // alone and not also the time between two clock readings.
    const base::Moment now = base::Clock::Now(), wall = base::Clock::Local(now);
    RPC::Payload payload = _payload;
    payload.Uid = _device->GetUserId();
    payload.DeviceUid = _device->GetDeviceId();
    payload.Session = _sessionId;
    // Time is local wall time: a count of 1500 becomes "1.500". TzOffset below gives what to
    // subtract to get back to the clock's own time, for example 7200 for a zone two hours ahead.
    payload.Time = fmt::format("{:.3f}", double(wall.time_since_epoch().count()) / 1000);
    payload.Tz = GetTimeZone();
    payload.TzOffset = int(std::chrono::round<std::chrono::seconds>(wall - now).count());
    return payload;
}

base::OrderedMap<std::string, std::string> RpcComm::GetHeaders() const {
    // Read from the preferences for each request, so a session stored after the start is used from
    // the next request on.
    return {{BrainCloudConstants::SessionHeader, _preferences->GetString(BackendSessionKey)}};
}

base::Async<std::optional<std::string>> RpcComm::ExecuteRequest(std::string bytes, std::string commandNames) {
    HttpRequest request{.method = "PUT",
                        .path = RPC::BatchPath,
                        .body = std::move(bytes),
                        .headers = GetHeaders(),
                        .subject = "/" + commandNames};
    HttpReply reply = co_await _transport->Send(std::move(request));
    if (reply.Succeeded()) co_return std::move(reply.body);
    // A status below 500 ends in nothing as well, but without a log entry here.
    if (reply.status >= 500) BDebug::LogError(LogCat::Rpc, "RpcComm error HTTP {}", reply.status);
    co_return std::nullopt;
}

}  // namespace Zelk
