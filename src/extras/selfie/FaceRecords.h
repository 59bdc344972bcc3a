/*
 * Plain records for the requests and answers of the face service, nested as its JSON is: a result
 * holds images, and an image holds candidates or faces. The member names are the keys on the wire,
 * so renaming one changes the format.
 */
#pragma once

#include "base/Describe.h"

#include <optional>

// What the face service answers, under its own names.
namespace Zelk::faces {

struct Candidate {
    DESCRIBED;
    float confidence = 0;
    int enrollment_timestamp = 0;
    std::string face_id, subject_id;  // the first is a uid of ArtSelfieSubjectConfig
};

struct FaceTransaction {
    DESCRIBED;
    float confidence = 0;
    int enrollment_timestamp = 0, eyeDistance = 0;
    std::string face_id, gallery_name;
    int height = 0, width = 0, yaw = 0, pitch = 0, roll = 0;
    float quality = 0;
    std::string status, subject_id;
    int topLeftX = 0, topLeftY = 0;
};

struct Gender {
    DESCRIBED;
    float femaleConfidence = 0, maleConfidence = 0;
    std::string type;

    std::string ToString() const;
    static bool IsMatch(const Gender& a, const Gender& b);
};

struct AttributesData {
    DESCRIBED;
    int age = 0;
    // Optional, so that an answer without a gender can be told from one whose confidences are
    // zero; IsValidGenderData relies on this.
    std::optional<Gender> gender;
    float asian = 0, black = 0, hispanic = 0, white = 0, other = 0;
    std::string glasses, lips;
};

struct FaceData {
    DESCRIBED;
    int face_id = 0;
    std::optional<AttributesData> attributes;
    float confidence = 0, quality = 0;
    int yaw = 0, pitch = 0, roll = 0, height = 0, width = 0, eyeDistance = 0;
    int leftEyeCenterX = 0, leftEyeCenterY = 0, rightEyeCenterX = 0, rightEyeCenterY = 0;
    int chinTipX = 0, chinTipY = 0, topLeftX = 0, topLeftY = 0;
};

// One type serves both answers: recognition fills the candidates, while IsValidGenderData reads
// the faces.
struct ImageItem {
    DESCRIBED;
    std::vector<Candidate> candidates;
    std::optional<FaceTransaction> transaction;
    std::vector<FaceData> faces;
};

struct RecognizeRequestResult {
    DESCRIBED;
    std::vector<ImageItem> images;
};

struct DetectRequestResult {
    DESCRIBED;
    std::vector<ImageItem> images;

    bool IsValidGenderData() const;
};

// FaceService fills these with the part of a subject's uid before its first underscore.
struct ListGalleryRequestResult {
    DESCRIBED;
    std::vector<std::string> gallery_ids;
};

struct ViewGalleryRequestResult {
    DESCRIBED;
    std::vector<std::string> subject_ids;
};

struct RecognizeRequest {
    DESCRIBED;
    std::string image;  // a JPEG in base64
    std::string gallery_name;
    // The default of zero results yields an empty list of candidates from FaceService, so a
    // request has to set its own maximum.
    int threshold = 0, max_num_results = 0;
};

}  // namespace Zelk::faces
