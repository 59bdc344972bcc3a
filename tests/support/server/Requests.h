/*
 * Builds what a game would send to the server and reads what comes back, without a client.
 * RequestFor() and ResultOf() are the two ends of one call: the endpoint's type fixes both the
 * body and the result, so a mismatch does not compile. The other helpers make up credentials and
 * saves for players with a given progress.
 */
#pragma once

#include "base/File.h"
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"
#include "core/formats/QueryString.h"
#include "player/schema/PBPlayer.h"
#include "protocol/backend/Accounts.h"
#include "protocol/forms/FormPost.h"
#include "server/Handlers.h"

namespace Zelk::server {

// Those of the real content.
inline const GameSettings& SettingsOfGames() {
    // Read at the first call and kept for the whole process, so later changes to the file are not
    // seen.
    static const auto settings =
        JsonConvertExtensions::DeserializeObject<GameSettings>(base::ReadFile("build/data/settings/Game.json").value());
    return settings;
}

// What a game sends to sign in.
inline BCAuthInput CredentialsOf(const std::string& user, int maxLevel = 0, const std::string& profile = "{}") {
    // The password follows from the user's name, so the same user can sign in again with the same
    // credentials.
    const GameSettings& settings = SettingsOfGames();
    return {.appId = settings.brainCloudAppId,
            .secretKey = settings.secretKey,
            .externalId = user,
            .authenticationToken = "password of " + user,
            .countryCode = "DE",
            .extraJson = BCAuthExtraData{{profile}, {maxLevel}}};
}

// The fields fill the body in the order in which its members are declared; those left out at the
// end keep their defaults. Signing in passes an empty session.
template <class Body, class Result, class... Fields>
HttpRequest RequestFor(const std::string& session, const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
    return {.path = endpoint.Path(),
            .body = JsonConvertExtensions::SerializeObject(Body{std::forward<Fields>(fields)...}),
            .headers = {{BrainCloudConstants::SessionHeader, session}}};
}

// The older protocol, whose checksum anybody can work out.
inline HttpRequest FormWith(const std::string& data) {
    return {.path = FormPost::Path,
            .body = ToQueryString({{"data", data}, {"cksum", FormPost::Checksum(SettingsOfGames(), data)}})};
}

template <class Body, class Result>
Result ResultOf(const Endpoint<Body, Result>& endpoint, std::string_view reply) {
    Result result{};
    Envelope::Open(endpoint, reply, base::TypeOf<Result>(), &result);
    return result;
}

// Lets somebody have won so many levels since that time.
inline void WinLevels(PBGame::PBPlayer& player, int count, base::Moment since) {
    // Whole seconds since 1970: the start of 1 May 2026 becomes 1777593600.
    player.InstallDate = double(since.time_since_epoch() / std::chrono::seconds(1));
    // The map and `road` share one new location, so the count set next lands in the player.
    const auto road = player.Locations["road"] = std::make_shared<PBGame::PBLocation>();
    road->TotalWins = count;
    for (int level = 0; level < count; level++) {
        // One state for each win, to agree with the total. States are appended, so this is meant
        // for a player who has none yet.
        player.LevelStates.emplace_back(std::make_shared<PBGame::LevelState>())->Stage = 1;
    }
}

// `rounds` on the map of an event, too.
inline BCPlayerProgressEntity SaveWith(int wonLevels, base::Moment since, int rounds = 0) {
    PBGame::PBPlayer player;
    WinLevels(player, wonLevels, since);
    (player.GameEventStates["trail"] = std::make_shared<PBGame::PBGameEventState>())->CurrentRound = rounds;
    // For three levels, the progress says 3 and the player inside has three wins and three level
    // states. The order matters: the record is encoded, then compressed, and only then turned into
    // text.
    return {{wonLevels}, ToBase64(ProtobufSerializer::Compress(base::Encode(player)))};
}

}  // namespace Zelk::server
