// The ad network tells of each watched film, and the game can have each confirmed once.
#include "protocol/forms/FormPost.h"
#include "server/accounts/Accounts.h"
#include "server/rpc/RpcHandlers.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {

SERVER_TABLES("watched videos", R"(
    CREATE TABLE watched_videos (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        unconfirmed INTEGER NOT NULL);
)");
GOES_ALONG(watched_videos, profile_id);

SERVER_TABLES("watched videos 2", "ALTER TABLE watched_videos ADD last_confirmed TEXT NOT NULL DEFAULT ''");

static HttpReply NoteWatchedVideo(Call& call) {
    const auto userId = FormPost::ViewerOfReport(call.Settings(), call.request.body);
    if (!userId) return {403, "the report is not signed"};
    const auto viewer = Accounts::FindByUserId(call, *userId);
    if (!viewer) return {200};  // a refusal would tell who tries passwords that this one is wrong
    call.db.Run("INSERT INTO watched_videos (profile_id, unconfirmed) VALUES (?, 1) ON CONFLICT DO UPDATE SET "
                "unconfirmed = unconfirmed + 1",
                viewer->profileId);
    return {200};
}
SERVER_ROUTE(std::string("POST ") + FormPost::WatchedVideoPath, NoteWatchedVideo);

// The game names the film, since the answer may be lost. A game that names none gets each confirmed once.
static base::Json CheckVideoWatched(Call& call, const base::Json& parameters) {
    const bool isNamed = parameters.is_object() && parameters.contains("film") && parameters["film"].is_string();
    const std::string film = isNamed ? parameters["film"].get<std::string>().substr(0, 64) : "";
    const bool isConfirmed =
        call.db.Run(
            R"(UPDATE watched_videos SET unconfirmed = unconfirmed - (?2 = '' OR last_confirmed <> ?2), last_confirmed = ?2
           WHERE profile_id = ?1 AND (unconfirmed > 0 OR (?2 <> '' AND last_confirmed = ?2)))",
            call.Sender(), film) > 0;
    return {{"watched", isConfirmed}};
}
FORM_REQUEST("checkVideoWatched", CheckVideoWatched);

}  // namespace Zelk::server
