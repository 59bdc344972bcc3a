#pragma once

#include "engine/ui/Image.h"
#include "ui/images/ImageContentCacheSystem.h"
#include "ui/images/LoadingIndicator.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

// Shows a picture from the web on the Image beside it, and something that turns until it is there.
class AsyncImage : public ContextedUiBehaviour {
public:
    DESCRIBED;
    using Picture = ImageContentCacheSystem::Picture;

    // Another call takes the place of the last one. After a failure the same address is refused for a minute, with an
    // empty text.
    void Load(const std::string& address, const std::string& tag, std::function<void(const std::string&)> onError = {},
              std::function<void(const Picture&)> onLoaded = {});
    void Stop();
    void ReplaceSprite(const Picture& picture);
    void Hide();
    engine::Image& Image();

    // These show the same picture.
    void AddImageToReceive(engine::Image& image);
    void ClearAdditionalImages() { _additionalReceiverImages.clear(); }
    // Its next Load is not refused.
    void ResetNextLoadCooldown() { FailedLoadTimes.erase(_currentUri); }

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnDisable() override;

private:
    base::Async<> Show(std::string address, std::string tag, std::function<void(const std::string&)> onError,
                       std::function<void(const Picture&)> onLoaded);
    void SetWaiting(bool waiting);

    engine::Asset<engine::Template> loadingActivityPrefab;  // instead of the usual indicator
    bool _disableImageWhileLoading = true, _enableLoadingAnimation = true;
    bool _unsubscribeFromDownloadTaskOnDisable = false;

    static inline base::OrderedMap<std::string, double> FailedLoadTimes;  // of all images together
    base::Ref<ImageContentCacheSystem> _contentCacheSystem;
    base::Ref<engine::Image> _image;
    std::vector<base::Ref<engine::Image>> _additionalReceiverImages;
    LoadingIndicator _loadingActivity;
    base::Async<> _loading;
    std::string _currentUri;
};

}  // namespace Zelk
