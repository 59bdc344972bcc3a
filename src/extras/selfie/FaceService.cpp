/*
 * Answers the requests of the face client from the subject table and the portrait files on disk.
 * Post first settles connection and account, then derives galleries and portraits from the
 * subjects' uids, and last picks the answer by path. Recognition is the costly path: it decodes
 * the photo and loads the portraits of one gallery, so it goes through base::Work with its own
 * copies.
 */
#include "extras/selfie/FaceService.h"

#include "config/IConfig.h"
#include "config/tables/Map.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/IServerPictures.h"
#include "core/formats/Base64.h"
#include "engine/assets/Folders.h"
#include "engine/assets/Kinds.h"
#include "engine/draw/BitmapTools.h"
#include "extras/selfie/FaceRecords.h"
#include "protocol/json/JsonConvertExtensions.h"

namespace Zelk {

SERVICE(FaceService).After("DailyTriviaManager");
DESCRIBE(FaceServiceSettings, FIELD(appId), FIELD(appKey));

FaceServiceSettings FaceServiceSettings::Read() {
    return *engine::Assets::LoadAtOnce<FaceServiceSettings>("FaceService");
}

namespace {

using Portraits = base::OrderedMap<std::string, std::filesystem::path>;  // by the subject's uid

// "dutch_12" belongs to "dutch". Without an underscore find gives npos, and the whole uid is the
// gallery.
std::string GalleryOf(const std::string& subject) { return subject.substr(0, subject.find('_')); }

// By the mean colours of six by six patches. The client adds a third, so only a picture's twin comes near 100 %.
float Likeness(const engine::Bitmap& a, const engine::Bitmap& b) {
    constexpr int patches = 6;
    constexpr float best = 0.75f;
    const auto first = engine::Scaled(a, patches, patches).pixels, second = engine::Scaled(b, patches, patches).pixels;
    int distance = 0;
    for (size_t i = 0; i < first.size(); i++) distance += std::abs(first[i] - second[i]);
    // The divisor is 36 patches times 3 channels times 255, or 27540. A distance of 6885 is a
    // quarter of it and gives 0.75 * (1 - 0.5) = 0.375; from half of it upwards the result is 0.
    return best * engine::Clamp01(1 - 2 * float(distance) / (patches * patches * 3 * 255));
}

faces::RecognizeRequestResult Recognize(const faces::RecognizeRequest& request, const Portraits& portraits) {
    // Text that is not base64 becomes an empty string, which is left to the decoder.
    const std::string bytes = FromBase64(request.image).value_or("");
    const engine::Bitmap photo = engine::Bitmap::Decode(std::as_bytes(std::span(bytes)));
    std::vector<faces::Candidate> found;
    for (const auto& [uid, file] : portraits) {
        found.push_back({.confidence = Likeness(photo, engine::Bitmap::Load(file)), .face_id = uid, .subject_id = uid});
    }
    // Best first; the stable sort leaves equal portraits in the order of the map, so that the
    // answer does not vary.
    std::ranges::stable_sort(found, std::greater(), &faces::Candidate::confidence);
    // A negative maximum is raised to 0 before the cast, as it would otherwise turn into a huge
    // size and let everything through. With 12 portraits and a maximum of 5, five remain; a
    // maximum of 20 leaves 12.
    found.resize(std::min(found.size(), size_t(std::max(request.max_num_results, 0))));
    return {{{.candidates = found}}};
}

}  // namespace

base::Async<HttpReply> FaceService::Post(HttpRequest request) {
    using JsonConvertExtensions::SerializeObject;
    const auto subjects = _context->Resolve<IConfig>()->Get<ArtSelfieSubjectConfig>();
    co_await base::RealSeconds(0.3);  // as a service across the world would take
    // Asked after the wait, so a connection lost in the meantime counts too.
    if (!Connectivity::Reachable) co_return HttpReply{};
    const auto account = FaceServiceSettings::Read();
    if (request.Header("app_id") != account.appId || request.Header("app_key") != account.appKey)
        co_return HttpReply{403, "{}"};

    // The gallery paths need no such body, so one that cannot be read counts as an empty request
    // instead of an error.
    const auto asked = JsonConvertExtensions::TryDeserializeObject<faces::RecognizeRequest>(request.body)
                           .value_or(faces::RecognizeRequest());
    faces::ListGalleryRequestResult galleries;
    faces::ViewGalleryRequestResult gallery;
    Portraits portraits;
    for (const auto& [uid, subject] : subjects) {
        // Has to come before the gallery filter below, or the list would hold no gallery but the
        // one asked for.
        if (std::ranges::count(galleries.gallery_ids, GalleryOf(uid)) == 0)
            galleries.gallery_ids.push_back(GalleryOf(uid));
        if (GalleryOf(uid) != asked.gallery_name) continue;
        // A subject is listed even when its portrait is missing; the file matters for recognition
        // alone.
        gallery.subject_ids.push_back(uid);
        // Just the last part of the address is used, so file names must be unique across the
        // pictures' folders.
        const auto file =
            engine::Folders::Data() / "pictures/selfie" / std::filesystem::path(subject->ImageUrl).filename();
        if (IServerPictures::IsOwn(subject->ImageUrl) && exists(file)) portraits[uid] = file;
    }
    if (request.path == "/gallery/list_all") co_return HttpReply{200, SerializeObject(galleries)};
    if (request.path == "/gallery/view") co_return HttpReply{200, SerializeObject(gallery)};
    if (request.path != "/recognize") co_return HttpReply{200, "{}"};  // it finds no face and no feeling
    try {
        // The lambda owns copies of the request and the portraits and does not depend on this
        // coroutine's variables.
        auto work = base::Work([asked, portraits] { return Recognize(asked, portraits); });
        const faces::RecognizeRequestResult result = co_await work;
        co_return HttpReply{200, SerializeObject(result)};
    } catch (const std::runtime_error&) {
        co_return HttpReply{400, "{}"};
    }
}

}  // namespace Zelk
