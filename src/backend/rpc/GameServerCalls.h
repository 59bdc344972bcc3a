#pragma once

#include "backend/forms/RPCService.h"
#include "backend/rpc/RpcCommandManager.h"
#include "player/wallet/WalletDoctor.h"
#include "services/ads/AdNetwork.h"
#include "services/notifications/INotificationServer.h"

namespace Zelk {

// What the rooms below this one need of the game server: newer tables, and somebody to tell.
class GameServerCalls : public base::Service,
                        public IContextInitializable,
                        public IClientIssues,
                        public INotificationServer,
                        public IAdRewardServer {
public:
    void InitializeByContext(IContext& context) override;

    // Whatever the answer, the tables' loader hears of it, and the game goes on with what it has. If the game ends
    // before the answer to the start has come, the next start waits for its own.
    void SendLoadConfigsCommand(bool isStart = false);
    base::Async<> UntilTablesHaveCome();  // or until it is clear that none will
    // They are the first thing that is asked for, and have not come for two seconds: the start waits for no other
    // answer either. Where the network swallows all that is sent, each would take its whole time-out.
    bool IsServerSilent() const;

    void Report(const std::string& text) override;
    void SaveNotificationToken(const std::string& token, const std::string& fcmToken) override;
    void ScheduleNotifications(std::vector<RPC::NotificationData> notifications) override;
    base::Async<> ReportWatchedVideo(std::string userId) override;
    base::Async<bool> HaveHeardOfAllVideos() override;

private:
    base::Async<> LoadConfigs(bool isStart);
    base::Async<> ReportFilms();

    base::Ref<IContext> _context;
    base::Ref<RpcCommandManager> _commands;
    base::Async<> _loadingConfigs;
    double _lastAskedForConfigs = 0;  // in real time
    base::Async<> _reportingFilms;
};

}  // namespace Zelk
