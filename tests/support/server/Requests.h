#pragma once

#include "base/File.h"
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"
#include "player/schema/PBPlayer.h"
#include "protocol/backend/Accounts.h"
#include "server/Handlers.h"

namespace Zelk::server {

// What a game sends to sign in, with the settings of the real content.
inline BCAuthInput CredentialsOf(const std::string& user, int maxLevel = 0, const std::string& profile = "{}") {
    static const auto settings =
        JsonConvertExtensions::DeserializeObject<GameSettings>(base::ReadFile("build/data/settings/Game.json").value());
    return {.appId = settings.brainCloudAppId,
            .secretKey = settings.secretKey,
            .externalId = user,
            .authenticationToken = "password of " + user,
            .countryCode = "DE",
            .extraJson = BCAuthExtraData{{profile}, {maxLevel}}};
}

template <class Body, class Result, class... Fields>
HttpRequest RequestFor(const std::string& session, const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
    return {.path = endpoint.Path(),
            .body = JsonConvertExtensions::SerializeObject(Body{std::forward<Fields>(fields)...}),
            .headers = {{BrainCloudConstants::SessionHeader, session}}};
}

template <class Body, class Result>
Result ResultOf(const Endpoint<Body, Result>& endpoint, std::string_view reply) {
    Result result{};
    Envelope::Open(endpoint, reply, base::TypeOf<Result>(), &result);
    return result;
}

// The save of somebody who has won so many levels since that time.
inline BCPlayerProgressEntity SaveWith(int wonLevels, base::Moment since) {
    PBGame::PBPlayer player;
    player.InstallDate = double(since.time_since_epoch() / std::chrono::seconds(1));
    const auto road = player.Locations["road"] = std::make_shared<PBGame::PBLocation>();
    road->TotalWins = wonLevels;
    return {{wonLevels}, ToBase64(ProtobufSerializer::Compress(base::Encode(player)))};
}

}  // namespace Zelk::server
