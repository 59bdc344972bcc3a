/*
 * Describes the records of file uploads and chooses how long a request's body may be.
 */
#include "protocol/backend/Files.h"

#include "protocol/http/Http.h"

namespace Zelk {

DESCRIBE(BCFileUploadInput, FIELD(cloudPath), FIELD(cloudFilename), FIELD(fileSize), FIELD(shareable),
         FIELD(replaceIfExists));
DESCRIBE(BCFileUploadDetails, FIELD(uploadId));
DESCRIBE(BCFileUploadResponse, FIELD(fileDetails));
DESCRIBE(BCFileUploadedDetails, FIELD(downloadUrl));
DESCRIBE(BCFileUploadedResponse, FIELD(fileDetails));

size_t LongestBodyOf(std::string_view method, std::string_view path) {
    // Both conditions must hold: another method on an upload's path keeps the ordinary limit.
    // longestUpload is 50 << 20, or 52428800 bytes.
    return method == "PUT" && path.starts_with(ServerPaths::Uploads) ? longestUpload : longestRequest;
}

}  // namespace Zelk
