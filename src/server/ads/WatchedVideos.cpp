// The ad network tells of each watched film, and the game can have each confirmed once.
#include "base/Hash.h"
#include "protocol/forms/FormPost.h"
#include "server/rpc/RpcHandlers.h"

#include <nlohmann/json.hpp>

namespace Zelk::server {

SERVER_TABLES("watched videos", R"(
    CREATE TABLE watched_videos (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        unconfirmed INTEGER NOT NULL);
)");
GOES_ALONG(watched_videos, profile_id);

SERVER_TABLES("watched videos 2", "ALTER TABLE watched_videos ADD last_confirmed TEXT NOT NULL DEFAULT ''");

// Reports that the viewer's game has not asked about. Nobody looks whose they are before: that would take longer for a
// user id that there is, and so tell who tries passwords that this one is right.
SERVER_TABLES("watched videos 3", R"(
    CREATE TABLE film_reports (number INTEGER PRIMARY KEY, user_hash TEXT NOT NULL);
    CREATE INDEX film_reports_by_user ON film_reports (user_hash);
)");
REGISTER(PlayersRows, "film_reports.user_hash",
         {R"(
    UPDATE film_reports SET user_hash = (SELECT user_hash FROM accounts WHERE profile_id = ?1)
        WHERE user_hash = (SELECT user_hash FROM accounts WHERE profile_id = ?2))",
          PlayersRows::NewAccount});

static HttpReply NoteWatchedVideo(Call& call) {
    constexpr int reportsKept = 10'000;
    const auto userId = FormPost::ViewerOfReport(call.Settings(), call.request.body);
    if (!userId) return {403, "the report is not signed"};
    call.db.Run("INSERT INTO film_reports (user_hash) VALUES (?)", base::Hash(*userId));
    call.db.Run("DELETE FROM film_reports WHERE number <= last_insert_rowid() - ?", reportsKept);
    return {200};
}
SERVER_ROUTE(std::string("POST ") + FormPost::WatchedVideoPath, NoteWatchedVideo);

// The game names the film, since the answer may be lost. A game that names none gets each confirmed once.
static base::Json CheckVideoWatched(Call& call, const base::Json& parameters) {
    const bool isNamed = parameters.is_object() && parameters.contains("film") && parameters["film"].is_string();
    const int reports =
        call.db.Run("DELETE FROM film_reports WHERE user_hash = (SELECT user_hash FROM accounts WHERE profile_id = ?)",
                    call.Sender());
    call.db.Run("INSERT INTO watched_videos (profile_id, unconfirmed) VALUES (?, ?) ON CONFLICT DO UPDATE SET "
                "unconfirmed = unconfirmed + excluded.unconfirmed",
                call.Sender(), reports);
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
