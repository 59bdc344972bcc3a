#include "core/device/IServerPictures.h"
#include "protocol/backend/Files.h"
#include "server/Handlers.h"
#include "server/accounts/Sessions.h"

namespace Zelk::server {

// Whoever knows a file's id may fetch it. The name that was sent is not even kept.
SERVER_TABLES("uploads", R"(
    CREATE TABLE uploads (id TEXT PRIMARY KEY, profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        size INTEGER NOT NULL, data TEXT);
    CREATE INDEX uploads_by_player ON uploads (profile_id);
)");
GOES_ALONG(uploads, profile_id);

namespace {

constexpr const char* uploadsFolder = "uploads/";
// Beyond either, the oldest make room.
constexpr int mostUploadsOfPlayer = 100;
constexpr int64_t mostBytesOfPlayer = 400 << 20;

std::string LastPartOfPath(const Call& call) { return call.request.path.substr(call.request.path.rfind('/') + 1); }

BCFileUploadResponse PrepareUpload(Call& call, const BCFileUploadInput& input) {
    if (input.fileSize < 1 || input.fileSize > int64_t(longestUpload)) {
        throw BackendError(413, BrainCloudError::NoReason, "the file is empty or too long");
    }
    const std::string id = Sessions::NewSecret();
    call.db.Run("INSERT INTO uploads (id, profile_id, size) VALUES (?, ?, ?)", id, call.Sender(), input.fileSize);
    call.db.Run(R"(DELETE FROM uploads WHERE id IN (SELECT id FROM
                   (SELECT id, count(*) OVER newer AS files, sum(size) OVER newer AS bytes FROM uploads
                    WHERE profile_id = ? WINDOW newer AS (ORDER BY rowid DESC)) WHERE files > ? OR bytes > ?))",
                call.Sender(), mostUploadsOfPlayer, mostBytesOfPlayer);
    return {{id}};
}

// Millions of bytes are not even read unless their sender has announced them.
HttpReply RefuseUnannounced(Call& call) {
    if (!call.db.First("SELECT 1 FROM uploads WHERE id = ? AND profile_id = ? AND size = ?", LastPartOfPath(call),
                       call.Sender(), call.request.Header("content-length"))) {
        throw BackendError(404, BrainCloudError::NoReason, "no such upload was announced");
    }
    return {};
}

// The first bytes stay, so that nobody can swap a picture that others have seen.
HttpReply ReceiveUpload(Call& call) {
    const std::string id = LastPartOfPath(call);
    if (!call.db.Run("UPDATE uploads SET data = coalesce(data, ?) WHERE id = ? AND profile_id = ? AND size = ?",
                     call.request.body, id, call.Sender(), call.request.body.size())) {
        throw BackendError(404, BrainCloudError::NoReason, "no such upload was announced");
    }
    const BCFileUploadedResponse uploaded{{std::string(IServerPictures::Host) + uploadsFolder + id}};
    return {200, Envelope::OfResult(Backend::FinishUpload, JsonConvertExtensions::SerializeObject(uploaded))};
}

HttpReply AnswerUpload(Call& call) {
    const auto file = call.db.First("SELECT data FROM uploads WHERE id = ? AND data IS NOT NULL", LastPartOfPath(call));
    return file ? HttpReply{200, file->Text(0)} : HttpReply{404, "there is no such file"};
}

}  // namespace

SERVER_CALL(Backend::PrepareUpload, PrepareUpload);
SERVER_ROUTE(std::string("PUT ") + ServerPaths::Uploads, ReceiveUpload, RefuseUnannounced);
SERVER_ROUTE(std::string("GET ") + ServerPaths::Pictures + uploadsFolder, AnswerUpload);

}  // namespace Zelk::server
