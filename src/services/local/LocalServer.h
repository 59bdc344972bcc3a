#pragma once

#include "core/device/MultiDevice.h"
#include "player/database/DbManager.h"
#include "player/wallet/WalletDoctor.h"
#include "services/IBackend.h"
#include "services/IGameServer.h"

namespace Zelk {

// One player as the server knows it.
struct ServerAccount {
    DESCRIBED;
    std::string UserId, ProfileId;
    int64_t Created = 0, LastLogin = 0;  // Unix seconds
    int Logins = 0, MaxLevel = 0;

    const std::string& PrimaryKey() const { return UserId; }
};

// A table that has changed since the game was made.
struct ServerConfig {
    DESCRIBED;
    std::string Name, Hash, Data;

    const std::string& PrimaryKey() const { return Name; }
};

// Answers as the servers would, from a file on this device, so that the whole game can be played without a network.
class LocalServer : public base::Service, public IBackend, public IGameServer, public IClientIssues {
public:
    LocalServer(std::filesystem::path file, std::shared_ptr<MultiDevice> multiDevice)
        : _data(std::make_shared<DbManager>(std::move(file))), _multiDevice(std::move(multiDevice)) {}

    // The same as pulling the cable: every request fails.
    static inline bool IsOnline = true;
    static inline double Latency = 0;  // seconds that each answer takes

    base::Async<LoginReply> RequestAuthentication(int maxLevel) override;
    base::Async<base::Moment> ReadServerTime() override;
    void Reconnect() override { RenewSession(); }
    bool IsAuthenticated() const override { return _isAuthenticated; }
    base::Async<base::OrderedMap<std::string, RPC::ConfigVersionInfo>>
    LoadConfigs(base::OrderedMap<std::string, std::string> clientConfigs) override;
    void Report(const std::string& text) override;

    // From now on devices get this version of the table.
    void PublishConfig(ServerConfig config) { _data->SaveData(std::move(config)); }

private:
    // An answer never comes in the frame of its question.
    base::Async<> Answer();
    base::Async<> RenewSession();

    std::shared_ptr<DbManager> _data;
    std::shared_ptr<MultiDevice> _multiDevice;
    bool _isAuthenticated = false;
};

}  // namespace Zelk
