#pragma once

#include "extras/selfie/FaceRecords.h"
#include "extras/selfie/FaceService.h"

namespace Zelk {

// The client of the face service. Each request gives nothing if there was no answer, or none that can be read.
class ArtSelfieRequestsHandler : public base::Object {
public:
    template <class Result>
    using Reply = base::Async<std::optional<Result>>;

    void Init(IContext& context) { _service = context.Resolve<FaceService>(); }

    // The service is modest, so its values are raised by a third, to just below certainty.
    Reply<faces::RecognizeRequestResult> RequestRecognize(std::string imageBase64, std::string gallery,
                                                          int maxItemsCount);
    static void AdjustConfidenceForResult(faces::RecognizeRequestResult& result, float normalizeFactor, float maxValue);

    // No screen asks these.
    Reply<faces::DetectRequestResult> RequestDetect(std::string imageBase64);
    Reply<faces::ViewGalleryRequestResult> RequestViewGallery(std::string galleryName);
    Reply<faces::ListGalleryRequestResult> RequestListGalleries();
    base::Async<> RequestMediaEmotions(std::string imageUrl);

private:
    template <class Result>
    Reply<Result> Request(std::string path, std::string json, const char* label);

    base::Ref<FaceService> _service;
};

}  // namespace Zelk
