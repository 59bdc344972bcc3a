/*
 * Fetches pictures and films through the game's transport, and checks that the addresses in tables
 * lead to a file. Both parts cut Host off the front of an address and use the rest as a path below
 * the pictures, so an address has to begin with Host.
 */
#include "backend/transport/ITransport.h"
#include "core/context/Services.h"
#include "core/device/IServerPictures.h"
#include "core/states/Finally.h"
#include "engine/assets/Folders.h"
#include "logic/check/GameCheck.h"
#include "protocol/backend/Files.h"

namespace Zelk {

class ServerPictures : public base::Service, public IServerPictures, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _transport = context.Resolve<ITransport>(); }

    base::Async<Fetched> Fetch(const std::string& address) override {
        constexpr double timeForUpload = 120;  // it may be a long video
        const std::string file = address.substr(Host.size());
        const double timeout = IsUpload(address) ? timeForUpload : ITransport::usualTimeout;
        return Unpack(_transport->Send({.method = "GET", .path = ServerPaths::Pictures + file}, timeout));
    }

private:
    static base::Async<Fetched> Unpack(base::Async<HttpReply> sent) {
        // Letting go of an Async does not stop it, so without this the request would go on after
        // the fetch was stopped.
        const Finally giveUp([&] { sent.Stop(); });
        HttpReply reply = co_await sent;
        Fetched fetched{reply.status, std::move(reply.body)};
        co_return fetched;
    }

    base::Ref<ITransport> _transport;
};

SERVICE(ServerPictures, IServerPictures).After("RPCService");

// The address of a picture or film, in any table.
NAME_CHECK("picture", [](const std::string& address) {
    // Host followed by "a.png" is looked up as pictures/a.png in the data folder.
    const auto file = engine::Folders::Data() / "pictures" / address.substr(IServerPictures::Host.size());
    if (!exists(file)) throw base::BadData("the server has no such picture");
});

}  // namespace Zelk
