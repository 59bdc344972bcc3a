/*
 * Sends JSON to the face service and turns the answers into records. The public requests each
 * build a path and a body and leave the rest to Request, which adds the account's headers, logs
 * the reply and parses it. Only recognition changes what comes back, by raising the confidences.
 */
#include "extras/selfie/ArtSelfieRequestsHandler.h"

#include "core/log/BDebug.h"
#include "protocol/json/JsonConvertExtensions.h"

#include <nlohmann/json.hpp>

namespace Zelk {

// Path and body are taken by value because the coroutine outlives the caller's temporaries. The
// label is only a pointer and must live until the reply has been logged, as a literal does.
template <class Result>
auto ArtSelfieRequestsHandler::Request(std::string path, std::string json, const char* label) -> Reply<Result> {
    const auto account = FaceServiceSettings::Read();
    const HttpRequest request{
        .path = path,
        .body = json,
        .headers = {{"content-type", "application/json"}, {"app_id", account.appId}, {"app_key", account.appKey}}};
    const auto posted = _service->Post(request);
    const HttpReply reply = co_await posted;
    if (reply.status == 0) {
        base::LogError("Network Error: nothing has answered");
        co_return std::nullopt;
    }
    // An error status is logged but doesn't end the request: the body is still parsed, and decides
    // whether the caller gets a result.
    if (reply.status >= 400) base::LogError("HTTP {}", reply.status);
    BDebug::Log(LogCat::General, "{} Result:\n{}", label, reply.body);
    co_return JsonConvertExtensions::TryDeserializeObject<Result>(reply.body);
}

auto ArtSelfieRequestsHandler::RequestRecognize(std::string imageBase64, std::string gallery, int maxItemsCount)
    -> Reply<faces::RecognizeRequestResult> {
    const std::string body =
        JsonConvertExtensions::SerializeObject(faces::RecognizeRequest{imageBase64, gallery, 0, maxItemsCount});
    const auto asked = Request<faces::RecognizeRequestResult>("/recognize", body, "Recognize");
    auto result = co_await asked;
    // A confidence of 0.6 becomes 0.8, while 0.75 would reach 1 and is held at 0.99.
    if (result) AdjustConfidenceForResult(*result, 1.3333333f, 0.99f);
    co_return result;
}

void ArtSelfieRequestsHandler::AdjustConfidenceForResult(faces::RecognizeRequestResult& result, float normalizeFactor,
                                                         float maxValue) {
    for (auto& image : result.images) {
        // Works in place, so it must run once per result, or the values would be raised twice. The
        // order of the candidates is kept, though several may end up equal at the cap.
        for (auto& one : image.candidates) one.confidence = std::min(one.confidence * normalizeFactor, maxValue);
    }
}

auto ArtSelfieRequestsHandler::RequestDetect(std::string imageBase64) -> Reply<faces::DetectRequestResult> {
    // Handed on as it comes, with the service's own confidences.
    return Request<faces::DetectRequestResult>("/detect", base::Json{{"image", imageBase64}}.dump(), "Detect");
}

auto ArtSelfieRequestsHandler::RequestViewGallery(std::string galleryName) -> Reply<faces::ViewGalleryRequestResult> {
    return Request<faces::ViewGalleryRequestResult>("/gallery/view", base::Json{{"gallery_name", galleryName}}.dump(),
                                                    "View gallery");
}

auto ArtSelfieRequestsHandler::RequestListGalleries() -> Reply<faces::ListGalleryRequestResult> {
    return Request<faces::ListGalleryRequestResult>("/gallery/list_all", "", "View gallery");
}

base::Async<> ArtSelfieRequestsHandler::RequestMediaEmotions(std::string imageUrl) {
    // Without an address there is nothing to ask. Otherwise the reply goes no further than the
    // log, as the caller gets no value.
    if (imageUrl.empty()) co_return;
    const std::string path = "/v2/media?source=" + imageUrl;
    BDebug::Log(LogCat::General, "Requesting emotions analysis url: {}", path);
    const auto asked = Request<faces::DetectRequestResult>(path, "", "Emotions media");
    co_await asked;
}

}  // namespace Zelk
