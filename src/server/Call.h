#pragma once

#include "server/Server.h"

namespace Zelk::server {

// All that a handler has while it answers one request, or one command of the operator.
class Call {
public:
    Call(Server& server, const HttpRequest& request, base::Moment now)
        : db(server._db), request(request), now(now), _server(server) {}

    int64_t Milliseconds() const { return now.time_since_epoch().count(); }
    int64_t Seconds() const { return Milliseconds() / 1000; }

    // The profile id of whoever's session this is; never believe a body about that. Throws BackendError without one.
    const std::string& Sender();
    // Whether that player is asking. A command of the operator comes from nobody.
    bool IsFrom(std::string_view profileId) const { return !profileId.empty() && _sender == profileId; }
    // For those who have proved in another way who is asking. Empty: somebody who has no account yet.
    void SetSender(std::string profileId) { _sender = std::move(profileId); }

    const ServerOptions& Options() const { return _server._options; }
    const GameSettings& Settings() const { return _server._settings; }

    // What the request has written by now stays, whatever fails from here on.
    void Keep() {
        db.Run("COMMIT");
        db.Run("BEGIN IMMEDIATE");
    }

    // Made from the first call that asks, then kept as long as the server runs. Only for what can be made again: what
    // must last, or be undone with a request, belongs in the database.
    template <class T>
    T& Kept() {
        if (!_server._kept.contains(typeid(T))) _server._kept.emplace(typeid(T), std::make_shared<T>(*this));
        return *static_cast<T*>(_server._kept.at(typeid(T)).get());
    }

    Database& db;
    const HttpRequest& request;
    const base::Moment now;

private:
    Server& _server;
    std::optional<std::string> _sender;  // unless nobody has wanted to know
};

}  // namespace Zelk::server
