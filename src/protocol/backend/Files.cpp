#include "protocol/backend/Files.h"

namespace Zelk {

DESCRIBE(BCFileUploadInput, FIELD(cloudPath), FIELD(cloudFilename), FIELD(fileSize), FIELD(shareable),
         FIELD(replaceIfExists));
DESCRIBE(BCFileUploadDetails, FIELD(uploadId));
DESCRIBE(BCFileUploadResponse, FIELD(fileDetails));
DESCRIBE(BCFileUploadedDetails, FIELD(downloadUrl));
DESCRIBE(BCFileUploadedResponse, FIELD(fileDetails));

}  // namespace Zelk
