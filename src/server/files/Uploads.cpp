#include "server/files/Uploads.h"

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
// A file goes with the last message that shows it, however that goes. What was reported stays for the operator.
SERVER_TABLES("uploads 2", R"(
    CREATE INDEX chat_messages_with_uploads ON chat_messages (id) WHERE instr(message, '/uploads/');
    CREATE VIEW hidden_uploads AS SELECT id FROM uploads WHERE
        NOT EXISTS (SELECT 1 FROM chat_messages WHERE instr(message, '/uploads/') AND instr(message, uploads.id))
            AND NOT EXISTS (SELECT 1 FROM chat_reports WHERE instr(message, uploads.id))
            AND NOT EXISTS (SELECT 1 FROM accounts WHERE instr(picture, uploads.id));
    DELETE FROM uploads WHERE id IN (SELECT id FROM hidden_uploads);
    CREATE TRIGGER uploads_go_with_messages AFTER DELETE ON chat_messages WHEN instr(OLD.message, '/uploads/') BEGIN
        DELETE FROM uploads WHERE instr(OLD.message, id) AND id IN (SELECT id FROM hidden_uploads);
    END;
)");
GOES_ALONG(uploads, profile_id);

namespace {

// What no message shows may still be on its way to one, if it is among the latest.
constexpr int mostHiddenUploads = 10;
// Beyond either, the oldest make room.
constexpr int mostUploadsOfPlayer = 100;
constexpr int64_t mostBytesOfPlayer = 400 << 20;

const std::string picturesFolder =
    std::string(ServerPaths::Pictures) + std::string(IServerPictures::Uploads.substr(IServerPictures::Host.size()));

// The rest of the path: a file has one address, not several.
std::string IdIn(const Call& call, std::string_view folder) { return call.request.path.substr(folder.size()); }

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
    call.db.Run(R"(DELETE FROM uploads WHERE id IN (SELECT id FROM uploads WHERE profile_id = ? ORDER BY rowid DESC
                   LIMIT -1 OFFSET ?) AND id IN (SELECT id FROM hidden_uploads))",
                call.Sender(), mostHiddenUploads);
    return {{id}};
}

// Millions of bytes are not even read unless their sender has announced them.
HttpReply RefuseUnannounced(Call& call) {
    if (!call.db.First("SELECT 1 FROM uploads WHERE id = ? AND profile_id = ? AND size = ?",
                       IdIn(call, ServerPaths::Uploads), call.Sender(), call.request.Header("content-length"))) {
        throw BackendError(404, BrainCloudError::NoReason, "no such upload was announced");
    }
    return {};
}

// The first bytes stay, so that nobody can swap a picture that others have seen.
HttpReply ReceiveUpload(Call& call) {
    const std::string id = IdIn(call, ServerPaths::Uploads);
    if (!call.db.Run("UPDATE uploads SET data = coalesce(data, ?) WHERE id = ? AND profile_id = ? AND size = ?",
                     call.request.body, id, call.Sender(), call.request.body.size())) {
        throw BackendError(404, BrainCloudError::NoReason, "no such upload was announced");
    }
    const BCFileUploadedResponse uploaded{{std::string(IServerPictures::Uploads) + id}};
    return {200, Envelope::OfResult(Backend::FinishUpload, JsonConvertExtensions::SerializeObject(uploaded))};
}

HttpReply AnswerUpload(Call& call) {
    const auto file =
        call.db.First("SELECT data FROM uploads WHERE id = ? AND data IS NOT NULL", IdIn(call, picturesFolder));
    return file ? HttpReply{200, file->Text(0)} : HttpReply{404, "there is no such file"};
}

}  // namespace

SERVER_CALL(Backend::PrepareUpload, PrepareUpload);
SERVER_ROUTE(std::string("PUT ") + ServerPaths::Uploads, ReceiveUpload, RefuseUnannounced);
SERVER_ROUTE("GET " + picturesFolder, AnswerUpload);

bool Uploads::IsOf(Call& call, const std::string& profileId, std::string_view address) {
    return IServerPictures::IsUpload(address) &&
           call.db.First("SELECT 1 FROM uploads WHERE id = ? AND profile_id = ? AND data IS NOT NULL",
                         address.substr(IServerPictures::Uploads.size()), profileId);
}

}  // namespace Zelk::server
