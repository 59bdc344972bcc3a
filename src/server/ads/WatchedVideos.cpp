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

static HttpReply NoteWatchedVideo(Call& call) {
    const auto userId = FormPost::ViewerOfReport(call.Settings(), call.request.body);
    if (!userId) return {403, "the report is not signed"};
    const auto viewer = Accounts::FindByUserId(call, *userId);
    if (!viewer) return {403, "there is no such player"};
    call.db.Run("INSERT INTO watched_videos VALUES (?, 1) ON CONFLICT DO UPDATE SET unconfirmed = unconfirmed + 1",
                viewer->profileId);
    return {200};
}
SERVER_ROUTE(std::string("POST ") + FormPost::WatchedVideoPath, NoteWatchedVideo);

static base::Json CheckVideoWatched(Call& call, const base::Json&) {
    const int confirmed =
        call.db.Run("UPDATE watched_videos SET unconfirmed = unconfirmed - 1 WHERE profile_id = ? AND unconfirmed > 0",
                    call.Sender());
    return {{"watched", confirmed > 0}};
}
FORM_REQUEST("checkVideoWatched", CheckVideoWatched);

}  // namespace Zelk::server
