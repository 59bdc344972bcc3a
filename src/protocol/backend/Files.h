#pragma once

#include "protocol/backend/Endpoint.h"

namespace Zelk {

// The paths that are no calls of the backend.
namespace ServerPaths {

inline constexpr const char* Probe = "/probe";  // HEAD; only this game's servers answer with that status
inline constexpr int ProbeStatus = 204;
inline constexpr const char* Bundles = "/bundles/";    // GET, followed by v<version>/<platform>/NAME_HASH.bundle
inline constexpr const char* Uploads = "/uploads/";    // PUT, followed by an upload's id
inline constexpr const char* Pictures = "/pictures/";  // GET, followed by what stands behind IServerPictures::Host

}  // namespace ServerPaths

inline constexpr size_t longestUpload = 50 << 20;

// The server refuses a longer body without looking at it. Only an upload may be longer than other requests.
size_t LongestBodyOf(std::string_view method, std::string_view path);

struct BCFileUploadInput {
    DESCRIBED;
    std::string cloudPath, cloudFilename;
    int64_t fileSize = 0;
    bool shareable = true, replaceIfExists = true;
};

struct BCFileUploadDetails {
    DESCRIBED;
    std::string uploadId;
};

struct BCFileUploadResponse {
    DESCRIBED;
    BCFileUploadDetails fileDetails;
};

struct BCFileUploadedDetails {
    DESCRIBED;
    std::string downloadUrl;
};

struct BCFileUploadedResponse {
    DESCRIBED;
    BCFileUploadedDetails fileDetails;
};

namespace Backend {

inline constexpr Endpoint<BCFileUploadInput, BCFileUploadResponse> PrepareUpload{
    "UploadFileFromMemory", EndpointInfo::Operation, EndpointInfo::Checked};
// The bytes go to ServerPaths::Uploads, which answers in the same envelope.
inline constexpr Endpoint<BCNothing, BCFileUploadedResponse> FinishUpload{"FinishUpload", EndpointInfo::Operation,
                                                                          EndpointInfo::Checked};

}  // namespace Backend

}  // namespace Zelk
