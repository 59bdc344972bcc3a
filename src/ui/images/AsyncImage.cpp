/*
 * Fetches a picture through the cache system and puts it on the main Image and on those added to
 * receive it. Load first ends the load before it, then either refuses through onError or starts
 * the coroutine Show, which waits, sets the sprite and reports. Failure times are shared by all
 * images, so an address that failed on one is held back on the others too.
 */
#include "ui/images/AsyncImage.h"

#include "base/Clock.h"
#include "core/states/Finally.h"

namespace Zelk {

DESCRIBE(AsyncImage, BASE(ContextedUiBehaviour), FIELD(loadingActivityPrefab), FIELD(_disableImageWhileLoading),
         FIELD(_enableLoadingAnimation), FIELD(_unsubscribeFromDownloadTaskOnDisable), FIELD(_image));

namespace {

constexpr double minReloadDelayForFailedDownload = 60;
constexpr const char* nullAvatarError = "null or empty avatar url";

}  // namespace

void AsyncImage::InitWithContextInternal(IContext& context) {
    _contentCacheSystem = context.Find<ImageContentCacheSystem>();
}

void AsyncImage::OnDisable() {
    if (_unsubscribeFromDownloadTaskOnDisable) Stop();
}

engine::Image& AsyncImage::Image() {
    if (!_image) _image = &Owner().GetOrAddComponent<engine::Image>();
    return *_image;
}

void AsyncImage::Load(const std::string& address, const std::string& tag,
                      std::function<void(const std::string&)> onError, std::function<void(const Picture&)> onLoaded) {
    LazyInit();
    Stop();
    _currentUri = address;
    // A refusal leaves the old sprite in place; the caller's onError has to replace it if it
    // should not be seen.
    auto refuse = [&](const char* why) {
        if (onError) onError(why);
    };
    if (address.empty()) return refuse(nullAvatarError);
    if (const double* failed = FailedLoadTimes.Find(address)) {
        // An address that failed at 100 is refused at 159 and tried again at 160.
        if (base::Clock::RealTime() < *failed + minReloadDelayForFailedDownload) return refuse("");
        FailedLoadTimes.erase(address);
    }
    // This is not noted in FailedLoadTimes, so the next call need not wait.
    if (!_contentCacheSystem) return refuse("NetworkError");
    _loading = Show(address, tag, std::move(onError), std::move(onLoaded));
}

// Takes its arguments by value, because the coroutine can outlive the call and the strings it was
// given.
base::Async<> AsyncImage::Show(std::string address, std::string tag, std::function<void(const std::string&)> onError,
                               std::function<void(const Picture&)> onLoaded) {
    auto picture = _contentCacheSystem->TryGetCachedSprite(address, std::move(tag));
    const Finally leave([&] { picture.Stop(); });
    // A picture that is there at once skips the waiting state, so the Image does not blink.
    if (!picture.IsDone()) SetWaiting(true);
    std::string problem;
    try {
        Picture loaded = co_await picture;
        SetWaiting(false);
        ReplaceSprite(loaded);
        if (onLoaded) onLoaded(loaded);
        co_return;
    } catch (const base::Cancelled&) {
        problem = "UserAbortedError";
    } catch (const base::Error& error) {
        problem = error.what();
    }
    FailedLoadTimes[address] = base::Clock::RealTime();
    SetWaiting(false);
    if (onError) onError(problem);
}

void AsyncImage::SetWaiting(bool waiting) {
    // The end of a wait enables the Image in any case, after a failure too; the start disables it
    // only if the field says so.
    if (_disableImageWhileLoading || !waiting) Image().SetEnabled(!waiting);
    if (waiting && _enableLoadingAnimation) {
        _loadingActivity.Show(Owner(), loadingActivityPrefab);
    } else {
        _loadingActivity.Hide();
    }
}

void AsyncImage::Stop() {
    // Without this, stopping an idle image would switch on again what Hide had switched off.
    if (_loading.IsDone()) return;
    _loading.Stop();
    SetWaiting(false);
}

void AsyncImage::ReplaceSprite(const Picture& picture) {
    Image().sprite = picture;
    for (auto& image : _additionalReceiverImages) {
        if (image) image->sprite = picture;
    }
}

void AsyncImage::Hide() {
    Image().sprite = {};
    Image().SetEnabled(false);
}

void AsyncImage::AddImageToReceive(engine::Image& image) {
    // A late receiver gets the present picture at once; if there is none yet, it keeps its own
    // until the next.
    if (Image().sprite) image.sprite = Image().sprite;
    _additionalReceiverImages.emplace_back(&image);
}

}  // namespace Zelk
