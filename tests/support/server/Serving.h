#pragma once

#include "support/server/Requests.h"

#include <gmock/gmock.h>

namespace Zelk::server {

// A server with the real content and no game, whose time the test sets.
class Serving : public testing::Test {
protected:
    BCAuthData SignIn(const std::string& user, int maxLevel = 0, const std::string& profile = "{}") {
        return Ask({}, Backend::Authenticate, CredentialsOf(user, maxLevel, profile));
    }

    // Somebody who has won so many levels. `more` is what else the profile says: R"("name": "Ann",)".
    BCAuthData SignInWith(const std::string& user, int trophies, const std::string& more = "") {
        const BCAuthData player = SignIn(user, trophies, fmt::format(R"({{{} "new_trophies": {}}})", more, trophies));
        Win(player, trophies);
        return player;
    }
    void Win(const BCAuthData& player, int levels, int rounds = 0) {
        const BCPlayerProgressEntity save = SaveWith(levels, now, rounds);
        Ask(player, Backend::SaveGame, save.PlayerProgress, save.GameData);
    }

    // As BrainCloudManager::Send, for the player who got that reply to their sign-in.
    template <class Body, class Result, class... Fields>
    Result Ask(const BCAuthData& player, const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
        return ResultOf(
            endpoint,
            server->Handle(RequestFor(player.sessionId, endpoint, std::forward<Fields>(fields)...), now).body);
    }
    // The reason code with which that fails; nothing if it does not.
    std::optional<int> RefusalOf(const BCAuthData& player, const auto&... call) {
        try {
            Ask(player, call...);
            return std::nullopt;
        } catch (const BackendError& error) {
            return error.ReasonCode;
        }
    }

    std::string Operate(const Words& words) { return server->Operate(words, now); }
    void Do(const std::function<void(Call&)>& work) { server->Do(now, work); }

    base::Moment now = std::chrono::sys_days(std::chrono::year(2026) / 5 / 1);
    std::optional<Server> server{ServerOptions{.dataFolder = "build/data"}};
};

}  // namespace Zelk::server
