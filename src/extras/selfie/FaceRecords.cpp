/*
 * Lists the fields by which the face records are turned into JSON and back, and holds the few
 * questions asked of them. FaceService reads a RecognizeRequest and writes the results through
 * these descriptions, so a member left out here would not travel.
 */
#include "extras/selfie/FaceRecords.h"

#include <fmt/core.h>

namespace Zelk::faces {

DESCRIBE(Candidate, FIELD(confidence), FIELD(enrollment_timestamp), FIELD(face_id), FIELD(subject_id));
DESCRIBE(FaceTransaction, FIELD(confidence), FIELD(enrollment_timestamp), FIELD(eyeDistance), FIELD(face_id),
         FIELD(gallery_name), FIELD(height), FIELD(width), FIELD(yaw), FIELD(pitch), FIELD(roll), FIELD(quality),
         FIELD(status), FIELD(subject_id), FIELD(topLeftX), FIELD(topLeftY));
DESCRIBE(Gender, FIELD(femaleConfidence), FIELD(maleConfidence), FIELD(type));
DESCRIBE(AttributesData, FIELD(age), FIELD(gender), FIELD(asian), FIELD(black), FIELD(hispanic), FIELD(white),
         FIELD(other), FIELD(glasses), FIELD(lips));
DESCRIBE(FaceData, FIELD(face_id), FIELD(attributes), FIELD(confidence), FIELD(quality), FIELD(yaw), FIELD(pitch),
         FIELD(roll), FIELD(height), FIELD(width), FIELD(eyeDistance), FIELD(leftEyeCenterX), FIELD(leftEyeCenterY),
         FIELD(rightEyeCenterX), FIELD(rightEyeCenterY), FIELD(chinTipX), FIELD(chinTipY), FIELD(topLeftX),
         FIELD(topLeftY));
DESCRIBE(ImageItem, FIELD(candidates), FIELD(transaction), FIELD(faces));
DESCRIBE(RecognizeRequestResult, FIELD(images));
DESCRIBE(DetectRequestResult, FIELD(images));
DESCRIBE(ListGalleryRequestResult, FIELD(gallery_ids));
DESCRIBE(ViewGalleryRequestResult, FIELD(subject_ids));
DESCRIBE(RecognizeRequest, FIELD(image), FIELD(gallery_name), FIELD(threshold), FIELD(max_num_results));

// Gives type, female and male confidence in that order, such as "F:0.9-0.1".
std::string Gender::ToString() const { return fmt::format("{}:{}-{}", type, femaleConfidence, maleConfidence); }

bool Gender::IsMatch(const Gender& a, const Gender& b) {
    // Equal types match whatever the confidences. With different types, 0.6 to 0.4 and 0.9 to 0.1
    // still match, because both lean to female; a tie on either side fails that second test.
    return a.type == b.type || (a.femaleConfidence > a.maleConfidence && b.femaleConfidence > b.maleConfidence);
}

bool DetectRequestResult::IsValidGenderData() const {
    // Both lists are checked before their first entries are read. Further images and faces are not
    // looked at.
    if (images.empty() || images[0].faces.empty()) return false;
    const auto& attributes = images[0].faces[0].attributes;
    return attributes && attributes->gender;
}

}  // namespace Zelk::faces
