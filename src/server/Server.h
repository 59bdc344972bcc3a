#pragma once

#include "base/Clock.h"
#include "core/device/BuildFlags.h"
#include "protocol/GameSettings.h"
#include "protocol/http/Http.h"
#include "server/Answers.h"
#include "server/sql/Database.h"

#include <functional>
#include <memory>
#include <mutex>
#include <typeindex>

namespace Zelk::server {

class Call;

struct ServerOptions {
    std::filesystem::path file;        // all that the server knows; without one it forgets when it ends
    std::filesystem::path dataFolder;  // what the content compiler made: settings, tables, bundles
    EnvType environment = EnvType::Prod;

    // Where a folder of saves has the file of each environment.
    static std::filesystem::path FileIn(const std::filesystem::path& folder, EnvType environment);
};

// Stands in for the game server and the backend. It has no clock and no threads of its own; any thread may call it, and
// they take turns. What it can answer has registered itself: see Handlers.h.
class Server {
public:
    // Throws if the file or the settings cannot be used.
    explicit Server(ServerOptions options);

    // One transaction: a request that is refused or fails changes nothing (see Call::Keep), and one that has changed
    // something and comes once more is answered as before. Never throws.
    HttpReply Handle(const HttpRequest& request, base::Moment now);

    // For those who receive from others: whose session it is, if anybody's, and whether the server need not even read
    // what follows this head. Neither throws.
    std::string SenderOf(const HttpRequest& head, base::Moment now);
    std::optional<HttpReply> Refuse(const HttpRequest& head, size_t length, base::Moment now);

    // A command of the operator, word by word: {"gift", "everybody", "regular", "500"}. Returns what there is to tell,
    // and throws BadData for one that it cannot do.
    std::string Operate(const std::vector<std::string>& words, base::Moment now);
    static std::string OperatorHelp();

    // For tests and tools: anything else, as one transaction.
    void Do(base::Moment now, const std::function<void(Call&)>& work);

private:
    friend class Call;
    void CreateTables();
    base::Moment FollowClock(base::Moment now);  // a later one if only the file knows the date
    void PutMomentsRight(base::Moment now);
    HttpReply Answer(const HttpRequest& request, base::Moment now, HttpReply (*answer)(Call& call),
                     const std::string& name = {});

    const ServerOptions _options;
    const GameSettings _settings;
    std::mutex _turn;
    Database _db;
    Answers _answers;
    base::Moment _latest;  // that a call has had, unless the clock was set back since
    std::unordered_map<std::type_index, std::shared_ptr<void>> _kept;
};

}  // namespace Zelk::server
