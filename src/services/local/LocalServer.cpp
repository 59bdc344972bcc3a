/*
 * Answers logins, time requests and config requests from a local database. These three wait for
 * Answer first, so a request that fails offline reads and changes no records. RenewSession goes
 * its own way: it throws nothing when offline and only sets the authentication flag.
 */
#include "services/local/LocalServer.h"

#include "base/Log.h"
#include "base/Random.h"
#include "core/time/TimeText.h"

namespace Zelk {

DESCRIBE(ServerAccount, FIELD(1, UserId), FIELD(2, ProfileId), FIELD(3, Created), FIELD(4, LastLogin), FIELD(5, Logins),
         FIELD(6, MaxLevel));
DESCRIBE(ServerConfig, FIELD(1, Name), FIELD(2, Hash), FIELD(3, Data));

base::Async<> LocalServer::Answer() {
    co_await base::RealSeconds(Latency);
    // Read after the delay, so going offline during the wait fails the request too. Listeners get
    // the details before the caller gets the exception.
    if (IsOnline) co_return;
    const base::Unavailable error("the server does not answer");
    OnConnectionErrorDetails.Guarded(error.what());
    throw error;
}

base::Async<> LocalServer::RenewSession() {
    co_await base::RealSeconds(Latency);
    // Only a user with a stored account is renewed; a new one has to go through
    // RequestAuthentication, which creates it.
    _isAuthenticated = IsOnline && _data->LoadDataById<ServerAccount>(_multiDevice->GetUserId());
}

base::Async<LoginReply> LocalServer::RequestAuthentication(int maxLevel) {
    // Cleared before the wait, so a login that fails leaves no earlier session standing.
    _isAuthenticated = false;
    co_await Answer();
    const std::string userId = _multiDevice->GetUserId();
    const int64_t now = int64_t(ToUnixTimeSeconds(base::Clock::Now()));
    auto known = _data->LoadDataById<ServerAccount>(userId);
    ServerAccount account;
    if (known) {
        account = *known;
    } else {
        account.UserId = userId;
        // Each number is padded to at least eight hexadecimal digits: 255 gives 000000ff.
        account.ProfileId = fmt::format("{:08x}{:08x}", base::Random().Next(), base::Random().Next());
        account.Created = now;
    }
    account.LastLogin = now;
    account.Logins++;
    // The level never falls: with 12 stored, a reported 7 leaves 12.
    account.MaxLevel = std::max(account.MaxLevel, maxLevel);
    _data->SaveData(account);
    _isAuthenticated = true;
    co_return LoginReply{account.ProfileId, !known};
}

base::Async<base::Moment> LocalServer::ReadServerTime() {
    co_await Answer();
    co_return base::Clock::Now();
}

base::Async<base::OrderedMap<std::string, RPC::ConfigVersionInfo>>
LocalServer::LoadConfigs(base::OrderedMap<std::string, std::string> clientConfigs) {
    co_await Answer();
    base::OrderedMap<std::string, RPC::ConfigVersionInfo> newer;
    for (const auto& config :
         _data->LoadAll<ServerConfig>().value_or(std::vector<std::shared_ptr<const ServerConfig>>())) {
        const std::string* held = clientConfigs.Find(config->Name);
        // A table the client did not name is left out, as is one whose hash it already has.
        if (!held || *held == config->Hash) continue;
        // The file name carries the hash: table Items with hash ab12 becomes Items-ab12.bin.
        newer[config->Name] = {config->Name + "-" + config->Hash + ".bin", config->Hash, config->Name,
                               std::vector<uint8_t>(config->Data.begin(), config->Data.end())};
    }
    co_return newer;
}

// Whoever runs this server reads the log of this device.
void LocalServer::Report(const std::string& text) { base::LogWarning("Client issue: {}", text); }

}  // namespace Zelk
